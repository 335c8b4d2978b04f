// Small components that scenes carry.
#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/core/Scene.h"
#include "engine/input/Input.h"
#include "game/foundation/Game.h"

namespace game {
namespace {

class KeepForever final : public Component {
 public:
  void OnCreate() override { Scenes::KeepForever(Object()); }
};

class AdditionalScenesLoader final : public Component {
 public:
  void OnCreate() override {
    for (const std::string& name : m_additiveSceneNames) Scenes::Load(name, LoadMode::Additive);
  }
  static void Fields(auto&& field) { field(Names<&AdditionalScenesLoader::m_additiveSceneNames>); }

 private:
  std::vector<std::string> m_additiveSceneNames;
};

// Ends the program by Escape, which is also a phone's back key.
class QuitOnEscapeOrBack final : public Component {
 public:
  void OnFrame() override {
    if (Input::Current().WentDown(KeyCode::Escape)) Engine::Current().Quit();
  }
};

const Registered<KeepForever> registeredKeep;
const Registered<AdditionalScenesLoader> registeredLoader;
const Registered<QuitOnEscapeOrBack> registeredQuit;

}  // namespace
}  // namespace game

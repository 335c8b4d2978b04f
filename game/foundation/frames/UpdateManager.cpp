#include "engine/assets/Record.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/meta/IGameModel.h"

namespace game {
namespace {

Ref<UpdateManager> hub;

}  // namespace

IUpdateManager& UpdateManager::Instance() {
  if (!hub) {
    SceneObject& object = SceneObject::Create("UpdateManager [DontDestroyOnLoad]");
    Scenes::KeepForever(object);
    object.Add<UpdateManager>();
  }
  return *hub;
}

void UpdateManager::OnCreate() {
  if (!hub) hub = this;
  ControllersManager::Instance().AddController(this);
}

void UpdateManager::OnQuit() { TheGame::ioc().remove<IGameModel>(); }

static const Registered<UpdateManager> registered;

}  // namespace game

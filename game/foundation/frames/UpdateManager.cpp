#include "engine/assets/Record.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/frames/IUpdateManager.h"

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

static const Registered<UpdateManager> registered;

}  // namespace game

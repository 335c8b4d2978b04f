#include "game/foundation/frames/OnMainThread.h"

#include "engine/core/Scene.h"

namespace game {
namespace {

class CoroutineManager final : public Component {};

Ref<CoroutineManager> host;

}  // namespace

void CoroutineExtention::Init() {
  if (host) return;
  SceneObject& object = SceneObject::Create("CoroutineManager [DontDestroyOnLoad]");
  Scenes::KeepForever(object);
  host = object.Add<CoroutineManager>();
}

RoutineHandle CoroutineExtention::Run(Routine routine) {
  Init();
  return host->StartRoutine(std::move(routine));
}

}  // namespace game

#include "game/foundation/BaseGameObject.h"

namespace game {
namespace {

Routine WaitAndRun(Wait first, Wait second, BaseGameObject::Action action) {
  co_await first;
  co_await second;
  if (action) action();
}

}  // namespace

RoutineHandle BaseGameObject::Call(float seconds, Action action) {
  return RunAfter(nextFrame(), engine::seconds(seconds), std::move(action));
}

RoutineHandle BaseGameObject::OnNextFrame(Action action) {
  return RunAfter(nextFrame(), endOfFrame(), std::move(action));
}

RoutineHandle BaseGameObject::OnEndOfFrame(Action action) {
  return RunAfter(frames(0), endOfFrame(), std::move(action));
}

RoutineHandle BaseGameObject::WaitForFrames(int count, Action action) {
  RoutineHandle handle = RunAfter(frames(count), frames(0), std::move(action));
  return count > 0 ? handle : RoutineHandle();
}

RoutineHandle BaseGameObject::RunAfter(Wait first, Wait second, Action action) {
  if (Object().IsActive()) return StartRoutine(WaitAndRun(std::move(first), std::move(second), std::move(action)));
  if (action) action();
  return {};
}

void BaseGameObject::Trigger(TriggerMark mark) {
  for (const Ref<BaseGameObject>& object : Scenes::FindAll<BaseGameObject>()) {
    if (object) object->OnTrigger(mark);
  }
}

}  // namespace game

#pragma once
#include <functional>

#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

enum class TriggerMark { NoArmor, StartRegeneration, StopRegeneration, FullHp, HGExplosion, DashUse, TPSShooting };

// The game's components derive from it.
class BaseGameObject : public Component {
 public:
  using Action = std::function<void()>;

  // What is still to come ends with the object, and when it is deactivated. On an inactive object the action runs at
  // once, and the handle is empty.
  RoutineHandle Call(float seconds, Action action);  // game time, from the next frame on
  RoutineHandle OnNextFrame(Action action);          // at its end
  RoutineHandle OnEndOfFrame(Action action);
  RoutineHandle WaitForFrames(int count, Action action);  // 0 or less: at once

  static void Trigger(TriggerMark mark);  // to the OnTrigger of every active object
  virtual void OnTrigger(TriggerMark) {}

 private:
  RoutineHandle RunAfter(Wait first, Wait second, Action action);
};

}  // namespace game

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

  // Actions that still wait are dropped when the object ends or is deactivated. On an inactive object an action runs at
  // once, and the handle is empty.
  RoutineHandle Call(float seconds, Action action);  // after so much game time, in the next frame or later
  RoutineHandle OnNextFrame(Action action);          // at the end of that frame
  RoutineHandle OnEndOfFrame(Action action);
  RoutineHandle WaitForFrames(int count, Action action);  // 0 or less: at once

  static void Trigger(TriggerMark mark);  // calls OnTrigger of every active object
  virtual void OnTrigger(TriggerMark) {}

 private:
  RoutineHandle RunAfter(Wait first, Wait second, Action action);
};

}  // namespace game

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

  // These run the action later, or never if the object ends or is deactivated before. On an object that is inactive
  // already, they run the action at once and return an empty handle.
  RoutineHandle Call(float seconds, Action action);  // `seconds` of game time, counted from the next frame
  RoutineHandle OnNextFrame(Action action);          // at the end of the next frame
  RoutineHandle OnEndOfFrame(Action action);
  RoutineHandle WaitForFrames(int count, Action action);  // 0 or less: at once

  static void Trigger(TriggerMark mark);  // calls OnTrigger of every active object
  virtual void OnTrigger(TriggerMark) {}

 private:
  RoutineHandle RunAfter(Wait first, Wait second, Action action);
};

}  // namespace game

#pragma once
#include <functional>
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

enum class TriggerMark { NoArmor, StartRegeneration, StopRegeneration, FullHp, HGExplosion, DashUse, TPSShooting };

// The game's components derive from it. A class that overrides OnCreate or OnDestroy calls the one here too.
class BaseGameObject : public Component {
 public:
  using Action = std::function<void()>;

  // What is still to come ends with the object, and when it is deactivated.
  RoutineHandle Call(float seconds, Action);  // game time, from the next frame on
  RoutineHandle OnNextFrame(Action);          // at its end
  RoutineHandle OnEndOfFrame(Action);
  RoutineHandle WaitForFrames(int count, Action);  // 0 or less: at once

  static void Trigger(TriggerMark);  // to the OnTrigger of every living object
  virtual void OnTrigger(TriggerMark) {}

  void OnCreate() override;
  void OnDestroy() override;
};

}  // namespace game

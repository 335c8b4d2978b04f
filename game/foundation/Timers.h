#pragma once
#include "engine/core/Event.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// In the registry. Game time: stands still with it.
struct ITimerController {
  virtual ~ITimerController() = default;
  Event<> SecondTick, MinuteTick;
};

// An alarm clock with a scene object of its own.
class Timer : public BaseGameObject {
 public:
  static Timer& Create(float seconds, Action, bool repeatable = false);
  void Launch(float seconds, Action, bool repeatable);
  void Reload();  // waits the whole time again
};

// Frame rates over a window of time. Its owner calls Calculate once a frame.
class FrameCounter {
 public:
  explicit FrameCounter(float windowSeconds);
  void Calculate();
  int LastFramerate() const;  // over the last half second
  int FrameMean() const;      // over the last full window, like the next
  int FrameMin() const;
  Event<> onTime;  // a window is full
};

}  // namespace game

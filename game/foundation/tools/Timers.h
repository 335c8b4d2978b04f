#pragma once
#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace game {

// In the registry. Game time: stands still with it.
struct ITimerController {
  virtual ~ITimerController() = default;
  Event<> SecondTick, MinuteTick;
};

// Frame rates over a window of time. Its owner calls Calculate once a frame.
class FrameCounter {
 public:
  explicit FrameCounter(float windowSeconds);
  void Calculate();
  int FrameMean() const { return m_mean; }  // over the last full window
  Event<> onTime;                           // a window is full

 private:
  float m_window;
  double m_windowStart, m_sum = 0;
  int m_frames = 0, m_mean = 0;
};

}  // namespace game

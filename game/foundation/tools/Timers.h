#pragma once
#include <vector>

#include "engine/core/Event.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

// Ticks with each second and each minute of game time. FindController finds it.
struct ITimerController {
  virtual ~ITimerController() = default;
  Event<> SecondTick, MinuteTick;
};

// An alarm clock with a scene object of its own, which ends once it has rung for the last time.
class Timer : public BaseGameObject {
 public:
  static Timer& Create(float seconds, Action action, bool repeatable = false);
  void Launch(float seconds, Action action, bool repeatable);
  void Reload();  // waits the whole time again
  void OnFrame() override;

 private:
  Action m_action;
  float m_interval = 0;
  bool m_isRepeatable = false;
  double m_ringsAt = 0;
};

// Frame rates over a window of time. Its owner calls Calculate once a frame.
class FrameCounter {
 public:
  explicit FrameCounter(float windowSeconds);
  void Calculate();
  int LastFramerate() const { return m_lastFramerate; }  // over the last half second
  int FrameMean() const { return m_mean; }               // over the last full window, like FrameMin
  int FrameMin() const { return m_min; }
  Event<> onTime;  // the window of time is over

 private:
  void CountInterval();
  void CloseWindow();

  int m_lastFramerate = 0, m_mean = 0, m_min = 0;
  int m_intervalFrames = 0;
  float m_intervalSeconds = 0;
  float m_window;
  double m_windowStart;
  std::vector<float> m_rates;
};

}  // namespace game

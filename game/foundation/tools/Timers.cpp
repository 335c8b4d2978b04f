/*
 * Turns the engine's clock into ticks, alarms and frame rates. Two components do their work each
 * frame: one adds up frame time and raises the second and minute events, the other feeds a
 * FrameCounter and sets the physics step from its mean whenever a window closes. Timer stands
 * apart and compares game time with the moment it is due. All of it follows the game's clock, so a
 * frame without game time adds nothing to the rates.
 */
#include "game/foundation/tools/Timers.h"

#include <algorithm>
#include <limits>
#include <numeric>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "game/foundation/ControllersManager.h"

namespace game {
namespace {

constexpr float RefreshSeconds = 0.5f;
constexpr float PacingWindow = 3;
constexpr int TargetRate = 60;
constexpr double RateNoise = 0.001;  // else a rate of 60 could become 59: 1 / (1 / 60) may be a little less than 60

class TimerController final : public BaseGameObject, public ITimerController {
 public:
  void OnCreate() override { ControllersManager::Instance().AddController(this); }
  void OnFrame() override {
    if (IsOver(1, m_second)) SecondTick.Raise();
    if (IsOver(60, m_minute)) MinuteTick.Raise();
  }

 private:
  // At most one tick ends in a frame. The rest of a long frame's time counts for the next tick.
  static bool IsOver(float tick, float& passed) {
    // After a frame of 2.5 seconds, the one-second tick fires once and keeps 1.5, so the next
    // frame fires it again.
    passed += Clock::FrameTime();
    if (passed <= tick) return false;
    passed -= tick;
    return true;
  }
  float m_second = 0, m_minute = 0;
};

// Makes physics steps as long as frames are on this device, so that each frame has one.
class FPSController final : public BaseGameObject {
 public:
  void OnStart() override {
    m_frames.onTime += {this, &FPSController::ChangeFixedUpdate};
    Clock::SetTargetRate(TargetRate);
    // No window has closed yet, so the mean is 0 and the step starts at 1/60.
    ChangeFixedUpdate();
  }
  void OnLateFrame() override { m_frames.Calculate(); }

 private:
  void ChangeFixedUpdate() {
    const int rate = m_frames.FrameMean();
    Clock::SetStepLength(1.0f / static_cast<float>(rate > 0 ? rate : TargetRate));
  }
  FrameCounter m_frames{PacingWindow};
};

}  // namespace

Timer& Timer::Create(float seconds, Action action, bool repeatable) {
  Timer& timer = SceneObject::Create("Timer").Add<Timer>();
  timer.Launch(seconds, std::move(action), repeatable);
  return timer;
}

void Timer::Launch(float seconds, Action action, bool repeatable) {
  m_interval = seconds;
  m_action = std::move(action);
  m_isRepeatable = repeatable;
  Reload();
}

void Timer::Reload() { m_ringsAt = Clock::Now() + m_interval; }

void Timer::OnFrame() {
  // An object that is already ending must not ring again.
  if (Clock::Now() < m_ringsAt || Object().IsEnding()) return;
  // A copy, because the action may launch this timer anew and so replace m_action while it runs.
  const Action action = m_action;
  if (m_isRepeatable) {
    // Counts from now, not from the time it was due: a 2-second alarm that rings at 2.1 rings next
    // at 4.1. It comes before the action, so that a Launch made there has the last word.
    Reload();
  } else {
    Object().Destroy();
  }
  if (action) action();
}

FrameCounter::FrameCounter(float windowSeconds) : m_window(windowSeconds), m_windowStart(Clock::Now()) {}

void FrameCounter::Calculate() {
  if (Clock::FrameTime() <= 0) return;  // the game stands still: there is no rate
  CountInterval();
  if (Clock::Now() - m_windowStart >= m_window) return CloseWindow();
  m_rates.push_back(1 / Clock::FrameTime());
}

void FrameCounter::CountInterval() {
  // The frame that finds the half second full works out the rate and isn't counted itself. Five
  // frames in 0.5 seconds give 10.
  if (m_intervalSeconds < RefreshSeconds) {
    m_intervalSeconds += Clock::FrameTime();
    ++m_intervalFrames;
    return;
  }
  m_lastFramerate = static_cast<int>(static_cast<float>(m_intervalFrames) / m_intervalSeconds);
  m_intervalSeconds = 0;
  m_intervalFrames = 0;
}

void FrameCounter::CloseWindow() {
  m_windowStart = Clock::Now();
  // Stays 0 if one long frame filled the whole window. The physics step then falls back to the
  // target rate.
  m_mean = 0;
  m_min = std::numeric_limits<int>::max();
  if (!m_rates.empty()) {
    const double sum = std::accumulate(m_rates.begin(), m_rates.end(), 0.0);
    // ToInt drops the fraction: a mean of 11.5 becomes 11.
    m_mean = ToInt(sum / static_cast<double>(m_rates.size()) + RateNoise);
    m_min = ToInt(*std::ranges::min_element(m_rates) + RateNoise);
  }
  // Comes after the results are set, since listeners read them from here.
  onTime.Raise();
  m_rates.clear();
}

// Makes the components known by name, which is how a scene object adds them.
static const Registered<TimerController> timerController;
static const Registered<FPSController> fpsController;

}  // namespace game

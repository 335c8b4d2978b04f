#include "game/foundation/tools/Timers.h"

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"

namespace game {
namespace {

constexpr float PacingWindow = 3;
constexpr int TargetRate = 60;
constexpr double RateNoise = 0.001;  // 1 / (1 / 60) is a little less than 60

class TimerController final : public BaseGameObject, public ITimerController {
 public:
  void OnCreate() override { ControllersManager::Instance().AddController(this); }
  void OnFrame() override {
    if (IsOver(1, m_second)) SecondTick.Raise();
    if (IsOver(60, m_minute)) MinuteTick.Raise();
  }

 private:
  // A frame longer than the tick ends it once and leaves the rest.
  static bool IsOver(float tick, float& passed) {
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

FrameCounter::FrameCounter(float windowSeconds) : m_window(windowSeconds), m_windowStart(Clock::Now()) {}

void FrameCounter::Calculate() {
  if (Clock::FrameTime() <= 0) return;  // the game stands still: there is no rate
  if (Clock::Now() - m_windowStart < m_window) {
    m_sum += 1 / Clock::FrameTime();
    ++m_frames;
    return;
  }
  m_mean = m_frames > 0 ? ToInt(m_sum / m_frames + RateNoise) : 0;
  m_windowStart = Clock::Now();
  m_sum = m_frames = 0;
  onTime.Raise();
}

static const Registered<TimerController> timerController;
static const Registered<FPSController> fpsController;

}  // namespace game

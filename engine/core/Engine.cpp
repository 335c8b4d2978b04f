#include "engine/core/Engine.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <ctime>
#include <mutex>
#include <stdexcept>
#include <thread>

#include "engine/assets/Asset.h"
#include "engine/core/Device.h"
#include "engine/core/Guard.h"
#include "engine/core/Log.h"
#include "engine/core/Preferences.h"
#include "engine/core/frame/Frame.h"
#include "engine/core/frame/Schedule.h"
#include "engine/core/scene/SceneList.h"

namespace engine {

namespace {

using SystemClock = std::chrono::steady_clock;

constexpr double FirstFixedUtc = 1704067200;  // 2024-01-01
constexpr double MostBacklog = 1 / 3.0;       // seconds of physics steps that may be due; time beyond is dropped
constexpr double ForgottenRest = 0.01;        // share of a step; a smaller rest of time is a rounding error
constexpr double PausedFrame = 0.02;

std::atomic<Engine*> current = nullptr;
std::thread::id mainThread;

struct Times {
  double now = 0, realNow = 0, utc = 0, uptime = 0, backlog = 0;
  float frame = 0, realFrame = 0, smoothFrame = 1 / 60.0f;
  float scale = 1, step = 1 / 60.0f;
  std::uint64_t number = 0;
  int targetRate = 60;
};
Times times;

// Other threads reach this at any time, so it outlives every engine.
struct PostBox {
  std::mutex mutex;
  std::vector<std::function<void()>> actions;
};
PostBox& Posted() {
  static PostBox& box = *new PostBox;
  return box;
}

// Seconds that a frame lasts at least: Run() sleeps until they are over. They are halved if the display itself keeps
// the game near its target rate, since a full sleep would now and then end too late for the display. They are never 0:
// a hidden window may not wait for the display, and would keep the processor busy.
double ShortestFrame() {
  const int display = Device::Current().refreshRate;
  const bool waits = display * 10 >= times.targetRate * 9 && display < 2 * times.targetRate;
  return (waits ? 0.5 : 1) / times.targetRate;
}

double SystemUtc() {
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

double SystemUptime() {
  timespec up;
  clock_gettime(CLOCK_BOOTTIME, &up);
  return static_cast<double>(up.tv_sec) + static_cast<double>(up.tv_nsec) * 1e-9;
}

void Raise(Phase phase) { RaiseGuarded(Engine::Current().At(phase)); }

std::vector<std::function<void()>> TakePosted() {
  const std::lock_guard lock(Posted().mutex);
  return std::exchange(Posted().actions, {});
}

void RunPosted() {
  constexpr int MostRounds = 100;  // an action that posts itself again and again goes on in the next frame
  for (int round = 0; round < MostRounds; ++round) {
    const std::vector<std::function<void()>> actions = TakePosted();
    if (actions.empty()) return;
    for (const std::function<void()>& action : actions) Guarded("a posted call", action);
  }
}

void RunPhysics() {
  Frame& frame = Frame::Current();
  times.backlog = std::min(times.backlog + times.frame, std::max(MostBacklog, double{times.step}));
  while (times.backlog >= times.step * (1 - ForgottenRest)) {
    frame.RunStarts();
    frame.Run(Hook::Step);
    Raise(Phase::Simulate);
    Schedule::Current().Resume(Wait::Point::Step);
    times.backlog -= times.step;
  }
  if (std::abs(times.backlog) < times.step * ForgottenRest) times.backlog = 0;
}

}  // namespace

Engine::Engine(EngineSettings settings) : m_settings(std::move(settings)) {
  if (current) throw std::logic_error("there is an engine already");
  mainThread = std::this_thread::get_id();
  current = this;
  times = {};
  times.utc = m_settings.fixedFrame > 0 ? FirstFixedUtc : SystemUtc();
  times.uptime = m_settings.fixedFrame > 0 ? 0 : SystemUptime();
  std::error_code unwritable;  // Device logs that error, and the game goes on
  std::filesystem::create_directories(m_settings.data, unwritable);
}

Engine::~Engine() {
  for (const Ref<Component>& component : Scenes::FindAll<Component>(Which::All)) {
    if (component) component->RunQuit();
  }
  SceneList::Current().CloseAll();
  Frame::Current().RunEnds();
  Preferences::Save();
  EndAssets();
  while (!m_atEnd.empty()) {
    const std::function<void()> action = std::move(m_atEnd.back());
    m_atEnd.pop_back();
    action();
  }
  TakePosted();  // drops the actions still posted: the objects that they would use are gone
  current = nullptr;
}

Engine& Engine::Current() {
  if (!current) throw std::logic_error("there is no engine");
  return *current;
}

bool Engine::Exists() { return current != nullptr; }

bool Engine::IsMainThread() { return std::this_thread::get_id() == mainThread; }

void Engine::Open(std::string_view firstScene) {
  for (const auto hook : m_settings.beforeFirstScene) hook();
  Scenes::Load(firstScene);
  SceneList::Current().ApplyChanges();
  for (const auto hook : m_settings.afterFirstScene) hook();
}

void Engine::Step(double dt) {
  times.utc = m_settings.fixedFrame > 0 ? times.utc + dt : SystemUtc();
  times.uptime = m_settings.fixedFrame > 0 ? times.uptime + dt : SystemUptime();
  if (m_isPaused) return Raise(Phase::Input);
  times.realFrame = static_cast<float>(dt);
  times.frame = times.realFrame * times.scale;
  times.smoothFrame += (times.frame - times.smoothFrame) * 0.2f;
  times.realNow += dt;
  times.now += dt * times.scale;
  ++times.number;

  Frame& frame = Frame::Current();
  Schedule& schedule = Schedule::Current();
  SceneList::Current().ApplyChanges();
  frame.RunEnds();  // what was destroyed as scenes changed gets no more callbacks
  Raise(Phase::Input);
  RunPosted();
  Raise(Phase::Receive);
  RunPhysics();
  frame.RunStarts();
  frame.Run(Hook::Frame);
  schedule.Resume(Wait::Point::Frame);
  Raise(Phase::Animate);
  frame.Run(Hook::Animate);
  frame.Run(Hook::LateFrame);
  frame.RunEnds();
  Raise(Phase::Layout);
  Raise(Phase::Draw);
  schedule.Resume(Wait::Point::EndOfFrame);
  Raise(Phase::Send);
}

void Engine::Run() {
  // Seconds. A frame that took longer counts as this long: else connections would time out after a hitch.
  constexpr double LongestFrame = 1;
  const double fixedFrame = m_settings.fixedFrame;
  SystemClock::time_point last = SystemClock::now();
  while (!m_isQuitting) {
    if (fixedFrame > 0) {
      Step(fixedFrame);
      continue;
    }
    std::this_thread::sleep_until(last + std::chrono::duration<double>(m_isPaused ? PausedFrame : ShortestFrame()));
    const SystemClock::time_point now = SystemClock::now();
    const std::chrono::duration<double> passed = now - std::exchange(last, now);
    Step(std::min(passed.count(), LongestFrame));
  }
}

void Engine::Pause(bool on) {
  if (m_isPaused == on) return;
  m_isPaused = on;
  for (const Ref<Component>& component : Scenes::FindAll<Component>()) {
    if (component) Guarded(*component, "OnPause", [&] { component->OnPause(on); });
  }
  if (on) Preferences::Save();
}

void Engine::Post(std::function<void()> action) {
  const std::lock_guard lock(Posted().mutex);
  Posted().actions.push_back(std::move(action));
}

double Clock::Now() { return times.now; }
float Clock::FrameTime() { return times.frame; }
double Clock::RealNow() { return times.realNow; }
float Clock::RealFrameTime() { return times.realFrame; }
float Clock::SmoothFrameTime() { return times.smoothFrame; }
float Clock::Scale() { return times.scale; }
void Clock::SetScale(float scale) { times.scale = std::isfinite(scale) ? std::max(scale, 0.0f) : times.scale; }
float Clock::StepLength() { return times.step; }
void Clock::SetStepLength(float seconds) {
  if (std::isfinite(seconds) && seconds > 0) {
    times.step = seconds;
  } else {
    Log::Error("A physics step can't last " + std::to_string(seconds) + " s");
  }
}
std::uint64_t Clock::Frame() { return times.number; }
void Clock::SetTargetRate(int framesPerSecond) { times.targetRate = std::max(framesPerSecond, 1); }
double Clock::Utc() { return times.utc; }
double Clock::Uptime() { return times.uptime; }

void InSteps(float seconds, const std::function<void()>& step) {
  struct Frame {
    ~Frame() {
      times.now = now;
      times.frame = length;
    }
    const double now = times.now;
    const float length = times.frame;
  } const frame;
  const long count = std::max(std::lround(frame.length / seconds), 1L);
  times.frame = frame.length / static_cast<float>(count);
  for (long left = count; left-- > 0;) {
    times.now = frame.now - static_cast<double>(times.frame) * static_cast<double>(left);
    step();
  }
}

}  // namespace engine

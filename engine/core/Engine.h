#pragma once
#include <array>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Event.h"

namespace engine {

// The parts of a frame in which facilities (physics, sound, rooms ...) do their work.
enum class Phase { Input, Receive, Simulate, Animate, Layout, Draw, Send };

struct EngineSettings {
  std::filesystem::path content = "content";  // the folder that the content build writes
  std::filesystem::path data = "data";        // the folder for what is kept between runs; created when missing
  // Above 0: each frame of Run() counts as this long, also for Clock::Utc() and Uptime(), and Run() never sleeps.
  double fixedFrame = 0;
  // Hooks that are called at the start, in order.
  std::vector<void (*)()> beforeFirstScene = {}, afterFirstScene = {};
};

// Only one exists at a time. Every Global belongs to it and ends with it.
class Engine {
 public:
  explicit Engine(EngineSettings settings = {});
  ~Engine();
  Engine(const Engine&) = delete;
  static Engine& Current();
  static bool Exists();
  // Whether this is the thread that made the engine. Other threads reach it only through Post and Log.
  static bool IsMainThread();

  // Calls beforeFirstScene, opens the scene, and calls afterFirstScene. OnStart comes with the first Step.
  void Open(std::string_view firstScene);
  // Runs one frame.
  void Step(double dt);
  // Runs frame after frame until Quit.
  void Run();
  // While paused, all clocks but Utc and Uptime stand still, and frames have only Phase::Input: there the window
  // wakes the game.
  void Pause(bool on);
  // Run() ends once the running frame is finished.
  void Quit() { m_isQuitting = true; }
  bool IsQuitting() const { return m_isQuitting; }

  const EngineSettings& Settings() const { return m_settings; }
  Event<>& At(Phase phase) { return m_phases[static_cast<std::size_t>(phase)]; }
  // Any thread may call it. The actions run just before Phase::Receive, in the order of the calls.
  static void Post(std::function<void()> action);
  // Runs the action when everything else has ended; the one given last comes first.
  void AtEnd(std::function<void()> action) { m_atEnd.push_back(std::move(action)); }

 private:
  EngineSettings m_settings;
  std::array<Event<>, 7> m_phases;
  std::vector<std::function<void()>> m_atEnd;
  bool m_isPaused = false, m_isQuitting = false;
};

// Its times don't change within a frame, except in InSteps.
struct Clock {
  static double Now();  // game time: scaled, starts at 0
  static float FrameTime();
  static double RealNow();
  static float RealFrameTime();
  static float SmoothFrameTime();  // follows FrameTime by a fifth of the way each frame
  static float Scale();
  static void SetScale(float scale);
  static float StepLength();  // of a physics step
  static void SetStepLength(float seconds);
  static std::uint64_t Frame();
  static void SetTargetRate(int framesPerSecond);
  static double Utc();     // wall clock, seconds since 1970
  static double Uptime();  // seconds; nobody sets it, and it goes on in pauses and while the machine sleeps
};

// Cuts this frame into equal steps of about `seconds`, at least one, and calls `step` for each. During the call
// Clock::Now() and Clock::FrameTime() are those of the step. So the result doesn't depend on how long frames are.
void InSteps(float seconds, const std::function<void()>& step);

// Process-wide state, for every static that isn't a constant or a Ref. It is made at first use, and ends with the
// engine: what was made last ends first.
template <class T> class Global {
 public:
  T& operator*() {
    if (!m_object) Make();
    return *m_object;
  }
  T* operator->() { return &**this; }
  bool Exists() const { return m_object != nullptr; }

 private:
  void Make() {
    m_object = new T;
    Engine::Current().AtEnd([this] { delete std::exchange(m_object, nullptr); });
  }
  T* m_object = nullptr;
};

}  // namespace engine

#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"

namespace engine {

enum class Phase { Input, Receive, Simulate, Animate, Layout, Draw, Send };
struct EngineSettings {
  std::filesystem::path content = "content", data;  // data: created when missing
  double fixedFrame = 0;  // above 0: Run() feeds this and never sleeps; the wall clock follows it
  std::vector<void (*)()> beforeFirstScene = {}, afterFirstScene = {};  // start-up hooks, in order
};
class Engine {  // one at a time; everything static in this folder belongs to it
 public:
  explicit Engine(EngineSettings = {});
  ~Engine();
  static Engine& Current();
  void Open(std::string_view firstScene);  // hooks, scene, hooks; OnStart comes with the first Step
  void Step(double dt);                    // one frame
  void Run();                              // until Quit
  void Pause(bool);
  void Quit();                              // Pause: Run() stands still, and so do all clocks but Utc
  Event<>& At(Phase);                       // where a facility does its work of the frame
  static void Post(std::function<void()>);  // from any thread; runs at the start of Receive, in order
};
struct Clock {  // constant within a frame
  static double Now();
  static float FrameTime();  // game time: scaled, starts at 0
  static double RealNow();
  static float RealFrameTime();    // the same without scale
  static float SmoothFrameTime();  // smooth += (frame - smooth) * 0.2
  static float Scale();
  static void SetScale(float);
  static float StepLength();
  static void SetStepLength(float);  // refuses what is not finite and above 0
  static std::uint64_t Frame();
  static void SetTargetRate(int framesPerSecond);
  static double Utc();  // wall clock, seconds since 1970
};
template <class T> class Global {  // process-wide state: made at first use, ended with the engine,
 public:
  T& operator*();
  T* operator->();
};  // last made first. Use it for every static that isn't a constant or a Ref

}  // namespace engine

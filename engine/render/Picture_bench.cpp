// A battle at 1280 x 720, in software unless there is a graphics card: what each preset costs, and what each of its steps.
#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <map>

#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/render/Window.h"
#include "engine/samples/Battle.h"
#include "engine/samples/EffectsPipeline.h"

namespace {

using namespace engine;
using Time = std::chrono::steady_clock;

constexpr int Frames = 60, WarmUp = 5;

double MillisecondsSince(Time::time_point start) {
  return std::chrono::duration<double, std::milli>(Time::now() - start).count();
}

double MillisecondsOfWorkSince(std::clock_t start) { return 1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC; }

double Median(std::vector<double> values) {
  std::ranges::nth_element(values, values.begin() + std::ptrdiff_t(values.size()) / 2);
  return values[values.size() / 2];
}

// The median frame, and what one takes of all cores together: that hardly depends on who else uses the machine.
struct FrameTime {
  double milliseconds, ofAllCores;
};

FrameTime MeasureFrames(samples::Battle& battle) {
  std::vector<double> times;
  std::clock_t worked = 0;
  for (int i = -WarmUp; i < Frames; ++i) {
    battle.Turn(25 * std::sin(float(i) * 0.02f));
    const auto start = Time::now();
    if (i == 0) worked = std::clock();
    Engine::Current().Step(1.0 / 60);
    glFinish();
    if (i >= 0) times.push_back(MillisecondsSince(start));
  }
  return {Median(times), MillisecondsOfWorkSince(worked) / Frames};
}

// What each step takes of all cores.
void PrintSteps(samples::Battle& battle, samples::EffectsPipeline& pipeline) {
  std::vector<std::string> order;
  std::map<std::string, std::vector<double>> steps;
  std::clock_t last = 0;
  pipeline.Lap = [&](const char* step) {
    glFinish();
    if (steps[step].empty()) order.emplace_back(step);
    steps[step].push_back(MillisecondsOfWorkSince(last));
    last = std::clock();
  };
  for (int i = 0; i < Frames; ++i) {
    battle.Turn(25 * std::sin(float(i) * 0.02f));
    last = std::clock();
    Engine::Current().Step(1.0 / 60);
    glFinish();
    pipeline.Lap("user interface");
  }
  pipeline.Lap = nullptr;
  for (const std::string& step : order) std::printf("    %-16s %6.2f ms\n", step.c_str(), Median(steps[step]));
}

void Measure(const char* name, const samples::Effects& effects, samples::Battle& battle,
             samples::EffectsPipeline& pipeline) {
  pipeline.effects = effects;
  const FrameTime time = MeasureFrames(battle);
  battle.Turn(0);
  Engine::Current().Step(1.0 / 60);
  std::printf("%-22s %6.2f ms, %6.2f of all cores   %s\n", name, time.milliseconds, time.ofAllCores,
              Md5(Window::Picture()).c_str());
}

}  // namespace

int main() {
  Engine engine({.data = std::filesystem::temp_directory_path() / "bench-picture", .fixedFrame = 1.0 / 60});
  if (Window::Open(Output::Memory) == Output::None) return 1;
  samples::EffectsPipeline pipeline;
  Rendering::SetPipeline(pipeline);
  samples::Battle battle;

  const samples::Effects low{.samples = 1, .lamps = false, .bloom = false};
  Measure("high: everything", {}, battle, pipeline);
  PrintSteps(battle, pipeline);
  Measure("medium: 1 sample", {.samples = 1}, battle, pipeline);
  Measure("low: no bloom, lamps", low, battle, pipeline);
  PrintSteps(battle, pipeline);
  battle.AddCrates(1000);
  Measure("low, 1000 more crates", low, battle, pipeline);
}

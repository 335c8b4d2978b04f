#include <benchmark/benchmark.h>

#include <functional>

#include "engine/core/Event.h"
#include "engine/testing/TestScene.h"

namespace engine {
namespace {

constexpr int Listeners = 8;

struct Counter : Tracked {
  std::uint32_t sum = 0;
  void Add(int value) { sum += static_cast<std::uint32_t>(value); }
};

void Report(benchmark::State& state, std::uint32_t sum, std::int64_t callsEachRound) {
  state.SetItemsProcessed(state.iterations() * callsEachRound);
  state.counters["checksum"] = sum / static_cast<double>(state.iterations());
}

void DelegateCall(benchmark::State& state) {
  Counter counter;
  Delegate<int> delegate(&counter, &Counter::Add);
  for (auto _ : state) {
    benchmark::DoNotOptimize(delegate);
    delegate(3);
  }
  Report(state, counter.sum, 1);
}
BENCHMARK(DelegateCall);

void FunctionCall(benchmark::State& state) {
  Counter counter;
  std::function<void(int)> function = [&counter](int value) { counter.Add(value); };
  for (auto _ : state) {
    benchmark::DoNotOptimize(function);
    function(3);
  }
  Report(state, counter.sum, 1);
}
BENCHMARK(FunctionCall);

void RaiseToEight(benchmark::State& state) {
  Counter counters[Listeners];
  Event<int> event;
  for (Counter& counter : counters) event += {&counter, &Counter::Add};
  for (auto _ : state) {
    benchmark::DoNotOptimize(event);
    event.Raise(3);
  }
  std::uint32_t sum = 0;
  for (const Counter& counter : counters) sum += counter.sum;
  Report(state, sum, 1);
}
BENCHMARK(RaiseToEight);

// For comparison: a plain list, from which no listener could safely be removed during a call.
void PlainListOfEightFunctions(benchmark::State& state) {
  Counter counters[Listeners];
  std::vector<std::function<void(int)>> functions;
  for (Counter& counter : counters) functions.push_back([&counter](int value) { counter.Add(value); });
  for (auto _ : state) {
    benchmark::DoNotOptimize(functions);
    for (const std::function<void(int)>& function : functions) function(3);
  }
  std::uint32_t sum = 0;
  for (const Counter& counter : counters) sum += counter.sum;
  Report(state, sum, 1);
}
BENCHMARK(PlainListOfEightFunctions);

struct Worker : Component {
  std::uint32_t turns = 0;
  Routine Work() {
    for (;;) {
      ++turns;
      co_await nextFrame();
    }
  }
};

void RoutineResumption(benchmark::State& state) {
  constexpr int Workers = 1000;
  TestScene scene;
  Worker& worker = scene.Add<Worker>();
  for (int i = 0; i < Workers; ++i) worker.StartRoutine(worker.Work());
  worker.turns = 0;
  for (auto _ : state) scene.Frames();
  Report(state, worker.turns, Workers);
}
BENCHMARK(RoutineResumption);

}  // namespace
}  // namespace engine

// A battle's worth of bus traffic: 200 listeners on 52 codes hear 2,000 events a frame.
#include <benchmark/benchmark.h>

#include <deque>

#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "game/foundation/events/Broadcaster.h"

namespace game {
namespace {

constexpr int Codes = 52, Listeners = 200, EventsAFrame = 2000;

struct Listener : Tracked {
  void Hear(EventParams params) { sum += params.Next<int>(); }
  std::uint64_t sum = 0;
};

void BattleFrame(benchmark::State& state) {
  const TemporaryFolder data;
  Engine engine({.data = data.Path(), .fixedFrame = 1 / 60.0});
  Broadcaster::Init();
  IBroadcaster& bus = Bus();
  std::deque<Listener> listeners(Listeners);
  for (int i = 0; i < Listeners; ++i) {
    bus.AddListener(static_cast<BroadcasterEventCodes>(i % Codes), {&listeners[i], &Listener::Hear});
  }
  for (auto _ : state) {
    for (int i = 0; i < EventsAFrame; ++i)
      bus.Invoke(static_cast<BroadcasterEventCodes>(i % Codes), {i, Vec3(1), true});
  }
  std::uint64_t sum = 0;
  for (const Listener& listener : listeners) sum += listener.sum;
  state.counters["checksum"] = static_cast<double>(sum / state.iterations());
}
BENCHMARK(BattleFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game

BENCHMARK_MAIN();

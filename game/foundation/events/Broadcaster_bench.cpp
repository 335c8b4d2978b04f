// A battle's worth of events: 2,000 a frame, of 50 kinds, for 200 listeners.
#include <benchmark/benchmark.h>

#include <deque>
#include <utility>

#include "engine/core/Files.h"
#include "game/foundation/events/Broadcaster.h"

namespace game {
namespace {

constexpr int Kinds = 50, Listeners = 200, EventsAFrame = 2000;

template <int Kind> struct Shot {
  const int& number;
  const Vec3& way;
  const bool& isHit;
};

struct Listener : Tracked {
  template <int Kind> void Hear(const Shot<Kind>& shot) { sum += static_cast<std::uint64_t>(shot.number); }
  std::uint64_t sum = 0;
};

template <int... Kind> void BattleFrame(benchmark::State& state, std::integer_sequence<int, Kind...>) {
  const TemporaryFolder data;
  Engine engine({.data = data.Path(), .fixedFrame = 1 / 60.0});
  std::deque<Listener> listeners(Listeners);
  for (int i = 0; i < Listeners; i += Kinds)
    ((Broadcaster::On<Shot<Kind>>() += {&listeners[static_cast<std::size_t>(i + Kind)], &Listener::Hear<Kind>}), ...);
  for (auto _ : state) {
    for (int i = 0; i < EventsAFrame; i += Kinds) (Broadcaster::Raise(Shot<Kind>{i + Kind, Vec3(1), true}), ...);
  }
  std::uint64_t sum = 0;
  for (const Listener& listener : listeners) sum += listener.sum;
  state.counters["checksum"] = static_cast<double>(sum / state.iterations());
}
BENCHMARK_CAPTURE(BattleFrame, , std::make_integer_sequence<int, Kinds>())->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game

BENCHMARK_MAIN();

#include <benchmark/benchmark.h>

#include "engine/assets/Json.h"
#include "engine/net/Values.h"

namespace engine {

namespace {

// A hit, as every client of a battle gets it.
const NetValues Hit{100001, std::uint8_t{1}, Actor{}, "AddDamageRPC",  std::int16_t{62}, 1.5f, 0.9f,
                    -7.25f, std::uint8_t{0}, false,   std::uint8_t{0}, Actor{2},         ""};

void WritesAndReadsACall(benchmark::State& state) {
  std::size_t sum = 0;
  for (auto step : state) {
    std::string bytes;
    Write(Hit, bytes);
    sum += ReadValues(bytes)->size() + bytes.size();
  }
  state.counters["checksum"] = static_cast<double>(sum) / static_cast<double>(state.iterations());
}
BENCHMARK(WritesAndReadsACall);

void TheSameWithMessagePackOfNlohmann(benchmark::State& state) {
  const Json hit = {100001, 1, 0, "AddDamageRPC", 62, 1.5f, 0.9f, -7.25f, 0, false, 0, 2, ""};
  std::size_t sum = 0;
  for (auto step : state) {
    const auto bytes = Json::to_msgpack(hit);
    sum += Json::from_msgpack(bytes).size() + bytes.size();
  }
  state.counters["checksum"] = static_cast<double>(sum) / static_cast<double>(state.iterations());
}
BENCHMARK(TheSameWithMessagePackOfNlohmann);

}  // namespace

}  // namespace engine

#pragma once
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace engine {

struct WavData {
  std::vector<std::int16_t> samples;
  int rate = 0;
};

// 16 bits, one channel, any rate. None: something else, or damaged; `fault` says what.
std::optional<WavData> ReadWav(std::string_view bytes, const char*& fault);

}  // namespace engine

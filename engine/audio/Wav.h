#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct WavData {
  std::vector<std::int16_t> samples;
  int rate = 0;
};

struct WavSettings {
  int rate = 48000;
  int channels = 1;  // the samples of several channels alternate
};

std::string MakeWav(std::span<const std::int16_t> samples, const WavSettings& settings = {});
// Samples from -1 to 1; louder ones are cut off.
std::string MakeWav(std::span<const float> samples, const WavSettings& settings = {});

// 16 bits, one channel, any rate. None: something else, or damaged; `fault` says what.
std::optional<WavData> ReadWav(std::string_view bytes, const char*& fault);

}  // namespace engine

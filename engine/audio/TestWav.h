#pragma once
#include <cmath>
#include <cstdint>
#include <string>
#include <vector>

namespace engine {

struct WavSettings {
  std::uint32_t rate = 48000;
  std::uint16_t channels = 1;
};

// The bytes of a .wav file, for tests.
inline std::string MakeWav(const std::vector<std::int16_t>& samples, const WavSettings& settings = {}) {
  std::string bytes = "RIFF";
  const auto put = [&bytes](auto number) { bytes.append(reinterpret_cast<const char*>(&number), sizeof number); };
  const std::uint32_t size = static_cast<std::uint32_t>(samples.size() * 2);
  put(size + 36);
  bytes += "WAVEfmt ";
  put(std::uint32_t{16});
  put(std::uint16_t{1});
  put(settings.channels);
  put(settings.rate);
  put(settings.rate * 2 * settings.channels);
  put(static_cast<std::uint16_t>(2 * settings.channels));
  put(std::uint16_t{16});
  bytes += "data";
  put(size);
  for (const std::int16_t sample : samples) put(sample);
  return bytes;
}

// A tone that is as loud from its first sample to its last.
inline std::string MakeTone(double seconds, double hertz = 480) {
  std::vector<std::int16_t> samples(static_cast<std::size_t>(seconds * 48000));
  for (std::size_t i = 0; i < samples.size(); ++i) {
    samples[i] = static_cast<std::int16_t>(16000 * std::sin(static_cast<double>(i) * hertz * 6.283185 / 48000));
  }
  return MakeWav(samples);
}

}  // namespace engine

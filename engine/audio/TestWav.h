#pragma once
#include <cmath>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/audio/Wav.h"

namespace engine {

// A tone that is as loud from its first sample to its last.
inline std::string MakeTone(double seconds, double hertz = 480) {
  std::vector<std::int16_t> samples(static_cast<std::size_t>(seconds * 48000));
  for (std::size_t i = 0; i < samples.size(); ++i) {
    samples[i] = static_cast<std::int16_t>(16000 * std::sin(static_cast<double>(i) * hertz * 6.283185 / 48000));
  }
  return MakeWav(samples);
}

}  // namespace engine

#pragma once
#include <cstdint>
#include <vector>

#include "engine/audio/Voices.h"

namespace game {

// For tests: the sounds that have begun since Hear was last called. Those that end within a frame are missed.
class Ears {
 public:
  std::vector<const Voice*> Hear() {
    constexpr std::uint32_t Ahead = 64;  // ids to look for: a sound that has already ended leaves a gap
    std::vector<const Voice*> begun;
    for (std::uint32_t id = m_last + 1; id <= m_last + Ahead; ++id) {
      const Voice* voice = Voices::Current().Find(id);
      if (!voice) continue;
      m_last = id;
      begun.push_back(voice);
    }
    return begun;
  }

 private:
  std::uint32_t m_last = 0;
};

}  // namespace game

#pragma once
#include <span>
#include <string>
#include <vector>

#include "engine/core/Ref.h"

namespace engine {

// Records what is heard while this object lives; nothing if a sound card plays the sounds.
class Recording : public Tracked {
 public:
  Recording();

  // Left, right, left, ... Peaks may lie beyond 1; a sound card would soften them.
  std::span<const float> Samples() const { return m_samples; }
  std::string ToWav() const;

 private:
  std::vector<float> m_samples;
};

}  // namespace engine

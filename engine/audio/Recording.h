#pragma once
#include <span>
#include <string>
#include <vector>

#include "engine/core/Ref.h"

namespace engine {

// Keeps what is heard while it lives, unless a sound card plays it.
class Recording : public Tracked {
 public:
  Recording();

  // Left, right, left, ...; beyond 1 a card would cut them off.
  std::span<const float> Samples() const { return m_samples; }
  std::string ToWav() const;

 private:
  std::vector<float> m_samples;
};

}  // namespace engine

#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

class Random {  // the same numbers from the same seed on every machine
 public:
  explicit Random(std::uint64_t seed);
  static Random& Shared();              // seeded by the clock, in tests with 1
  int Below(int count);                 // 0 .. count - 1
  float Between(float from, float to);  // ends included
  Vec2 InDisc();
  Vec3 Direction();  // radius 1
  template <class T> void Shuffle(std::vector<T>&);
};

}  // namespace engine

#pragma once
#include <btBulletDynamicsCommon.h>

#include <cstring>

namespace engine {

// Four numbers that the processor handles at once: a vector and one to spare.
using Lanes = float __attribute__((vector_size(16)));

// Copies the numbers, since Bullet doesn't align its vectors.
inline Lanes Read(const btVector3& vector) {
  Lanes lanes;
  std::memcpy(&lanes, vector.m_floats, sizeof lanes);
  return lanes;
}

inline void Increase(btVector3& vector, Lanes more) {
  more += Read(vector);
  std::memcpy(vector.m_floats, &more, sizeof more);
}

inline float Sum(Lanes lanes) { return lanes[0] + lanes[1] + lanes[2]; }

inline Lanes Cross(Lanes a, Lanes b) {
  const auto next = [](Lanes v) { return __builtin_shufflevector(v, v, 1, 2, 0, 3); };
  return next(a * next(b) - next(a) * b);
}

}  // namespace engine

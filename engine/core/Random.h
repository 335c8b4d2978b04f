#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

// Gives the same numbers from the same seed on every machine.
class Random {
 public:
  explicit Random(std::uint64_t seed) : m_state(seed) {}
  // Its seed comes from the clock; with fixed frames and in tests it is 1.
  static Random& Shared();

  int Below(int count);                 // 0 .. count - 1
  float Between(float from, float to);  // ends included
  Vec2 InDisc();                        // of radius 1
  Vec3 Direction();                     // of length 1

  template <class T> void Shuffle(std::vector<T>& items) {
    for (std::size_t i = items.size(); i > 1; --i) {
      std::swap(items[i - 1], items[static_cast<std::size_t>(Below(static_cast<int>(i)))]);
    }
  }

 private:
  std::uint32_t Next();
  std::uint64_t m_state;
};

// 32 hexadecimal digits that nobody else gets, and nobody can guess.
std::string SecretDigits();

}  // namespace engine

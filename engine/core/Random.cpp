/*
 * Produces repeatable pseudo-random numbers and shapes them into ranges, points in a disc and
 * directions. Everything but SecretDigits draws from Next, which moves the state on by one step.
 * The number and order of draws are thus part of the result: an extra draw shifts all that follow
 * from the same seed.
 */
#include "engine/core/Random.h"

#include <chrono>
#include <cmath>
#include <numbers>
#include <random>

#include "engine/core/Engine.h"

namespace engine {

namespace {

struct SharedRandom : Random {
  SharedRandom() : Random(Seed()) {}
  static std::uint64_t Seed() {
    // With fixed frames the seed is constant, so that a run can be repeated.
    if (Engine::Current().Settings().fixedFrame > 0) return 1;
    return static_cast<std::uint64_t>(std::chrono::system_clock::now().time_since_epoch().count());
  }
};
Global<SharedRandom> shared;

}  // namespace

Random& Random::Shared() { return *shared; }

// The algorithm is SplitMix64; the upper half of its result is used.
std::uint32_t Random::Next() {
  // The step is odd, so the state passes through all 2^64 values before it repeats.
  std::uint64_t mixed = m_state += 0x9E3779B97F4A7C15u;
  mixed = (mixed ^ (mixed >> 30)) * 0xBF58476D1CE4E5B9u;
  mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EBu;
  return static_cast<std::uint32_t>((mixed ^ (mixed >> 31)) >> 32);
}

int Random::Below(int count) {
  if (count <= 0) return 0;
  // Scales 0..2^32 down to 0..count: for a count of 10, a draw of 2^31 gives 5. The product needs
  // 64 bits.
  return static_cast<int>(std::uint64_t{Next()} * static_cast<std::uint64_t>(count) >> 32);
}

float Random::Between(float from, float to) {
  constexpr float Steps = (1 << 24) - 1;
  // 24 bits are what a float holds exactly. Dividing by 2^24 - 1 makes the largest draw exactly 1,
  // so `to` can be reached.
  return from + (to - from) * (static_cast<float>(Next() >> 8) / Steps);
}

Vec2 Random::InDisc() {
  const float angle = Between(0, 2 * std::numbers::pi_v<float>);
  // Area grows with the square of the radius; without the root the points would crowd in the
  // middle.
  const float radius = std::sqrt(Between(0, 1));
  return {radius * std::cos(angle), radius * std::sin(angle)};
}

Vec3 Random::Direction() {
  const float angle = Between(0, 2 * std::numbers::pi_v<float>);
  // Slices of a sphere with equal height have equal surface, so an even height spreads the
  // directions evenly.
  const float height = Between(-1, 1);
  const float radius = std::sqrt(1 - height * height);
  return {radius * std::cos(angle), height, radius * std::sin(angle)};
}

std::string SecretDigits() {
  // Not a Random, whose numbers all follow from its seed.
  std::random_device source;
  std::string digits;
  while (digits.size() < 32) digits += "0123456789abcdef"[source() % 16];
  return digits;
}

}  // namespace engine

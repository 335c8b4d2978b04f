#include "engine/core/Math.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

namespace engine {

namespace {

constexpr float ShortestDirection = 1e-5f;

float Clamp01(float t) { return std::clamp(t, 0.0f, 1.0f); }

float Repeat(float t, float length) { return t - std::floor(t / length) * length; }

// How far Perlin noise rises on the way (dx, dy) from the grid point (x, y), whose slope has one of eight directions.
float GradientAt(int x, int y, float dx, float dy) {
  std::uint32_t hash = static_cast<std::uint32_t>(x) * 0x8DA6B343u ^ static_cast<std::uint32_t>(y) * 0xD8163841u;
  hash = (hash ^ hash >> 13) * 0xCB1AB31Fu;
  constexpr float Diagonal = 0.70710678f;
  constexpr float Slopes[8][2] = {{1, 0},  {Diagonal, Diagonal},   {0, 1},  {-Diagonal, Diagonal},
                                  {-1, 0}, {-Diagonal, -Diagonal}, {0, -1}, {Diagonal, -Diagonal}};
  const float* slope = Slopes[hash >> 29];
  return slope[0] * dx + slope[1] * dy;
}

float Fade(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

}  // namespace

bool Rect::Contains(Vec2 point) const {
  return point.x >= min.x && point.y >= min.y && point.x < min.x + size.x && point.y < min.y + size.y;
}

std::uint32_t ToRgba(const Color& color) {
  const auto byte = [](float part) { return static_cast<std::uint32_t>(Clamp01(part) * 255 + 0.5f); };
  return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

Color FromRgba(std::uint32_t rgba) {
  const auto part = [&](int shift) { return static_cast<float>(rgba >> shift & 255) / 255; };
  return {part(0), part(8), part(16), part(24)};
}

bool IsFinite(Vec2 vector) { return std::isfinite(vector.x) && std::isfinite(vector.y); }
bool IsFinite(Vec3 vector) { return std::isfinite(vector.x) && std::isfinite(vector.y) && std::isfinite(vector.z); }

Quat FromEuler(Vec3 degrees) {
  return AngleAxis(degrees.y, {0, 1, 0}) * AngleAxis(degrees.x, {1, 0, 0}) * AngleAxis(degrees.z, {0, 0, 1});
}

Vec3 ToEuler(Quat rotation) {
  const glm::mat3 m = glm::mat3_cast(glm::normalize(rotation));
  const float sinPitch = std::clamp(-m[2][1], -1.0f, 1.0f);
  Vec3 radians(std::asin(sinPitch), 0, 0);
  if (std::abs(sinPitch) < 0.99999f) {
    radians.y = std::atan2(m[2][0], m[2][2]);
    radians.z = std::atan2(m[0][1], m[1][1]);
  } else {  // looking straight up or down, yaw and roll turn about the same axis: all counts as yaw
    radians.y = std::atan2(-m[0][2], m[0][0]);
  }
  const Vec3 degrees = glm::degrees(radians);
  return {Repeat(degrees.x, 360), Repeat(degrees.y, 360), Repeat(degrees.z, 360)};
}

Quat AngleAxis(float degrees, Vec3 axis) {
  const Vec3 direction = Normalized(axis);
  return direction == Vec3(0) ? Quat(1, 0, 0, 0) : glm::angleAxis(glm::radians(degrees), direction);
}

Quat LookRotation(Vec3 forward, Vec3 up) {
  const Vec3 z = Normalized(forward);
  if (z == Vec3(0)) return {1, 0, 0, 0};
  Vec3 x = Normalized(glm::cross(up, z));
  if (x == Vec3(0)) x = Normalized(glm::cross(std::abs(z.y) > 0.9f ? Vec3(0, 0, -z.y) : Vec3(0, 1, 0), z));
  return glm::quat_cast(glm::mat3(x, glm::cross(z, x), z));
}

Vec3 Normalized(Vec3 vector) {
  const float length = glm::length(vector);
  return length > ShortestDirection ? vector / length : Vec3(0);
}

float Angle(Vec3 from, Vec3 to) {
  const float lengths = std::sqrt(glm::dot(from, from) * glm::dot(to, to));
  if (lengths < 1e-15f) return 0;
  return glm::degrees(std::acos(std::clamp(glm::dot(from, to) / lengths, -1.0f, 1.0f)));
}

float SignedAngle(Vec3 from, Vec3 to, Vec3 axis) {
  const float angle = Angle(ProjectOnPlane(from, axis), ProjectOnPlane(to, axis));
  return glm::dot(axis, glm::cross(from, to)) < 0 ? -angle : angle;
}

Vec3 ClampLength(Vec3 vector, float most) {
  const float length = glm::length(vector);
  return length > most ? vector * (most / length) : vector;
}

Vec3 ProjectOnPlane(Vec3 vector, Vec3 normal) {
  const float squared = glm::dot(normal, normal);
  return squared < Epsilon ? vector : vector - normal * (glm::dot(vector, normal) / squared);
}

float Lerp(float from, float to, float t) { return from + (to - from) * Clamp01(t); }
Vec3 Lerp(Vec3 from, Vec3 to, float t) { return from + (to - from) * Clamp01(t); }
Color Lerp(const Color& from, const Color& to, float t) {
  return {Lerp(from.r, to.r, t), Lerp(from.g, to.g, t), Lerp(from.b, to.b, t), Lerp(from.a, to.a, t)};
}

Vec3 Slerp(Vec3 from, Vec3 to, float t) {
  const float length = Lerp(glm::length(from), glm::length(to), t);
  const Vec3 start = Normalized(from), end = Normalized(to);
  const float angle = Angle(start, end);
  if (angle < 0.01f || start == Vec3(0) || end == Vec3(0)) return Lerp(from, to, t);
  Vec3 axis = Normalized(glm::cross(start, end));
  if (axis == Vec3(0)) axis = Normalized(glm::cross(start, std::abs(start.y) < 0.9f ? Vec3(0, 1, 0) : Vec3(1, 0, 0)));
  return AngleAxis(angle * Clamp01(t), axis) * start * length;
}

Quat Slerp(Quat from, Quat to, float t) { return glm::slerp(from, to, Clamp01(t)); }

Quat Nlerp(Quat from, Quat to, float t) {
  const Quat end = glm::dot(from, to) < 0 ? -to : to;
  return glm::normalize(from * (1 - Clamp01(t)) + end * Clamp01(t));
}

float InverseLerp(float from, float to, float value) { return from == to ? 0 : Clamp01((value - from) / (to - from)); }

float DeltaAngle(float from, float to) {
  const float delta = Repeat(to - from, 360);
  return delta > 180 ? delta - 360 : delta;
}

float LerpAngle(float from, float to, float t) { return from + DeltaAngle(from, to) * Clamp01(t); }

float MoveTowardsAngle(float from, float to, float step) {
  const float delta = DeltaAngle(from, to);
  return -step < delta && delta < step ? to : MoveTowards(from, from + delta, step);
}

float MoveTowards(float from, float to, float step) {
  return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}

Vec3 MoveTowards(Vec3 from, Vec3 to, float step) {
  const float distance = glm::distance(from, to);
  return distance <= step || distance == 0 ? to : from + (to - from) * (step / distance);
}

float SmoothDamp(float now, float target, float& velocity, float time, float dt) {
  const float omega = 2 / std::max(time, 1e-4f);
  const float x = omega * dt;
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  const float change = now - target;
  const float pull = (velocity + omega * change) * dt;
  const float next = target + (change + pull) * decay;
  const bool isPast = (target - now > 0) == (next > target);
  if (isPast) {
    velocity = 0;
    return target;
  }
  velocity = (velocity - omega * pull) * decay;
  return next;
}

float PingPong(float t, float length) {
  if (length <= 0) return 0;
  return length - std::abs(Repeat(t, length * 2) - length);
}

bool Approximately(float a, float b) {
  return std::abs(b - a) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), Epsilon * 8);
}

int RoundHalfEven(double value) { return ToInt(std::nearbyint(value)); }

int ToInt(double value) {
  using Limits = std::numeric_limits<int>;
  if (std::isnan(value)) return 0;
  return static_cast<int>(std::clamp(value, double{Limits::min()}, double{Limits::max()}));
}

float Perlin(float x, float y) {
  const float cellX = std::floor(x), cellY = std::floor(y);
  const int ix = ToInt(cellX), iy = ToInt(cellY);
  const float dx = x - cellX, dy = y - cellY;
  const float u = Fade(dx), v = Fade(dy);
  const auto mix = [](float a, float b, float t) { return a + (b - a) * t; };
  const float lower = mix(GradientAt(ix, iy, dx, dy), GradientAt(ix + 1, iy, dx - 1, dy), u);
  const float upper = mix(GradientAt(ix, iy + 1, dx, dy - 1), GradientAt(ix + 1, iy + 1, dx - 1, dy - 1), u);
  return Clamp01(0.5f + mix(lower, upper, v) * 0.70710678f);
}

}  // namespace engine

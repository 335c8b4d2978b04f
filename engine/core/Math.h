#pragma once
#define GLM_FORCE_XYZW_ONLY
#include <cstdint>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <limits>

// Angles are in degrees. y is up, +z forward, +x right. Euler angles (x, y, z) mean yaw(y) * pitch(x) * roll(z).
namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  friend bool operator==(const Color&, const Color&) = default;
};

// A colour as vertices have it: red in the lowest byte.
std::uint32_t ToRgba(const Color& color);
Color FromRgba(std::uint32_t rgba);

// A rectangle with y up; its upper and its right edge don't belong to it.
struct Rect {
  Vec2 min{0}, size{0};
  bool Contains(Vec2 point) const;
};

struct Bounds {
  Vec3 min{0}, max{0};
  Vec3 Middle() const { return (min + max) * 0.5f; }
};

// The bounds of nothing: Joined(NoBounds, bounds) gives `bounds`.
inline constexpr Bounds NoBounds{Vec3{std::numeric_limits<float>::infinity()},
                                 Vec3{-std::numeric_limits<float>::infinity()}};
inline Bounds Joined(const Bounds& a, const Bounds& b) { return {glm::min(a.min, b.min), glm::max(a.max, b.max)}; }
inline Bounds Grown(const Bounds& bounds, float by) { return {bounds.min - by, bounds.max + by}; }
inline bool Overlaps(const Bounds& a, const Bounds& b) {
  return glm::all(glm::lessThanEqual(a.min, b.max)) && glm::all(glm::lessThanEqual(b.min, a.max));
}
// The box along the axes that surrounds the transformed bounds.
template <class Matrix> Bounds Transformed(const Bounds& bounds, const Matrix& matrix) {
  const Vec3 half = (bounds.max - bounds.min) * 0.5f;
  const Vec3 centre(matrix * Vec4(bounds.Middle(), 1));
  const Vec3 reach =
      glm::abs(Vec3(matrix[0])) * half.x + glm::abs(Vec3(matrix[1])) * half.y + glm::abs(Vec3(matrix[2])) * half.z;
  return {centre - reach, centre + reach};
}

struct Ray {
  Vec3 origin{0}, direction{0, 0, 1};
};

inline constexpr float Epsilon = 1.4e-45f;  // the smallest positive float

bool IsFinite(Vec2 vector);
bool IsFinite(Vec3 vector);

Quat FromEuler(Vec3 degrees);
Vec3 ToEuler(Quat rotation);  // each 0..360
Quat AngleAxis(float degrees, Vec3 axis);
Quat LookRotation(Vec3 forward, Vec3 up = {0, 1, 0});

Vec3 Normalized(Vec3 vector);  // shorter than 1e-5: zero
float Angle(Vec3 from, Vec3 to);
float SignedAngle(Vec3 from, Vec3 to, Vec3 axis);
Vec3 ClampLength(Vec3 vector, float most);
Vec3 ProjectOnPlane(Vec3 vector, Vec3 normal);

// t is kept within 0..1.
float Lerp(float from, float to, float t);
Vec3 Lerp(Vec3 from, Vec3 to, float t);
Color Lerp(const Color& from, const Color& to, float t);
Vec3 Slerp(Vec3 from, Vec3 to, float t);
Quat Slerp(Quat from, Quat to, float t);
Quat Nlerp(Quat from, Quat to, float t);
float InverseLerp(float from, float to, float value);  // equal ends: 0

float DeltaAngle(float from, float to);  // by the shorter way, -180..180
float LerpAngle(float from, float to, float t);
float MoveTowardsAngle(float from, float to, float step);
float MoveTowards(float from, float to, float step);
Vec3 MoveTowards(Vec3 from, Vec3 to, float step);

// Reaches the target in about `time`, without swinging over it.
float SmoothDamp(float now, float target, float& velocity, float time, float dt);

float PingPong(float t, float length);
bool Approximately(float a, float b);
int RoundHalfEven(double value);
int ToInt(double value);         // without its fraction; too large: the nearest int; not a number: 0
float Perlin(float x, float y);  // 0..1

}  // namespace engine

#pragma once
#define GLM_FORCE_XYZW_ONLY
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
};
struct Rect {
  Vec2 min{0}, size{0};
  bool Contains(Vec2) const;
  bool Overlaps(const Rect&) const;
};  // y up; upper edges excluded
struct Bounds {
  Vec3 min{0}, max{0};
};
struct Ray {
  Vec3 origin{0}, direction{0, 0, 1};
};
constexpr float Epsilon = 1.4e-45f;  // the smallest positive float
// Degrees; y up, forward +z, right +x. Euler (x, y, z) = yaw(y) * pitch(x) * roll(z); read back as 0..360.
Quat FromEuler(Vec3 degrees);
Vec3 ToEuler(Quat);
Quat AngleAxis(float, Vec3);
Quat LookRotation(Vec3 forward, Vec3 up = {0, 1, 0});
Vec3 Normalized(Vec3);  // shorter than 1e-5: zero
float Angle(Vec3, Vec3);
float SignedAngle(Vec3 from, Vec3 to, Vec3 axis);  // 0 counts as +
Vec3 ClampLength(Vec3, float);
Vec3 ProjectOnPlane(Vec3, Vec3 normal);
float Lerp(float, float, float t);
Vec3 Lerp(Vec3, Vec3, float t);
Vec3 Slerp(Vec3, Vec3, float t);  // t clamped to 0..1
Quat Slerp(Quat, Quat, float t);
Quat Nlerp(Quat, Quat, float t);
float InverseLerp(float from, float to, float value);  // clamped; equal ends: 0
float DeltaAngle(float from, float to);
float LerpAngle(float, float, float t);
float MoveTowardsAngle(float, float, float step);
float MoveTowards(float, float, float step);
Vec3 MoveTowards(Vec3, Vec3, float step);
float SmoothDamp(float now, float target, float& velocity, float time, float dt);  // critically damped
Vec3 SmoothDamp(Vec3 now, Vec3 target, Vec3& velocity, float time, float dt);
float PingPong(float t, float length);
bool Approximately(float, float);
int RoundHalfEven(double);
int ToInt(double);               // saturate; NaN: 0
float Perlin(float x, float y);  // 0..1

}  // namespace engine

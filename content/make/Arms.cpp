#include "content/make/Arms.h"

#include <algorithm>

namespace make {

using engine::Quat;
using engine::Vec3;

namespace {

constexpr Vec3 Bent(-0.3f, 0.5f, 0);  // how the right forearm's direction differs from its fingers'
constexpr Vec3 UpperArm(-0.3f, 0.5f, 0.8f);

// Axes for a limb: y lies along it, and x is the hinge of its joint.
glm::mat3 Frame(Vec3 along, Vec3 hinge) {
  along = glm::normalize(along);
  const Vec3 third = glm::normalize(glm::cross(hinge, along));
  return {glm::cross(along, third), along, third};
}

// How a limb turns from its direction at rest.
Quat Turned(Vec3 rest, Vec3 along, Vec3 hinge) {
  return glm::normalize(Quat(Frame(along, hinge) * glm::transpose(Frame(rest, {1, 0, 0}))));
}

}  // namespace

Place Between(const Place& from, const Place& to, float share) {
  return {engine::Lerp(from.at, to.at, share), engine::Slerp(from.turn, to.turn, share)};
}

ArmPose ArmOf(const std::vector<Bone>& skeleton, Side side, const Place& wrist) {
  const std::string end = side == Side::Left ? "L" : "R";
  const Vec3 mirror(side == Side::Left ? -1 : 1, 1, 1), hinge = wrist.turn * Vec3(1, 0, 0);
  const Vec3 start = JointAt(skeleton, "Arm" + end), elbow = JointAt(skeleton, "Forearm" + end);
  const Vec3 upper = elbow - start, lower = JointAt(skeleton, "Hand" + end) - elbow;

  const Vec3 fingers = wrist.turn * Vec3(0, -1, 0);
  const Vec3 forearmWay = glm::normalize(fingers + Bent * mirror), armWay = glm::normalize(UpperArm * mirror);
  const Vec3 from = wrist.at - forearmWay * glm::length(lower) - armWay * glm::length(upper);
  const Quat arm = Turned(upper, armWay, hinge), forearm = Turned(lower, forearmWay, hinge);
  return {from - JointAt(skeleton, "Shoulder" + end), arm, glm::inverse(arm) * forearm,
          glm::inverse(forearm) * wrist.turn};
}

ArmPose ReachOf(const std::vector<Bone>& skeleton, Side side, const Place& shoulder, const Place& wrist) {
  const std::string end = side == Side::Left ? "L" : "R";
  const Vec3 rest = JointAt(skeleton, "Arm" + end) - JointAt(skeleton, "Shoulder" + end);
  const Vec3 elbow = JointAt(skeleton, "Forearm" + end);
  const Vec3 upper = elbow - JointAt(skeleton, "Arm" + end), lower = JointAt(skeleton, "Hand" + end) - elbow;

  const Vec3 from = shoulder.at + shoulder.turn * rest, way = wrist.at - from;
  const float a = glm::length(upper), b = glm::length(lower), longest = 0.998f * (a + b);
  const float far = std::clamp(glm::length(way), std::abs(a - b) + 0.01f, longest);
  const Vec3 ahead = glm::normalize(way), elbowSide(side == Side::Left ? -0.55f : 0.55f, -1, -0.25f);
  const Vec3 down = glm::normalize(elbowSide - ahead * glm::dot(elbowSide, ahead));
  const float along = (a * a - b * b + far * far) / (2 * far);
  const Vec3 bent = ahead * along + down * std::sqrt(std::max(a * a - along * along, 0.f));

  const Vec3 forearmWay = ahead * far - bent, hinge = glm::cross(forearmWay, bent);
  const Quat arm = Turned(upper, bent, hinge), forearm = Turned(lower, forearmWay, hinge);
  return {rest, glm::inverse(shoulder.turn) * arm, glm::inverse(arm) * forearm, glm::inverse(forearm) * wrist.turn};
}

}  // namespace make

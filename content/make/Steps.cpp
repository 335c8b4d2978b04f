#include "content/make/Steps.h"

#include <algorithm>
#include <cmath>

namespace make {

using engine::Mat4;
using engine::Quat;
using engine::Vec3;

namespace {

constexpr int Samples = 16;
constexpr float Reach = 0.3f;     // metres that a foot stands before and behind the hip
constexpr float Lifting = 0.07f;  // seconds in which a foot leaves the ground, or comes down
constexpr float AnkleHeight = 0.09f;
constexpr float Clearance = 0.15f;  // between the ground and a foot that swings forward

// The pose at a moment between two others, as the clip is played.
Pose PoseAt(const std::vector<Moment>& moments, float time) {
  const auto next = std::ranges::upper_bound(moments, time, {}, &Moment::time);
  if (next == moments.end()) return moments.back().pose;
  const Moment& last = *(next - 1);
  const float share = Eased((time - last.time) / (next->time - last.time));
  Pose pose = last.pose;
  for (const auto& [bone, turn] : next->pose) {
    const BoneTurn from = pose[bone];
    pose[bone] = {.shift = engine::Lerp(from.shift, turn.shift, share),
                  .exact = engine::Nlerp(from.Turn(), turn.Turn(), share)};
  }
  return pose;
}

class Leg {
 public:
  Leg(const std::vector<Bone>& skeleton, const std::string& side) : m_skeleton(skeleton), m_side(side) {}

  Vec3 Ankle(const Pose& pose) const { return PlaceOf("Foot", pose); }

  // Moves the ankle to `ankle`; the knee stays bent the same way. `flat`: how much the sole lies on the ground, 0 to 1.
  void Place(Pose& pose, Vec3 ankle, float flat) const {
    const Vec3 hip = PlaceOf("Thigh", pose), knee = PlaceOf("Shin", pose), was = Ankle(pose);
    const float thigh = glm::distance(hip, knee), shin = glm::distance(knee, was);
    const float far = std::min(glm::distance(hip, ankle), 0.998f * (thigh + shin));
    const Vec3 way = glm::normalize(ankle - hip), bend = knee - hip;
    const Vec3 aside = glm::normalize(bend - way * glm::dot(bend, way));
    const float along = (thigh * thigh - shin * shin + far * far) / (2 * far);
    const Vec3 newKnee = hip + way * along + aside * std::sqrt(std::max(thigh * thigh - along * along, 0.0f));
    const Quat thighTurn = Between(knee - hip, newKnee - hip) * TurnOf("Thigh", pose);
    const Quat shinTurn = Between(was - knee, hip + way * far - newKnee) * TurnOf("Shin", pose);
    const Quat foot = TurnOf("Foot", pose);
    const Quat footTurn = engine::Nlerp(foot, Between(foot * Vec3(0, 1, 0), {0, 1, 0}) * foot, flat);
    pose["Thigh" + m_side].exact = glm::inverse(TurnOf("Pelvis", pose, "")) * thighTurn;
    pose["Shin" + m_side].exact = glm::inverse(thighTurn) * shinTurn;
    pose["Foot" + m_side].exact = glm::inverse(shinTurn) * footTurn;
  }

 private:
  Mat4 MatrixOf(const std::string& bone, const Pose& pose) const { return BoneMatrix(m_skeleton, pose, bone); }
  Vec3 PlaceOf(const std::string& part, const Pose& pose) const {
    const std::string name = part + m_side;
    return Vec3(MatrixOf(name, pose) * glm::vec4(JointAt(m_skeleton, name), 1));
  }
  Quat TurnOf(const std::string& part, const Pose& pose) const { return TurnOf(part, pose, m_side); }
  Quat TurnOf(const std::string& part, const Pose& pose, const std::string& side) const {
    return glm::normalize(Quat(glm::mat3(MatrixOf(part + side, pose))));
  }
  // The shortest turn that takes `from` to `to`.
  static Quat Between(Vec3 from, Vec3 to) { return glm::normalize(Quat(glm::normalize(from), glm::normalize(to))); }

  const std::vector<Bone>& m_skeleton;
  const std::string m_side;
};

}  // namespace

std::vector<Moment> StepsOnGround(const std::vector<Moment>& moments, engine::Vec2 speed,
                                  const std::vector<Bone>& skeleton) {
  const float length = moments.back().time;
  std::vector<Moment> steps;
  for (int i = 0; i <= Samples; ++i) {
    const float time = length * float(i) / Samples;
    steps.push_back({time, PoseAt(moments, time)});
  }
  const Vec3 way(speed.x, 0, speed.y);
  const float standing = Reach / glm::length(way);
  for (const char* side : {"L", "R"}) {
    const Leg leg(skeleton, side);
    const Moment under =
        *std::ranges::min_element(steps, {}, [&](const Moment& step) { return leg.Ankle(step.pose).y; });
    const Vec3 middle = leg.Ankle(under.pose);
    for (Moment& step : steps) {
      const float since = std::remainder(step.time - under.time, length);
      const float up = std::clamp((std::abs(since) - standing) / Lifting, 0.0f, 1.0f), down = 1 - Eased(up);
      const Vec3 ground = Vec3(middle.x, AnkleHeight, middle.z) - way * since;
      Vec3 ankle = leg.Ankle(step.pose);
      ankle.y = std::max(ankle.y, AnkleHeight + Clearance);
      leg.Place(step.pose, engine::Lerp(ankle, ground, down), down);
    }
  }
  for (Moment& step : steps)
    std::erase_if(step.pose, [](const auto& turn) {
      return !(turn.first.starts_with("Thigh") || turn.first.starts_with("Shin") || turn.first.starts_with("Foot"));
    });
  return steps;
}

}  // namespace make

#include "engine/animation/AimSolver.h"

#include <algorithm>

#include "engine/core/Log.h"

namespace engine {
namespace {

// The turn that takes `from` the given share of the way to `to`.
Quat Turn(Vec3 from, Vec3 to, float share) {
  const Vec3 axis = glm::cross(from, to);
  const float angle = Angle(from, to) * share;
  return glm::length(axis) < 1e-5f ? AngleAxis(angle, {0, 1, 0}) : AngleAxis(angle, Normalized(axis));
}

}  // namespace

Vec3 AimSolver::Target() const { return m_target.value_or(Object().ToWorld(restTarget)); }

void AimSolver::SetTarget(Vec3 world) {
  if (!IsFinite(world)) return Log::Error(Object().name + ": aim target isn't finite");
  m_target = world;
}

void AimSolver::OnAnimate() {
  if (!(weight > 0)) return;
  if (held) Point(*held, heldBones);
  if (pointer) Point(*pointer, bones);
}

// A `weight` of 0.5, for example, turns the tip only half of the way towards the target.
void AimSolver::Point(const SceneObject& tip, const std::vector<Bone>& with) const {
  const Vec3 way = Target() - tip.Position();
  const Vec3 goal =
      tip.Position() + Turn(tip.Forward(), way, std::min(weight, 1.0f)) * tip.Forward() * glm::length(way);
  for (const Bone& bone : with) {
    if (!bone.bone) continue;
    const Quat turn = Turn(tip.Forward(), goal - tip.Position(), bone.share);
    bone.bone->SetRotation(turn * bone.bone->Rotation());
  }
}

static const Registered<AimSolver> registered;

}  // namespace engine

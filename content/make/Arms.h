// Bends arms so that their wrists are where a gun needs them.
#pragma once
#include "content/make/Shape.h"

namespace make {

struct Place {
  engine::Vec3 at{0};
  engine::Quat turn{1, 0, 0, 0};

  Place operator*(const Place& inner) const { return {at + turn * inner.at, turn * inner.turn}; }
  Place Inverse() const { return {glm::inverse(turn) * -at, glm::inverse(turn)}; }
};
Place Between(const Place& from, const Place& to, float share);

enum class Side { Left, Right };

// The turns of each bone within the one above it, and where the upper arm begins, seen from the shoulder's bone.
struct ArmPose {
  engine::Vec3 start{0};
  engine::Quat arm, forearm, hand;
};

// One's own arm, as it comes into the picture from below and ends at `wrist`. Nobody sees its shoulder, so that may be
// anywhere.
ArmPose ArmOf(const std::vector<Bone>& skeleton, Side, const Place& wrist);

// An arm as others see it, from a shoulder's bone that is at `shoulder` to a wrist. If that is too far away, the
// straight arm ends short of it.
ArmPose ReachOf(const std::vector<Bone>& skeleton, Side, const Place& shoulder, const Place& wrist);

}  // namespace make

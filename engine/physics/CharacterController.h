#pragma once
#include "engine/physics/Collider.h"

namespace engine {

// An upright capsule that moves only when told, and never sinks in
struct Blocked {
  bool sides = false, above = false, below = false;
  bool operator==(const Blocked&) const = default;
};
class CharacterController : public Collider {
 public:
  Vec3 center{0};
  float height = 1.8f, radius = 0.4f;        // may change at any time; height shrinks towards the centre
  float stepHeight = 0.3f, slopeLimit = 45;  // it walks over what is lower, and up what is flatter
  Blocked Move(Vec3 by);                     // at once, sliding along what is in the way; any length
  Blocked LastMove() const;
  bool IsGrounded() const;           // of the last Move; grounded = below
  Vec3 Velocity() const;             // way of the last Move ÷ frame time; exactly zero when standing
  Vec3 ClosestPoint(Vec3 to) const;  // of the capsule
};

}  // namespace engine

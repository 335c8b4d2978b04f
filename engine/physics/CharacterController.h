#pragma once
#include "engine/physics/Collider.h"

namespace engine {

struct Blocked {
  bool sides = false, above = false, below = false;
  friend bool operator==(const Blocked&, const Blocked&) = default;
};

// An upright capsule that moves only when told, and never sinks in. Others' capsules are in its way, but none pushes
// another: those who have got into each other can only move apart.
class CharacterController : public Collider {
 public:
  // May change at any time; the height shrinks towards the centre.
  Vec3 center{0};
  float height = 1.8f, radius = 0.4f;
  // It walks over what is lower, and up what is flatter (degrees).
  float stepHeight = 0.3f, slopeLimit = 45;

  // Any way, at once, from where the object stands now, sliding along what is in the way. Does nothing while it is
  // switched off.
  Blocked Move(Vec3 by);
  // Of the last Move. Grounded: it ended on something.
  Blocked LastMove() const { return m_lastMove; }
  bool IsGrounded() const { return m_lastMove.below; }
  // The way of the last Move in that frame's time; exactly zero when it stood.
  Vec3 Velocity() const { return m_velocity; }

  void OnCreate() override;
  void OnDestroy() override;

  static void Fields(auto&& field) {
    Collider::Fields(field);
    field(Names<&CharacterController::center, &CharacterController::height, &CharacterController::radius,
                &CharacterController::stepHeight, &CharacterController::slopeLimit>);
  }

 private:
  ColliderForm Form() const override;

  Blocked m_lastMove;
  Vec3 m_velocity{0};
};

}  // namespace engine

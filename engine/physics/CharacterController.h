#pragma once
#include "engine/physics/Collider.h"

namespace engine {

struct Blocked {
  bool sides = false, above = false, below = false;
  friend bool operator==(const Blocked&, const Blocked&) = default;
};

// An upright capsule that moves only when told, and never into something solid. Other such capsules block its way, but
// none pushes another: two that overlap can only move apart.
class CharacterController : public Collider {
 public:
  // These may change at any time; a new height keeps the centre.
  Vec3 center{0};
  float height = 1.8f, radius = 0.4f;
  // It steps over what is lower than `stepHeight`, and walks up what is flatter than `slopeLimit`, in degrees.
  float stepHeight = 0.3f, slopeLimit = 45;

  // Moves at once, in any direction, from where the object stands now, and slides along what is in the way. Does
  // nothing while the component is disabled.
  Blocked Move(Vec3 by);
  // What blocked the last Move. Grounded: that Move ended on something.
  Blocked LastMove() const { return m_lastMove; }
  bool IsGrounded() const { return m_lastMove.below; }
  // The way of the last Move, divided by its frame's time; exactly zero if the object didn't move.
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

#include "engine/physics/CharacterController.h"

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/physics/Walker.h"
#include "engine/physics/space/Space.h"

namespace engine {
namespace {

Triangle Moved(const Triangle& triangle, Vec3 by) { return {triangle.a + by, triangle.b + by, triangle.c + by}; }

Segment Moved(const Segment& line, Vec3 by) { return {line.from + by, line.to + by}; }

void AddShape(const Shape& shape, const Bounds& region, Vec3 origin, Obstacles& into) {
  if (shape.IsRound()) {
    into.rounds.push_back({Moved(shape.Line(), -origin), shape.Radius()});
    return;
  }
  shape.TrianglesNear(region, [&](const Triangle& triangle) {
    into.faces.emplace_back(Moved(triangle, -origin));
    return true;
  });
}

}  // namespace

void CharacterController::OnCreate() { Space::Current().AddMover(Object()); }

void CharacterController::OnDestroy() { Space::Current().RemoveMover(Object()); }

ColliderForm CharacterController::Form() const {
  return {.center = center, .size = {radius, std::max(height, 2 * radius), radius}, .isUpright = true};
}

Blocked CharacterController::Move(Vec3 by) {
  constexpr float Farthest = 1000;  // metres; a longer Move would take too much time
  if (const float length = glm::length(by); length > Farthest) by *= Farthest / length;
  if (!IsActiveAndEnabled()) return {};
  if (!IsFinite(by)) {
    Log::Error("CharacterController on " + Object().name + ": a move that isn't finite");
    return m_lastMove;
  }
  const Space& space = Space::Now();
  const Space::Place& self = space.Of(*this);
  const Vec3 scale = Object().Scale(), origin = Object().ToWorld(center);
  constexpr float leastRadius = 0.01f;
  const float ownRadius = std::max(leastRadius, radius * std::max(scale.x, scale.z));
  const auto gather = [&](const Bounds& near, Obstacles& into) {
    const Bounds region{near.min + origin, near.max + origin};
    space.ForEachNear(region, [&](const Space::Place& other) {
      if (other.collider->trigger || !Space::CanMeet(self, other)) return;
      AddShape(other.shape, region, origin, into);
      if (!other.mover || other.body || !other.shape.IsRound()) return;
      // If two people overlap, this one treats the other as so thin that they only touch: so nobody is pushed.
      Obstacles::Round& person = into.rounds.back();
      const float distance = std::sqrt(ClosestOf(Moved(self.shape.Line(), -origin), person.line).squared);
      person.radius = std::min(person.radius, distance - ownRadius);
    });
  };
  Walker walker({.radius = ownRadius,
                 .height = height * scale.y,
                 .stepHeight = stepHeight,
                 .flattest = std::cos(glm::radians(slopeLimit))},
                gather);
  const Vec3 way = walker.Go(by);
  if (way != Vec3{0}) Object().SetPosition(Object().Position() + way);
  m_velocity = Clock::FrameTime() > 0 ? way / Clock::FrameTime() : Vec3{0};
  return m_lastMove = walker.WhatBlocked();
}

static const Registered<CharacterController> registered;

}  // namespace engine

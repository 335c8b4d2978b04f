#pragma once
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/core/Scene.h"
#include "engine/physics/PhysicsSettings.h"

namespace engine {

struct NavPath {
  std::vector<Vec3> corners;  // empty: there is no way
  bool partial = false;       // the goal can't be reached: the way ends at the nearest place that can
};

// The ground on which somebody of a given size can walk.
class NavMesh {
 public:
  // Triangles have their corners clockwise, seen from above.
  NavMesh(std::span<const Vec3> points, std::span<const int> triangles, const NavSettings& settings = {});
  ~NavMesh();

  // The mesh of the loaded scenes: of their colliders on the layers that "Engine/Physics" calls walkable. Built when
  // first asked for after a scene has come or gone.
  static const NavMesh& Current();

  std::optional<Vec3> Nearest(Vec3 point, float within = 2) const;
  NavPath Plan(Vec3 from, Vec3 to) const;
  // Where a walk from one point towards another ends. It never leaves the ground, but slides along its edge.
  std::optional<Vec3> Walk(Vec3 from, Vec3 to) const;
  std::vector<Vec3> Vertices() const;

 private:
  struct Detour;
  std::unique_ptr<Detour> m_detour;
};

// Walks its object over the current mesh. It neither avoids others nor feels colliders. To put it elsewhere, place its
// object; switched off, it forgets its route.
class NavAgent : public Component {
 public:
  static constexpr int Order = 100;  // late, so that a destination set in this frame counts in this frame

  float speed = 3.5f, acceleration = 20, stoppingDistance = 0;
  float baseOffset = 0;  // height of the object's origin above the ground
  // Whether it turns towards where it walks. Standing, it leaves the rotation alone.
  bool turns = true;
  float turnSpeed = 360;

  // Plans the way at once. False: there is none, and the agent has no route now.
  bool SetDestination(Vec3 place);
  bool SetPath(const NavPath& path);
  // Forgets the route. The agent slows down by `acceleration`, unless it gets a new destination in the same frame.
  void ResetPath();
  const NavPath& Path() const { return m_path; }
  // 0 without a route. Known right after SetDestination.
  float RemainingDistance() const;
  // The place on the route `way` metres ahead, at the height of the object.
  Vec3 PointAhead(float way) const;
  Vec3 Velocity() const { return m_velocity; }

  void OnFrame() override;
  void OnDisable() override;

  static void Fields(auto&& field) {
    field(Names<&NavAgent::speed, &NavAgent::acceleration, &NavAgent::stoppingDistance, &NavAgent::baseOffset,
                &NavAgent::turns, &NavAgent::turnSpeed>);
  }

 private:
  Vec3 Feet() const { return Object().Position() - Vec3(0, baseOffset, 0); }
  Vec3 Along(float way, std::size_t& next) const;
  void Turn(float seconds);

  NavPath m_path;
  std::size_t m_next = 0;  // the corner of m_path to which the agent walks
  Vec3 m_velocity{0};
};

}  // namespace engine

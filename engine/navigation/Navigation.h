#pragma once
#include <optional>
#include <span>
#include <vector>

#include "engine/core/Scene.h"

namespace engine {

struct NavPath {
  std::vector<Vec3> corners;
  bool partial = false;
};  // partial: ends at the nearest place that can be reached
struct NavSettings {
  float height = 1.8f, radius = 0.4f, step = 0.3f, slope = 40, cell = 0.2f;
};
class NavMesh {
 public:
  NavMesh(std::span<const Vec3> points, std::span<const int> triangles, const NavSettings& = {});
  ~NavMesh();
  static const NavMesh& Current();  // of the loaded scenes, built when first asked for (rule 15)
  std::optional<Vec3> Nearest(Vec3 point, float within = 2) const;
  NavPath Plan(Vec3 from, Vec3 to) const;  // no corners: no way
  std::vector<Vec3> Vertices() const;
};
class NavAgent : public Component {  // walks its object over the mesh
 public:
  float speed = 3.5f, acceleration = 20, stoppingDistance = 0;
  float baseOffset = 0;  // height of the object's origin above the ground (0.805 for a bot)
  bool turns = true;
  float turnSpeed = 360;      // looks where it walks; standing, it leaves the rotation alone
  bool SetDestination(Vec3);  // plans at once; false: no way, and no route
  bool SetPath(const NavPath&);
  void ResetPath();
  const NavPath& Path() const;
  float RemainingDistance() const;  // 0 without a route
  Vec3 Velocity() const;
};

}  // namespace engine

#include "game/input/cameras/AbstractCameraController.h"

#include <algorithm>

#include "engine/physics/Physics.h"

namespace game {
namespace {

// Finds places where a ball around the eye touches no wall.
struct Room {
  float radius;
  LayerMask walls;

  bool IsFree(Vec3 at) const { return Physics::Overlap(at, radius, walls).empty(); }

  // The free place nearest to `wanted`, which may be too near to the ground or to a wall.
  Vec3 FreeNear(Vec3 wanted) const {
    Vec3 at = wanted;
    for (const Vec3 side : Sides()) {
      if (const auto wall = Physics::Cast({at, side}, radius, walls)) at = wall->point - side * radius;
    }
    if (IsFree(at)) return at;
    constexpr float Farthest = 1.5f;
    for (float away = radius; away < Farthest; away += radius / 2) {
      for (const Vec3 side : Sides()) {
        const Vec3 other = wanted + side * away;
        if (IsFree(other) && !Physics::CastLine(wanted, other, walls)) return other;
      }
    }
    return wanted;
  }

  // How far the ball around the eye gets from `from` before it touches a wall.
  float Sweep(Vec3 from, Vec3 direction, float length) const {
    constexpr float Precise = 0.002f;
    float reached = 0;
    for (float step = radius / 2; step > Precise && reached < length;) {
      const float next = std::min(reached + step, length);
      if (IsFree(from + direction * next)) {
        reached = next;
      } else {
        step /= 2;
      }
    }
    return reached;
  }

 private:
  // The directions to a cube's sides, edges and corners; up comes first.
  static const std::vector<Vec3>& Sides() {
    static const std::vector<Vec3> sides = [] {
      std::vector<Vec3> all;
      for (const float y : {1, 0, -1})
        for (const float x : {0, 1, -1})
          for (const float z : {0, 1, -1})
            if (x != 0 || y != 0 || z != 0) all.push_back(Normalized(Vec3(x, y, z)));
      return all;
    }();
    return sides;
  }
};

}  // namespace

void AbstractCameraController::OnCreate() { m_camera = Object().FindInChildren<engine::Camera>(); }

// How far walls have to stay away: the camera would see through what is nearer than the corners of its near plane.
float AbstractCameraController::Clearance() const {
  constexpr float Least = 0.2f, More = 1.1f;
  if (!m_camera) return Least;
  const Vec4 corner = glm::inverse(m_camera->Projection()) * Vec4(1, 1, -1, 1);
  return std::max(More * glm::length(Vec3(corner) / corner.w), Least);
}

float AbstractCameraController::CheckCollision(Vec3 position, float offset, LayerMask worldLayers) {
  const Room room{Clearance(), worldLayers};
  const Vec3 from = room.FreeNear(position), way = Object().Position() - from, outwards = Normalized(way);
  const float length = glm::length(way), free = room.Sweep(from, outwards, length + offset);
  if (free < length + offset) Object().SetPosition(from + outwards * std::clamp(free - offset, 0.0f, length));
  const Vec3 left = Object().Position() - position;
  return glm::dot(left, left);
}

}  // namespace game

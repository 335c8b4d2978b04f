#include "game/input/cameras/AbstractCameraController.h"

#include <algorithm>

#include "engine/physics/Physics.h"

namespace game {
namespace {

constexpr float Clearance = 0.2f;  // metres: nearer walls aren't drawn, and one would see through them

}  // namespace

void AbstractCameraController::OnCreate() {
  BaseGameObject::OnCreate();
  m_camera = Object().Find<engine::Camera>();
}

// Also off those that it only passes by.
void AbstractCameraController::KeepOffWalls(LayerMask worldLayers) {
  constexpr int Sides = 27;  // of a cube, with its edges and corners
  for (int i = 0; i < Sides; ++i) {
    const Vec3 side = Normalized(Vec3(i % 3 - 1, i / 3 % 3 - 1, i / 9 - 1));
    const auto wall = Physics::Cast({Object().Position(), side}, Clearance, worldLayers);
    if (wall) Object().SetPosition(wall->point - side * Clearance);
  }
}

float AbstractCameraController::CheckCollision(Vec3 position, float offset, LayerMask worldLayers) {
  const Vec3 towards = Normalized(position - Object().Position()) * offset;
  if (const auto wall = Physics::CastLine(position, Object().Position() - towards, worldLayers)) {
    const float room = std::max(wall->distance - Clearance, 0.0f);  // not past what it looks at, into the next wall
    const Vec3 back = Normalized(position - wall->point) * std::min(offset + Clearance, room);
    Object().SetPosition(wall->point + back);
  }
  KeepOffWalls(worldLayers);
  const Vec3 way = Object().Position() - position;
  return glm::dot(way, way);
}

}  // namespace game

#include "game/input/cameras/AbstractCameraController.h"

#include "engine/physics/Physics.h"

namespace game {

void AbstractCameraController::OnCreate() {
  BaseGameObject::OnCreate();
  m_camera = Object().Find<engine::Camera>();
}

float AbstractCameraController::CheckCollision(Vec3 position, float offset, LayerMask worldLayers) {
  const Vec3 towards = Normalized(position - Object().Position()) * offset;
  if (const auto wall = Physics::CastLine(position, Object().Position() - towards, worldLayers)) {
    Object().SetPosition(wall->point + towards);
  }
  const Vec3 way = Object().Position() - position;
  return glm::dot(way, way);
}

}  // namespace game

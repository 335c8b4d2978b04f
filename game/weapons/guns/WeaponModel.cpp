#include "game/weapons/guns/WeaponModel.h"

#include <cmath>

#include "engine/render/Camera.h"

namespace game {

void WeaponModel::SetSparksEnable(bool on) const {
  if (sparks) sparks->Object().SetActive(on);
}

Vec3 WeaponModel::FovFixedTracerPoint(const Camera& camera, float weaponFov) const {
  const auto widthAt = [](float degrees) { return std::tan(glm::radians(degrees) / 2); };
  const float wider = widthAt(camera.fieldOfView) / widthAt(weaponFov);
  return camera.Object().ToWorld(camera.Object().ToLocal(tracerPoint->Position()) * Vec3(wider, wider, 1));
}

}  // namespace game

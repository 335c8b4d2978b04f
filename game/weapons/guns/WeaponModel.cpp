#include "game/weapons/guns/WeaponModel.h"

#include <cmath>

#include "engine/render/Camera.h"

namespace game {

void WeaponModel::SetSparksEnable(bool on) const {
  if (sparks) sparks->Object().SetActive(on);
}

Vec3 WeaponModel::AsDrawn(Vec3 inHands, const Camera& camera, float weaponFov) {
  const auto widthAt = [](float degrees) { return std::tan(glm::radians(degrees) / 2); };
  const float wider = widthAt(camera.fieldOfView) / widthAt(weaponFov);
  return camera.Object().ToWorld(camera.Object().ToLocal(inHands) * Vec3(wider, wider, 1));
}

Vec3 WeaponModel::FovFixedTracerPoint(const Camera& camera, float weaponFov) const {
  return AsDrawn(tracerPoint->Position(), camera, weaponFov);
}

}  // namespace game

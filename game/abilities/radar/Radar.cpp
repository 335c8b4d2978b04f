#include "game/abilities/radar/Radar.h"

#include "game/abilities/radar/RadarEffectController.h"
#include "game/abilities/radar/RadarInstance.h"

namespace game {

bool Radar::TryScan(float maxDistance, float seconds, bool showEffect) const {
  const Vec3 center = Object().Position();
  if (showEffect && m_fxController) m_fxController->Play(center);
  bool isSomebodyNear = false;
  for (const Ref<RadarInstance>& instance : Scenes::FindAll<RadarInstance>()) {
    if (glm::distance(instance->Object().Position(), center) >= maxDistance) continue;
    instance->SetVisibleRequest(seconds);
    isSomebodyNear = true;
  }
  return isSomebodyNear;
}

static const Registered<Radar> registered;

}  // namespace game

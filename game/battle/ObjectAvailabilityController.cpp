#include "game/battle/ObjectAvailabilityController.h"

#include <algorithm>

#include "game/battle/IBattleModeController.h"
#include "game/foundation/ControllersManager.h"

namespace game {

void ObjectAvailabilityController::OnStart() {
  using Mode = IBattleModeController;
  ControllersManager::Instance().GetControllerOrWait<Mode>(
      {this, [this](Ref<Mode> mode) { Choose(mode->CurrentMode()); }});
}

void ObjectAvailabilityController::Choose(GameModeType mode) const {
  for (const ObjectAvailabilityData& data : m_objectAvailabilityDatas) {
    for (const Ref<SceneObject>& object : data.objects) {
      if (object) object->SetActive(std::ranges::count(data.mode, mode) > 0);
    }
  }
}

static const Registered<ObjectAvailabilityController> registered;

}  // namespace game

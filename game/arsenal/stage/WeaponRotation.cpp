#include "game/arsenal/stage/WeaponRotation.h"

#include "game/arsenal/stage/WeaponCameraController.h"
#include "game/arsenal/stage/WeaponView.h"
#include "game/foundation/ControllersManager.h"
#include "game/lobby/preview/InventoryPlayerViewNavigator.h"

namespace game {

void WeaponRotation::Init(WeaponCameraController& camera) {
  m_viewNavigator->cameraController = camera;
  WidgetHide();
}

void WeaponRotation::WidgetShow() {
  FindController<WeaponView>()->SetAdditiveOffset(m_equipmentAdditiveOffset, /*isLevel=*/true, 0);
}

void WeaponRotation::WidgetHide() {
  FindController<WeaponView>()->SetAdditiveOffset(Vec3(0), /*isLevel=*/false, m_delayOnWidgetHide);
}

static const Registered<WeaponRotation> registered;

}  // namespace game

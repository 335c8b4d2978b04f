#pragma once
#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

class InventoryPlayerViewNavigator;
class WeaponCameraController;

// For screens that show a weapon: lets fingers turn the weapon, and moves it aside for a widget.
class WeaponRotation : public BaseGameObject {
 public:
  void Init(WeaponCameraController&);
  void WidgetShow();
  void WidgetHide();

  static void Fields(auto&& field) {
    using T = WeaponRotation;
    field(Names<&T::m_equipmentAdditiveOffset, &T::m_viewNavigator, &T::m_delayOnWidgetHide>);
  }

 private:
  Vec3 m_equipmentAdditiveOffset{0};
  Ref<InventoryPlayerViewNavigator> m_viewNavigator;
  float m_delayOnWidgetHide = 0;  // seconds
};

}  // namespace game

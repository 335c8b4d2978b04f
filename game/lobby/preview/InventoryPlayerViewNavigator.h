#pragma once
#include "engine/assets/Record.h"
#include "engine/ui/Pointer.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

class InventoryCameraController;

// The area in front of the character: one finger turns it, two or a wheel bring it nearer.
class InventoryPlayerViewNavigator : public BaseGameObject, public PointerDown, public PointerUp, public PointerScroll {
 public:
  Event<> onTouched;
  Ref<InventoryCameraController> cameraController;  // set by the screen that this belongs to

  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override { m_isTouched = false; }
  void OnPointerScroll(PointerEvent&) override;
  void OnFrame() override;

  static void Fields(auto&& field) { field(Names<&InventoryPlayerViewNavigator::onTouched>); }

 private:
  bool m_isTouched = false;
};

}  // namespace game

#pragma once
#include "engine/assets/Record.h"
#include "engine/ui/Pointer.h"
#include "game/foundation/BaseGameObject.h"

namespace game {

class InventoryCameraController;

// The area of the screen where one finger turns the view of the character, and two fingers or the wheel zoom.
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

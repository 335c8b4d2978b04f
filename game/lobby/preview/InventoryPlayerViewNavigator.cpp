#include "game/lobby/preview/InventoryPlayerViewNavigator.h"

#include "engine/core/Device.h"
#include "engine/input/Input.h"
#include "game/input/cameras/InventoryCameraController.h"

namespace game {
namespace {

constexpr float RefScreenWidth = 1280;  // speeds are for a screen of this width
constexpr float WheelStep = 10;         // pixels that two fingers must part to zoom like a step of the wheel

}  // namespace

void InventoryPlayerViewNavigator::OnPointerDown(PointerEvent&) {
  m_isTouched = true;
  onTouched.Raise();
}

void InventoryPlayerViewNavigator::OnPointerScroll(PointerEvent& pointer) {
  if (cameraController && cameraController->IsInteractable) cameraController->Zoom(-pointer.scroll.y * WheelStep);
}

void InventoryPlayerViewNavigator::OnFrame() {
  if (!cameraController || !cameraController->IsInteractable) return;
  if (!m_isTouched) return;
  cameraController->Touched();
  const auto touches = Input::Current().Touches();
  const float scale = RefScreenWidth / static_cast<float>(Device::Current().screenWidth);
  if (touches.size() == 1) cameraController->Navigate(touches[0].delta * scale);
  if (touches.size() < 2) return;
  const Vec2 apart = touches[0].position - touches[1].position;
  const Vec2 before = apart - touches[0].delta + touches[1].delta;
  cameraController->Zoom((glm::length(before) - glm::length(apart)) * scale);
}

static const Registered<InventoryPlayerViewNavigator> registered;

}  // namespace game

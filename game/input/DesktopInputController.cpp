#include "game/input/DesktopInputController.h"

#include <utility>
#include <variant>

#include "engine/input/Input.h"
#include "game/input/BattleControls.h"
#include "game/input/KeyFingers.h"
#include "game/input/UIButtonController.h"

namespace game {
namespace {

using Controls = UIBattleControllsContainer;

struct Binding {
  std::variant<KeyCode, MouseButton> key;
  Ref<UIButtonController> Controls::*button;
};
constexpr KeyCode Space{32};
constexpr Binding Bindings[] = {
    {MouseButton::Left, &Controls::buttonFire2},
    {MouseButton::Right, &Controls::buttonZoom},
    {Space, &Controls::buttonJump},
    {KeyCode{'c'}, &Controls::tackle},
    {KeyCode{'r'}, &Controls::buttonReload},
    {KeyCode{'q'}, &Controls::buttonToggleWeapon},
    {KeyCode{'e'}, &Controls::buttonGrenade},
    {KeyCode{'f'}, &Controls::buttonMelle},
};

}  // namespace

void DesktopInputController::Update(const UIBattleControllsContainer& controls) {
  const Input& input = Input::Current();
  m_way = KeyFingers::Way();
  const Vec2 last = std::exchange(m_mouse, input.MousePosition());
  // The first frame's move doesn't count: the cursor jumps when the window locks it.
  m_move = std::exchange(m_isHeld, true) ? m_mouse - last : Vec2(0);
  // Aiming also ends if the right button was let go while a dialog was open.
  const bool hasAimed = std::exchange(m_aims, input.Held(MouseButton::Right)) || input.WentUp(MouseButton::Right);
  m_hasStoppedAiming = hasAimed && !m_aims;
  m_isUsed = m_way != Vec2(0) || m_move != Vec2(0);
  for (const Binding& binding : Bindings) {
    const Ref<UIButtonController>& button = controls.*binding.button;
    if (!button) continue;
    std::visit(
        [&](auto key) {
          // If a key that is held went both up and down since the last frame, it went up first.
          if (input.WentUp(key) && input.Held(key)) button->Release();
          if (input.WentDown(key)) button->Press();
          m_isUsed |= input.WentDown(key);
          if (input.WentUp(key) && !input.Held(key)) button->Release();
        },
        binding.key);
  }
  m_wheel += input.MouseScroll().y;
  if (std::abs(m_wheel) >= 1 && controls.buttonToggleWeapon) {  // touchpads turn the wheel by parts of a notch
    m_wheel = 0;
    controls.buttonToggleWeapon->Press();
    controls.buttonToggleWeapon->Release();
  }
}

void DesktopInputController::Release(const UIBattleControllsContainer& controls) {
  m_move = m_way = Vec2(0);
  if (!std::exchange(m_isHeld, false)) return;
  for (const Binding& binding : Bindings) {
    if (const Ref<UIButtonController>& button = controls.*binding.button) button->Release();
  }
}

}  // namespace game

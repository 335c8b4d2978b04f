/*
 * Registers buttons and toggles with ButtonsController as they come and go, and tells long presses
 * from clicks. Pressing starts a timer, which ends when the finger lifts or leaves or the button
 * is disabled. If it runs out first, m_isHeld makes the click that follows count for nothing.
 */
#include "game/gui/buttons/SpecialButton.h"

#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"
#include "game/audio/AudioHelper.h"
#include "game/gui/buttons/ButtonsController.h"

namespace game {

void SpecialButton::OnSpawn() { ButtonsController::Instance().RegisterButton(*this); }
void SpecialButton::OnUnspawn() { ButtonsController::Instance().UnregisterButton(*this); }

void SpecialButton::OnStart() {
  SpecialWidget::OnStart();
  ButtonsController::Instance().RegisterButton(*this);
}

// Ends a long press that is under way: a button that is locked under a finger isn't told when the finger leaves.
void SpecialButton::OnDisable() {
  m_longPress.Stop();
  SpecialWidget::OnDisable();
  ButtonsController::Instance().DropButtonEffects(*this);
}

void SpecialButton::OnDestroy() { ButtonsController::Instance().UnregisterButton(*this); }

void SpecialButton::OnPointerDown(PointerEvent& pointer) {
  // Reset at the next press and not on release, because OnPointerClick still has to read it.
  m_isHeld = false;
  m_longPress.Stop();
  if (HandlesLongPress) m_longPress = StartRoutine(WaitForLongPress());
  SpecialWidget::OnPointerDown(pointer);
}

void SpecialButton::OnPointerUp(PointerEvent& pointer) {
  m_longPress.Stop();
  SpecialWidget::OnPointerUp(pointer);
}

void SpecialButton::OnPointerExit(PointerEvent& pointer) {
  m_longPress.Stop();
  SpecialWidget::OnPointerExit(pointer);
}

void SpecialButton::OnPointerClick(PointerEvent& pointer) {
  if (!m_isHeld) {
    m_beforeClick.Raise();
    // A listener called just before may have disabled the button, and then the click is dropped.
    if (IsActiveAndEnabled()) SpecialWidget::OnPointerClick(pointer);
  }
  // Sounds even if the click was swallowed by a long press.
  AudioHelper::playGUISounds(AudioHelper::ClickSound);
}

Routine SpecialButton::WaitForLongPress() {
  co_await seconds(LongPressTimeout);
  m_isHeld = true;
  onLongPress.Raise();
}

void SpecialToggle::Lock(bool locked, const Tracked& owner) {
  SpecialWidget::Lock(locked, owner);
  // Asks for all owners, not for this call's argument: while another owner still holds the lock,
  // an unlock leaves the toggle off, too.
  if (IsLocked()) Set(false);
}

void SpecialToggle::OnStart() {
  SpecialWidget::OnStart();
  ButtonsController::Instance().RegisterToggle(*this);
}

void SpecialToggle::OnDestroy() { ButtonsController::Instance().UnregisterToggle(*this); }

static const Registered<SpecialButton> registered;
static const Registered<SpecialToggle> registeredToggle;

}  // namespace game

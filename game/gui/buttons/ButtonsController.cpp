/*
 * Keeps the lists of registered buttons and toggles and applies two independent locks to them: one
 * for the whole interface, one for the tutorial. A widget that registers is brought up to date
 * with both the current lock and the waiting setups, so it doesn't matter whether it appears
 * before or after they were made.
 */
#include "game/gui/buttons/ButtonsController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/gui/UiLockController.h"
#include "game/gui/buttons/SpecialButton.h"
#include "game/gui/widgets/effects/GuiEffect.h"

namespace game {
namespace {

Global<ButtonsController> instance;

template <class Widget> void EraseOne(std::vector<Ref<Widget>>& all, const Widget& one) {
  // Compares addresses and removes a single entry, so a button that registered twice has to
  // unregister twice to be gone.
  const auto found = std::ranges::find(all, &one, &Ref<Widget>::Get);
  if (found != all.end()) all.erase(found);
}

}  // namespace

ButtonsController& ButtonsController::Instance() { return *instance; }

void ButtonsController::LockAllButtons(bool locked) {
  // Copies of the lists: locking switches a toggle off, and its listeners may add or remove buttons.
  for (const Ref<SpecialButton>& button : std::vector(m_buttons)) {
    if (button) LockInBatch(*button, locked);
  }
  for (const Ref<SpecialToggle>& toggle : std::vector(m_toggles)) {
    if (toggle) LockInBatch(*toggle, locked);
  }
}

template <class Widget> void ButtonsController::LockInBatch(Widget& widget, bool locked) {
  if (!widget.LockOnBatch) return;
  GuiEffect::DesaturateEnable(
      locked, widget.Object(), *this,
      {.desaturateTextColor = widget.DesaturateTextOnLock, .customMaterial = UiLockController::LockedMaterial()});
  widget.Lock(locked, m_batchLockToken);
}

void ButtonsController::RegisterButton(SpecialButton& button) {
  if (!m_enabled) return;
  m_buttons.emplace_back(button);
  // Comes before the setups, which use the same token: a setup that enables this very button then
  // overrides the general status.
  if (m_newButtonEnableStatus) button.Lock(!*m_newButtonEnableStatus, m_tutorialLockToken);
  if (!button.TutorialName.empty()) {
    m_namedButtons.insert(button.Id());
    TryApplySetupToButton(button);
  }
  LockInBatch(button, UiLockController::Locked());  // the lock may have changed while the button was unregistered
}

void ButtonsController::UnregisterButton(SpecialButton& button) {
  if (!m_enabled) return;
  EraseOne(m_buttons, button);
  DropButtonEffects(button);
  m_namedButtons.erase(button.Id());
}

void ButtonsController::RegisterToggle(SpecialToggle& toggle) {
  if (!m_enabled) return;
  m_toggles.emplace_back(toggle);
  LockInBatch(toggle, UiLockController::Locked());
}

void ButtonsController::UnregisterToggle(SpecialToggle& toggle) {
  if (m_enabled) EraseOne(m_toggles, toggle);
}

// Reaches just the buttons registered now; later ones follow m_newButtonEnableStatus.
void ButtonsController::SetAllButtonsEnabled(bool enabled) {
  for (const Ref<SpecialButton>& button : std::vector(m_buttons)) {
    if (button) button->Lock(!enabled, m_tutorialLockToken);
  }
}

void ButtonsController::Disable() {
  m_enabled = false;
  // Setups added after this call are still stored, and can be applied once buttons register again.
  ClearCurrentSetups();
  m_buttons.clear();
  m_namedButtons.clear();
}

}  // namespace game

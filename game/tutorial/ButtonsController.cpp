#include "game/tutorial/ButtonsController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"
#include "game/gui/GuiEffect.h"
#include "game/gui/UiLockController.h"
#include "game/tutorial/SpecialButton.h"

namespace game {
namespace {

Global<ButtonsController> instance;

template <class Widget> void EraseOne(std::vector<Ref<Widget>>& all, const Widget& one) {
  const auto found = std::ranges::find(all, &one, &Ref<Widget>::Get);
  if (found != all.end()) all.erase(found);
}

}  // namespace

ButtonsController& ButtonsController::Instance() { return *instance; }

void ButtonsController::LockAllButtons(bool locked) {
  // Copies: a toggle that is switched off tells others, who may open or close something.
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
  m_buttons.emplace_back(button);
  if (UiLockController::Locked()) LockInBatch(button, true);
}

void ButtonsController::UnregisterButton(SpecialButton& button) { EraseOne(m_buttons, button); }

void ButtonsController::RegisterToggle(SpecialToggle& toggle) {
  m_toggles.emplace_back(toggle);
  if (UiLockController::Locked()) LockInBatch(toggle, true);
}

void ButtonsController::UnregisterToggle(SpecialToggle& toggle) { EraseOne(m_toggles, toggle); }

}  // namespace game

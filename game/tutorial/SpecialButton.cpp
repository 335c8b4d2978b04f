#include "game/tutorial/SpecialButton.h"

#include "engine/ui/Graphic.h"
#include "game/audio/AudioHelper.h"
#include "game/tutorial/ButtonsController.h"

namespace game {

void SpecialButton::OnEnable() {
  SpecialWidget::OnEnable();
  ButtonsController::Instance().RegisterButton(*this);
}

void SpecialButton::OnDisable() {
  SpecialWidget::OnDisable();
  ButtonsController::Instance().UnregisterButton(*this);
}

void SpecialButton::OnPointerClick(PointerEvent& pointer) {
  SpecialWidget::OnPointerClick(pointer);
  AudioHelper::playGUISounds(AudioHelper::ClickSound);
}

void SetInteractable(Button& button, bool interactable) {
  button.interactable = interactable;
  for (const Ref<GreyOut>& effect : button.Object().FindAllInChildren<GreyOut>(Which::All))
    effect->Enable(!interactable);
}

static const Registered<SpecialButton> registered;
static const Registered<SpecialToggle> registeredToggle;

}  // namespace game

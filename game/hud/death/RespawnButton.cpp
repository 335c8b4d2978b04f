#include "game/hud/death/RespawnButton.h"

#include "engine/assets/Record.h"
#include "engine/ui/Text.h"

namespace game {

void RespawnButton::SetInteractable(bool on) {
  m_interactable = on;
  m_secondsLeftText->Enable(!on && m_secondsLeft > 0);
  m_goText->Enable(on || m_secondsLeft <= 0);
  for (const Ref<GreyOut>& effect : m_inactiveEffect) effect->Enable(!on);
}

void RespawnButton::SetSecondsLeft(int seconds) {
  m_secondsLeft = seconds;
  m_secondsLeftText->text = std::to_string(seconds);
}

void RespawnButton::SetAutoRespawnProgress(float progress) { m_autoRespawnProgressBar->SetFillAmount(progress); }

void RespawnButton::ResetView() {
  SetSecondsLeft(0);
  SetAutoRespawnProgress(0);
}

static const Registered<RespawnButton> registered;

}  // namespace game

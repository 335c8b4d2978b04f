#include "game/player/IPlayerController.h"

namespace game {

void IPlayerController::TrySetInited() {
  Initialized.Raise();
  m_initialized.SetReady();
}

void IPlayerController::SetUnInited() {
  if (!IsInitialized()) return;
  m_initialized.Reset();
  UnInitialized.Raise();
}

}  // namespace game

#include "game/player/PlayerStateController.h"

#include "engine/net/NetObject.h"

namespace game {

void PlayerStateController::SetState(PlayerState state) {
  if (!Controller() || !Controller()->IsCurrentPlayer()) return;
  ChangeState(state);
  Controller()->View()->Call<&PlayerStateController::ChangeState>(To::Others, state);
}

void PlayerStateController::ListCalls(Calls& calls) {
  calls.On<From::Controller, &PlayerStateController::ChangeState>();
}

void PlayerStateController::ChangeState(PlayerState state) {
  m_currentState = state;
  StateChanged.Raise(state);
}

static const Registered<PlayerStateController> registered;

}  // namespace game

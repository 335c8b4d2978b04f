#pragma once
#include <cstdint>

#include "engine/net/Calls.h"
#include "game/player/PlayerComponent.h"

namespace game {

// What a player is doing, as far as only one such thing goes at a time. Its owner's client tells the others.
class PlayerStateController final : public PlayerComponent, public NetCalls {
 public:
  enum class PlayerState : std::uint8_t { Idle, Dead, JumpPad, Tackle, Jumping, Dash, Spawn };
  PlayerState CurrentState() const { return m_currentState; }
  void SetState(PlayerState state);  // the local player's only; others and bots keep theirs
  Event<PlayerState> StateChanged;   // also when it is set to the same once more

  void ListCalls(Calls& calls) override;

 private:
  void ChangeState(PlayerState state);

  PlayerState m_currentState = PlayerState::Idle;
};

}  // namespace game

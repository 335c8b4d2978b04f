#pragma once
#include <cstdint>

#include "engine/net/Calls.h"
#include "game/player/PlayerComponent.h"

namespace game {

// What a player is doing, one thing at a time. Its own client tells the others.
class PlayerStateController final : public PlayerComponent, public NetCalls {
 public:
  enum class PlayerState : std::uint8_t { Idle, Dead, JumpPad, Tackle, Jumping, Dash, Spawn };
  PlayerState CurrentState() const { return m_currentState; }
  void SetState(PlayerState state);  // works only for the local player
  Event<PlayerState> StateChanged;   // also raised when the new state is the same as before

  void ListCalls(Calls& calls) override;

 private:
  void ChangeState(PlayerState state);

  PlayerState m_currentState = PlayerState::Idle;
};

}  // namespace game

#pragma once
#include <cstdint>

#include "game/player/PlayerComponent.h"

namespace game {

class PlayerStateController : public PlayerComponent {
 public:
  enum class PlayerState : std::uint8_t { Idle, Dead, JumpPad, Tackle, Jumping, Dash, Spawn };
  PlayerState CurrentState() const;
  void SetState(PlayerState);  // the local player's; the other clients follow
  Event<PlayerState> StateChanged;
};

}  // namespace game

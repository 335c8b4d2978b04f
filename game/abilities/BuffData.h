#pragma once
#include <optional>
#include <span>

#include "engine/core/Bytes.h"
#include "game/foundation/Game.h"

namespace game {

// What the call "AddBuff" carries.
struct BuffData {
  bool IsReplaced = false;             // true: starts even while another buff runs, and both heal
  float TimeActive = 0, TickTime = 0;  // seconds
  float HealingTickMod = 0;            // part of the player's full health that each tick heals
  Bytes Serialize() const;
  static std::optional<BuffData> Deserialize(std::span<const std::uint8_t>);
};

}  // namespace game

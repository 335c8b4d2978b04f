#pragma once
#include <optional>
#include <span>

#include "engine/core/Bytes.h"
#include "game/foundation/Game.h"

namespace game {

// What "AddBuff" carries.
struct BuffData {
  bool IsReplaced = false;             // also runs beside another one of its type
  float TimeActive = 0, TickTime = 0;  // seconds
  float HealingTickMod = 0;            // share of all health, each time
  Bytes Serialize() const;
  static std::optional<BuffData> Deserialize(std::span<const std::uint8_t>);
};

}  // namespace game

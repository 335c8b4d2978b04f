#pragma once
#include <optional>
#include <span>
#include <vector>

#include "engine/core/Bytes.h"
#include "game/foundation/Game.h"

namespace game {

// What clients tell each other of a minefield. Times are those of the room's clock.
struct MinefieldData {
  std::int32_t OwnerId = 0;  // actor number
  float ActivationTime = 0, ActivationRadius = 0, DestructionTime = 0;
  std::int32_t Damage = 0, Health = 0;  // of each mine
  std::vector<Vec3> MinePositions;

  Bytes Serialize() const;
  static std::optional<MinefieldData> Deserialize(std::span<const std::uint8_t> bytes);  // empty: they can't be read
};

}  // namespace game

#include "game/abilities/minefield/MinefieldData.h"

namespace game {

Bytes MinefieldData::Serialize() const {
  ByteWriter to;
  to.Put(OwnerId, ActivationTime, ActivationRadius, DestructionTime, Damage, Health);
  to.Put(static_cast<std::int16_t>(MinePositions.size()));
  for (const Vec3 position : MinePositions) to.Put(position);
  return to.Payload();
}

std::optional<MinefieldData> MinefieldData::Deserialize(std::span<const std::uint8_t> bytes) {
  ByteReader from(bytes);
  MinefieldData data;
  from.Read(data.OwnerId, data.ActivationTime, data.ActivationRadius, data.DestructionTime, data.Damage, data.Health);
  for (int left = from.Get<std::int16_t>(); left > 0 && from.Ok(); --left)
    data.MinePositions.push_back(from.Get<Vec3>());
  return from.Ok() ? std::optional(data) : std::nullopt;
}

}  // namespace game

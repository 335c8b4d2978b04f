#include "game/abilities/minefield/MinefieldData.h"

namespace game {

Bytes MinefieldData::Serialize() const {
  ByteWriter to;
  to.Put(OwnerId);
  to.Put(ActivationTime);
  to.Put(ActivationRadius);
  to.Put(DestructionTime);
  to.Put(Damage);
  to.Put(Health);
  to.Put(static_cast<std::int16_t>(MinePositions.size()));
  for (const Vec3 position : MinePositions) to.Put(position);
  return to.Payload();
}

std::optional<MinefieldData> MinefieldData::Deserialize(std::span<const std::uint8_t> bytes) {
  ByteReader from(bytes);
  MinefieldData data;
  data.OwnerId = from.Get<std::int32_t>();
  data.ActivationTime = from.Get<float>();
  data.ActivationRadius = from.Get<float>();
  data.DestructionTime = from.Get<float>();
  data.Damage = from.Get<std::int32_t>();
  data.Health = from.Get<std::int32_t>();
  for (int left = from.Get<std::int16_t>(); left > 0 && from.Ok(); --left)
    data.MinePositions.push_back(from.Get<Vec3>());
  return from.Ok() ? std::optional(data) : std::nullopt;
}

}  // namespace game

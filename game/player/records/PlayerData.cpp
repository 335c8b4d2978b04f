#include "game/player/records/PlayerData.h"

#include <algorithm>

namespace game {
namespace {

// None: the bytes ended early, or a value in them makes no sense. What follows the last field is padding.
template <class Record> std::optional<Record> IfRead(const ByteReader& reader, Record& record) {
  return reader.Ok() ? std::optional(std::move(record)) : std::nullopt;
}

void Write(const SelectedWeaponsAndAbilities& weapons, ByteWriter& writer) {
  writer.Put(static_cast<std::int32_t>(weapons.MainWeapons.size()));
  for (const MainWeaponModel& weapon : weapons.MainWeapons) weapon.Serialize(writer);
  weapons.MeleeWeapon.Serialize(writer);
  weapons.ActiveAbility.Serialize(writer);
}

SelectedWeaponsAndAbilities ReadWeapons(ByteReader& reader) {
  SelectedWeaponsAndAbilities weapons;
  const auto count = reader.Get<std::int32_t>();
  if (count < 0) reader.Refuse();
  // A count that is too high ends with the bytes.
  for (int i = 0; i < count && reader.Ok(); ++i) weapons.MainWeapons.push_back(MainWeaponModel::Deserialize(reader));
  weapons.MeleeWeapon = MeleeWeaponModel::Deserialize(reader);
  weapons.ActiveAbility = AbilityModel::Deserialize(reader);
  return weapons;
}

}  // namespace

Bytes PlayerCreationData::Serialize() const {
  ByteWriter writer;
  writer.Put(Seed), writer.Put(IsPlayer), writer.Put(BaseBodyType);
  return writer.Payload();
}

std::optional<PlayerCreationData> PlayerCreationData::Deserialize(std::span<const std::uint8_t> bytes) {
  ByteReader reader(bytes);
  PlayerCreationData data;
  data.Seed = reader.Get<std::int32_t>();
  data.IsPlayer = reader.Get<bool>();
  data.BaseBodyType = reader.Get<BodyType>();
  return IfRead(reader, data);
}

Bytes PlayerInitializationData::Serialize(bool isBot) const {
  ByteWriter writer;
  writer.Put(PlayerName), writer.Put(UserId), writer.Put(sUserId);
  writer.Put(Index);
  writer.Put(Team);
  if (isBot) {
    BotData.Serialize(writer);
    DynamicInfo.Serialize(writer);
  }
  Write(Weapons, writer);
  SkinConfiguration.Write(writer);
  if (isBot) {
    for (const bool setting : BotSettings) writer.Put(setting);
  }
  return writer.Payload();
}

std::optional<PlayerInitializationData> PlayerInitializationData::Deserialize(std::span<const std::uint8_t> bytes,
                                                                              bool isBot) {
  ByteReader reader(bytes);
  PlayerInitializationData data;
  data.PlayerName = reader.Get<std::string>();
  data.UserId = reader.Get<std::string>();
  data.sUserId = reader.Get<std::string>();
  data.Index = reader.Get<std::int32_t>();
  data.Team = reader.Get<std::string>();
  if (isBot) {
    data.BotData = BotConfigModel::Deserialize(reader);
    data.DynamicInfo = CS_BotDynamicInfo::Deserialize(reader);
  }
  data.Weapons = ReadWeapons(reader);
  data.SkinConfiguration = PlayerAppearance::Restore(reader);
  if (isBot) {
    for (bool& setting : data.BotSettings) setting = reader.Get<bool>();
  }
  return IfRead(reader, data);
}

Bytes PlayerKilledData::Serialize() const {
  ByteWriter writer;
  writer.Put(KillerId), writer.Put(VictimId);
  writer.Put(AttackInfo), writer.Put(WeaponSlot);
  writer.Put(HpFromMax);
  writer.Put(KillData.direction), writer.Put(KillData.isHead);
  const auto count = static_cast<std::uint8_t>(std::min<std::size_t>(Assistants.size(), 255));
  writer.Put(count);
  for (const AssistData& assist : std::span(Assistants).first(count)) {
    writer.Put(assist.AssistantId), writer.Put(assist.Combo);
  }
  writer.Put(DamageType);
  writer.Put(KillerJumped);
  return writer.Payload();
}

std::optional<PlayerKilledData> PlayerKilledData::Deserialize(std::span<const std::uint8_t> bytes) {
  ByteReader reader(bytes);
  PlayerKilledData data;
  data.KillerId = reader.Get<std::int32_t>();
  data.VictimId = reader.Get<std::int32_t>();
  data.AttackInfo = reader.Get<std::uint8_t>();
  data.WeaponSlot = reader.Get<WeaponSlotType>();
  data.HpFromMax = reader.Get<std::int32_t>();
  data.KillData.direction = reader.Get<Vec3>();
  data.KillData.isHead = reader.Get<bool>();
  data.Assistants.resize(reader.Get<std::uint8_t>());
  for (AssistData& assist : data.Assistants) {
    assist.AssistantId = reader.Get<std::int32_t>();
    assist.Combo = reader.Get<std::uint8_t>();
  }
  data.DamageType = reader.Get<game::DamageType>();
  data.KillerJumped = reader.Get<bool>();
  return IfRead(reader, data);
}

}  // namespace game

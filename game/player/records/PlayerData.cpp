#include "game/player/records/PlayerData.h"

#include <algorithm>

namespace game {
namespace {

// Empty: the bytes ended early, or a value in them makes no sense. What follows the last field is padding.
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
  // If the count is too high, the loop stops at the end of the bytes.
  for (int i = 0; i < count && reader.Ok(); ++i) weapons.MainWeapons.push_back(MainWeaponModel::Deserialize(reader));
  weapons.MeleeWeapon = MeleeWeaponModel::Deserialize(reader);
  weapons.ActiveAbility = AbilityModel::Deserialize(reader);
  return weapons;
}

}  // namespace

Bytes PlayerCreationData::Serialize() const {
  ByteWriter writer;
  writer.Put(Seed, IsPlayer, BaseBodyType);
  return writer.Payload();
}

std::optional<PlayerCreationData> PlayerCreationData::Deserialize(std::span<const std::uint8_t> bytes) {
  ByteReader reader(bytes);
  PlayerCreationData data;
  reader.Read(data.Seed, data.IsPlayer, data.BaseBodyType);
  return IfRead(reader, data);
}

Bytes PlayerInitializationData::Serialize(bool isBot) const {
  ByteWriter writer;
  writer.Put(PlayerName, UserId, sUserId, Index, Team);
  if (isBot) {
    BotData.Serialize(writer);
    DynamicInfo.Serialize(writer);
  }
  Write(Weapons, writer);
  SkinConfiguration.Write(writer);
  if (isBot) {
    writer.Put(BotSettings.IsImmortal, BotSettings.IsActivateShoot, BotSettings.IsMoveByPoints, BotSettings.IsRespawn);
  }
  return writer.Payload();
}

std::optional<PlayerInitializationData> PlayerInitializationData::Deserialize(std::span<const std::uint8_t> bytes,
                                                                              bool isBot) {
  ByteReader reader(bytes);
  PlayerInitializationData data;
  reader.Read(data.PlayerName, data.UserId, data.sUserId, data.Index, data.Team);
  if (isBot) {
    data.BotData = BotConfigModel::Deserialize(reader);
    data.DynamicInfo = CS_BotDynamicInfo::Deserialize(reader);
  }
  data.Weapons = ReadWeapons(reader);
  data.SkinConfiguration = PlayerAppearance::Restore(reader);
  if (isBot) {
    BotSettingsContainer& bot = data.BotSettings;
    reader.Read(bot.IsImmortal, bot.IsActivateShoot, bot.IsMoveByPoints, bot.IsRespawn);
  }
  return IfRead(reader, data);
}

Bytes PlayerKilledData::Serialize() const {
  ByteWriter writer;
  writer.Put(KillerId, VictimId, AttackInfo, WeaponSlot, HpFromMax, KillData.direction, KillData.isHead);
  const auto count = static_cast<std::uint8_t>(std::min<std::size_t>(Assistants.size(), 255));
  writer.Put(count);
  for (const AssistData& assist : std::span(Assistants).first(count)) writer.Put(assist.AssistantId, assist.Combo);
  writer.Put(DamageType, KillerJumped);
  return writer.Payload();
}

std::optional<PlayerKilledData> PlayerKilledData::Deserialize(std::span<const std::uint8_t> bytes) {
  ByteReader reader(bytes);
  PlayerKilledData data;
  reader.Read(data.KillerId, data.VictimId, data.AttackInfo, data.WeaponSlot, data.HpFromMax, data.KillData.direction,
              data.KillData.isHead);
  data.Assistants.resize(reader.Get<std::uint8_t>());
  for (AssistData& assist : data.Assistants) reader.Read(assist.AssistantId, assist.Combo);
  reader.Read(data.DamageType, data.KillerJumped);
  return IfRead(reader, data);
}

}  // namespace game

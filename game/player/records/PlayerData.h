#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "game/data/players/BotContainers.h"
#include "game/meta/BotModels.h"
#include "game/meta/EquippedObjects.h"
#include "game/meta/PlayerAppearance.h"
#include "game/player/life/DamageType.h"

namespace game {

// What clients tell each other about a player, as bytes. Deserialize returns nothing if they can't be read.

struct PlayerCreationData {  // with this a player's object is made
  std::int32_t Seed = 0;     // 0 to 99
  bool IsPlayer = false;     // false: a bot
  BodyType BaseBodyType = BodyType::Unknown;
  Bytes Serialize() const;
  static std::optional<PlayerCreationData> Deserialize(std::span<const std::uint8_t>);
};

struct PlayerInitializationData {           // with this a player comes into the battle
  std::string PlayerName, UserId, sUserId;  // sUserId: the id of the player's profile, or of the bot
  std::int32_t Index = 0;
  std::string Team;  // "none", "red", "blue"
  SelectedWeaponsAndAbilities Weapons;
  PlayerAppearance SkinConfiguration;

  BotConfigModel BotData;  // bots only
  CS_BotDynamicInfo DynamicInfo;
  BotSettingsContainer BotSettings;

  Bytes Serialize(bool isBot = false) const;
  static std::optional<PlayerInitializationData> Deserialize(std::span<const std::uint8_t>, bool isBot = false);
};

struct KillData {
  Vec3 direction{0};  // the push that the body gets; its length is the strength
  bool isHead = false;
};
struct AssistData {
  std::int32_t AssistantId = 0;  // network id
  std::uint8_t Combo = 0;        // ComboType
};

struct PlayerKilledData {  // the kill report
  enum Attack : std::uint8_t {
    ComboBreaker = 1,
    Headshot = 2,
    King = 4,
    FirstBlood = 8,
    LastInEnemyZone = 16,
    LastInFriendZone = 32
  };
  std::int32_t KillerId = 0, VictimId = 0;  // network ids; equal: the player killed itself
  std::uint8_t AttackInfo = 0;              // Attack bits
  WeaponSlotType WeaponSlot = WeaponSlotType::MainPrimary;
  std::int32_t HpFromMax = 0;  // damage of the last hit
  game::KillData KillData;
  std::vector<AssistData> Assistants;
  game::DamageType DamageType = game::DamageType::DefaultWeapon;
  bool KillerJumped = false;

  bool Suicide() const { return KillerId == VictimId; }
  Bytes Serialize() const;
  static std::optional<PlayerKilledData> Deserialize(std::span<const std::uint8_t>);
};

}  // namespace game

#pragma once
#include <cstdint>
#include <string>

#include "engine/net/NetObject.h"
#include "game/meta/EquippedObjects.h"
#include "game/player/DamageType.h"

namespace game {

enum class BuffType : std::int32_t { Unknown, Healing };

struct DamageMessage {
  int damage = 0;
  Vec3 from{0};
  WeaponSlotType slot = WeaponSlotType::MainPrimary;
  bool isCritical = false;
  DamageType type = DamageType::DefaultWeapon;
  Actor sender = {};       // who is credited; 0: this client's player
  std::string botId = {};  // or this bot
  bool silent = false;     // not told on the event bus
};

// Calls that several subsystems send to a player's object.
struct PhotonMessages {
  static void SendDamageMessage(NetObject& view, To, const DamageMessage&);
  static void SendHealMessage(NetObject& view, To, int hp, int armor);
  static void SendReloadMessage(NetObject& view, To);
  static void SendAddBuffMessage(NetObject& view, To, BuffType, const Bytes& buffData);
};

}  // namespace game

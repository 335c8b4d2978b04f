#pragma once
#include <cstdint>
#include <string>

#include "game/foundation/Game.h"
#include "game/foundation/events/StartEvents.h"

namespace game {

struct CS_ServerError;
enum class DisconnectCause : int;

// What the way to the meta server raises on the broadcaster.

struct PlayerUpdatedByServer {};  // each profile; the first one before PlayerInitedByServer
struct MetaServerDisconnect {
  const DisconnectCause& cause;
  const CS_ServerError* error = nullptr;  // what the server said last
};

// Small pushes, each with its name.

struct ServerStatusOk {  // "status_ok"
  bool Settle() const;
};
struct Maintenance {       // "maintenance"
  std::int64_t start = 0;  // unix seconds
  static void Fields(auto&& field) { field("i", &Maintenance::start); }
};
struct ConnectToLobby {  // "lobby"
  std::string room;      // empty: a lobby for this player alone
  static void Fields(auto&& field) { field("s", &ConnectToLobby::room); }
};
struct PurchaseSuccess {};      // "shop_success"
struct WeaponPurchaseSuccess {  // "weapon_new"
  int id = 0;
  bool Settle() const { return id != 0; }
  static void Fields(auto&& field) { field("i", &WeaponPurchaseSuccess::id); }
};
struct WeaponUpgadePurchaseSuccess {  // "upgrade_new"
  int node = 0;
  bool Settle() const { return node != 0; }
  static void Fields(auto&& field) { field("i", &WeaponUpgadePurchaseSuccess::node); }
};

}  // namespace game

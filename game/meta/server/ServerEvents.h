#pragma once
#include <cstdint>
#include <string>

#include "game/foundation/Game.h"
#include "game/foundation/events/StartEvents.h"

namespace game {

struct CS_ServerError;
enum class DisconnectCause : int;

// What the connection to the meta server raises on the broadcaster.

struct PlayerUpdatedByServer {};  // a profile has come; the first time, PlayerInitedByServer follows
struct MetaServerDisconnect {
  const DisconnectCause& cause;
  const CS_ServerError* error = nullptr;  // the server's reason; null: it gave none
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
  std::string room;      // the lobby to enter; empty: one for this player alone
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

#pragma once
#include <cstdint>
#include <string>

#include "game/foundation/Game.h"

namespace game {

struct CS_ServerError;
enum class DisconnectCause : int;

// What the way to the meta server raises on the event bus.

struct GameLoaded {};      // the server can be asked
struct SignedIn {};        // the first profile is there
struct ProfileUpdated {};  // each profile; the first one before SignedIn
struct ServerLost {
  const DisconnectCause& cause;
  const CS_ServerError* error = nullptr;  // what it said last
};

// Small pushes.

struct ServerAlive {};     // "status_ok"
struct Maintenance {       // "maintenance"
  std::int64_t start = 0;  // unix seconds
  static void Fields(auto&& field) { field("i", &Maintenance::start); }
};
struct LobbyFound {  // "lobby"
  std::string room;
  bool Settle() const { return !room.empty(); }
  static void Fields(auto&& field) { field("s", &LobbyFound::room); }
};
struct OfferBought {};  // "shop_success"
struct WeaponBought {   // "weapon_new"
  int id = 0;
  bool Settle() const { return id != 0; }
  static void Fields(auto&& field) { field("i", &WeaponBought::id); }
};
struct UpgradeBought {  // "upgrade_new"
  int node = 0;
  bool Settle() const { return node != 0; }
  static void Fields(auto&& field) { field("i", &UpgradeBought::node); }
};

}  // namespace game

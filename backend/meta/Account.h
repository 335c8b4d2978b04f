#pragma once
#include <string_view>

#include "backend/meta/Tables.h"

// One player's profile package: how it is completed for the client, and what its owner may change. What the player
// doesn't own can't be chosen.
namespace backend::account {

// A kind of thing in the catalogues that a player may own.
struct LookKind {
  std::string_view catalogue;  // key of its list in the configuration
  std::string_view owned;      // key of its list in the profile's Info, and in "match_reward"
};
inline constexpr LookKind Helmet{"skin_items", "sk_items"}, Head{"skin_head", "sk_head"}, Body{"skin_body", "sk_body"},
    Avatar{"skin_avatar", "sk_avatar"}, WeaponSkin{"weaponSkin", "sk_wpns"};
// Offers and rewards name a kind by its index here.
inline constexpr LookKind LookKinds[] = {Helmet, Head, Body, Avatar, WeaponSkin};

// Whether `look`, a row of the kind's catalogue, fits the player's body type. Only clothes and heads are made for one
// body type.
bool Fits(const Json& package, const LookKind& kind, const Json& look);

int Experience(const Json& package);
int Level(const Tables& tables, const Json& package);
bool IsPremium(const Json& package, double utc);
bool HasWeapon(const Json& package, int weapon);
bool HasNode(const Json& package, int node);

// The package with everything that is worked out from the tables: level, health, and the weapons with their upgrades.
Json Complete(const Tables& tables, const Json& package, double utc);
Json Stats(const Json& tier);
// A weapon as it is carried into a battle.
Json CarriedWeapon(const Tables& tables, const Json& package, int weapon);

void SetName(const Tables& tables, Json& package, const Json& wish);
void SetAvatar(const Tables& tables, Json& package, const Json& wish);
void SetSkin(const Tables& tables, Json& package, const Json& wish);
void SetAbility(const Tables& tables, Json& package, const Json& wish);
void SetWeapon(const Tables& tables, Json& package, const Json& wish);
void SwapWeapons(const Tables& tables, Json& package, const Json& wish);
void SetWeaponSkin(const Tables& tables, Json& package, const Json& wish);

}  // namespace backend::account

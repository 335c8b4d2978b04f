#pragma once
#include <string>

#include "backend/meta/Tables.h"

// What a player gets for money and as a reward.
namespace backend::market {

// Why a purchase was refused, in the words of the "error" push; empty: it was made.
using Refusal = std::string;

enum class NodeKind { Weapon, Upgrade };
Refusal BuyNode(const Tables& tables, Json& package, int node, NodeKind kind);
Refusal BuyOffer(const Tables& tables, Json& package, const std::string& key, double playerAge, double utc);
// False: the player already owns all that the offer has for their body type, and would pay for nothing.
bool IsOfUse(const Tables& tables, const Json& package, const Json& offer, double utc);

void Give(const Tables& tables, Json& package, const Json& bucket, double utc);
void AddWeaponExperience(Json& package, int weapon, int experience);

}  // namespace backend::market

#include "backend/meta/Market.h"

#include <algorithm>
#include <limits>
#include <optional>
#include <string_view>

#include "backend/meta/Account.h"
#include "backend/meta/BattlePass.h"
#include "backend/meta/ProfileKeys.h"
#include "engine/core/PlainText.h"

namespace backend::market {

namespace {

enum class ItemType {
  Coin = 0,
  Look = 1,
  Premium = 2,
  WeaponSkin = 3,
  BattlePass = 4,
  WeaponExperience = 5,
  PassPoints = 6
};

int Add(int a, int b) {
  using Limits = std::numeric_limits<int>;
  return static_cast<int>(std::clamp<std::int64_t>(std::int64_t{a} + b, Limits::min(), Limits::max()));
}

struct Pair {
  std::string_view first;
  int second = 0;
};

// Splits a text like "12:3".
std::optional<Pair> SplitPair(std::string_view text) {
  const auto colon = text.find(':');
  const auto second = colon == text.npos ? std::nullopt : engine::ReadNumber<int>(text.substr(colon + 1));
  return second ? std::optional(Pair{text.substr(0, colon), *second}) : std::nullopt;
}

bool Pay(Json& package, const Json& price) {
  Json& money = package[keys::Money];
  for (const char* coin : {keys::Soft, keys::Hard}) {
    if (Int(money, coin) < Int(price, coin)) return false;
  }
  for (const char* coin : {keys::Soft, keys::Hard}) money[coin] = Int(money, coin) - Int(price, coin);
  return true;
}

// `coins`: "s:100,h:5" is 100 of the soft and 5 of the hard currency.
void GiveCoins(Json& package, std::string_view coins) {
  while (!coins.empty()) {
    const auto end = std::min(coins.find(','), coins.size());
    const auto coin = SplitPair(coins.substr(0, end));
    coins.remove_prefix(std::min(end + 1, coins.size()));
    if (!coin || !(coin->first == keys::Experience || coin->first == keys::Soft || coin->first == keys::Hard)) continue;
    Json& amount = package[keys::Money][std::string(coin->first)];
    amount = Add(amount.is_number() ? amount.get<int>() : 0, coin->second);
  }
}

void GiveLook(Json& package, account::LookKind kind, int id) {
  Json& owned = package[keys::Info][std::string(kind.owned)];
  if (!Contains(owned, id)) owned.push_back(id);
}

struct Look {
  account::LookKind kind;
  int id = 0;
};
// The value "3:2" is number 3 of LookKinds[2], the bodies.
std::optional<Look> LookIn(const Json& item) {
  const std::string value = Text(item, "value");
  const auto pair = SplitPair(value);
  const auto id = pair ? engine::ReadNumber<int>(pair->first) : std::nullopt;
  const bool isLook = static_cast<ItemType>(Int(item, "type_id")) == ItemType::Look && id && pair->second >= 0 &&
                      pair->second < static_cast<int>(std::size(account::LookKinds));
  return isLook ? std::optional(Look{account::LookKinds[pair->second], *id}) : std::nullopt;
}

// Offers have clothes for both bodies; those for the other body are of no use to the player.
bool Fits(const Tables& tables, const Json& package, const Json& item) {
  const std::optional<Look> look = LookIn(item);
  const Json* row = look ? FindBy(Member(tables.cfg, look->kind.catalogue), "id", look->id) : nullptr;
  return !row || account::Fits(package, look->kind, *row);
}

void GivePremium(Json& package, int seconds, double utc) {
  Json& end = package[keys::Person][keys::PremiumEnd];
  end = static_cast<std::int64_t>(std::max(Number(package[keys::Person], keys::PremiumEnd), utc)) + seconds;
}

void GiveItem(const Tables& tables, Json& package, const Json& item, double utc) {
  const std::string value = Text(item, "value");
  const auto pair = SplitPair(value);
  const auto id = pair ? engine::ReadNumber<int>(pair->first) : std::nullopt;
  switch (static_cast<ItemType>(Int(item, "type_id"))) {
    case ItemType::Coin: return GiveCoins(package, value);
    case ItemType::Look:
      if (const std::optional<Look> look = LookIn(item)) GiveLook(package, look->kind, look->id);
      return;
    case ItemType::Premium: return GivePremium(package, engine::ReadNumber<int>(value).value_or(0), utc);
    case ItemType::WeaponSkin:  // the player owns it for every weapon
      if (id) GiveLook(package, account::WeaponSkin, pair->second);
      return;
    case ItemType::WeaponExperience:
      if (id) AddWeaponExperience(package, *id, pair->second);
      return;
    case ItemType::BattlePass: return pass::Open(tables, package, utc);
    case ItemType::PassPoints:
      return pass::AddScore(tables, package, pair ? pair->second : engine::ReadNumber<int>(value).value_or(0), utc);
  }
}

}  // namespace

void AddWeaponExperience(Json& package, int weapon, int experience) {
  Json* owned = FindBy(package[keys::Weapons], keys::WeaponId, weapon);
  if (owned) (*owned)[keys::WeaponExperience] = Add(Int(*owned, keys::WeaponExperience), experience);
}

Refusal BuyNode(const Tables& tables, Json& package, int id, NodeKind kind) {
  const Json* node = tables.Node(id);
  const int weaponId = node ? Int(*node, kind == NodeKind::Weapon ? "weapon_id" : "weapon_owner") : 0;
  const Json* weapon = tables.Weapon(weaponId);
  const bool isOfKind = weapon && (kind == NodeKind::Weapon || Int(*node, "upgrade_id") > 0);
  const auto isFinished = [&](const Json& parent) {
    return parent.is_number() && account::HasNode(package, parent.get<int>());
  };
  const Json& parents = node ? Member(*node, "start_a") : Member({}, "");
  if (!isOfKind || !(parents.empty() || std::ranges::any_of(parents, isFinished))) return "err_upg_wpn_none";
  if (account::HasNode(package, id) || (kind == NodeKind::Weapon && account::HasWeapon(package, weaponId))) {
    return "err_upg_wpn_have";
  }
  if (Int(*weapon, "tier") > account::Level(tables, package)) return "err_nolevel";
  if (!Pay(package, Member(kind == NodeKind::Weapon ? *weapon : *node, "price"))) return "err_nomoney";

  package[keys::Nodes].push_back({{keys::NodeId, id}, {keys::NodeState, 1}, {keys::NodeType, 1}});
  if (kind == NodeKind::Weapon)
    package[keys::Weapons].push_back({{keys::WeaponId, weaponId}, {keys::WeaponExperience, 0}, {keys::WeaponSkin, ""}});
  return {};
}

Refusal BuyOffer(const Tables& tables, Json& package, const std::string& key, double playerAge, double utc) {
  const Json* offer = FindBy(Member(tables.premStore, "items"), "cdh_key", key);
  const double ends = offer ? Number(*offer, "time") : 0;
  if (!offer || (ends > 0 && playerAge > ends)) return "err_store_notfind";
  Json paid = package;
  if (!Pay(paid, Member(*offer, "price"))) return "err_nomoney";
  if (!IsOfUse(tables, package, *offer, utc)) return "err_store_notfind_product";
  Give(tables, paid, Member(*offer, "bucket"), utc);
  package = std::move(paid);
  return {};
}

bool IsOfUse(const Tables& tables, const Json& package, const Json& offer, double utc) {
  return std::ranges::any_of(Member(Member(offer, "bucket"), "items"), [&](const Json& item) {
    Json after = package;
    GiveItem(tables, after, item, utc);
    return after != package && Fits(tables, package, item);
  });
}

void Give(const Tables& tables, Json& package, const Json& bucket, double utc) {
  for (const Json& item : Member(bucket, "items")) GiveItem(tables, package, item, utc);
}

}  // namespace backend::market

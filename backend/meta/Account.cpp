#include "backend/meta/Account.h"

#include "backend/meta/ProfileKeys.h"
#include "engine/core/PlainText.h"

namespace backend::account {

namespace {

Json& Slot(Json& package, int slot) { return package[keys::Hands[slot == 0 ? 0 : 1]]; }

bool Owns(const Tables& tables, const Json& package, LookKind kind, const Json& id, const Json& bodyType = {}) {
  for (const Json& look : Member(tables.cfg, kind.catalogue)) {
    const bool fits = bodyType.is_null() || Member(look, "gt") == bodyType;
    if (Member(look, "sid") == id && fits)
      return Contains(Member(Member(package, keys::Info), kind.owned), Member(look, "id"));
  }
  return false;
}

bool OwnsSkin(const Tables& tables, const Json& package, const std::string& skin) {
  return skin.empty() || skin == "Default" || Owns(tables, package, WeaponSkin, skin);
}

}  // namespace

bool Fits(const Json& package, const LookKind& kind, const Json& look) {
  const int body = Int(Member(package, keys::Person), keys::BodyType);
  return kind.owned == Avatar.owned || Int(look, "gt", body) == body;
}

int Experience(const Json& package) { return Int(Member(package, keys::Money), keys::Experience); }
int Level(const Tables& tables, const Json& package) { return tables.Level(Experience(package)); }
bool IsPremium(const Json& package, double utc) {
  return Number(Member(package, keys::Person), keys::PremiumEnd) > utc;
}

bool HasWeapon(const Json& package, int weapon) {
  return FindBy(Member(package, keys::Weapons), keys::WeaponId, weapon) != nullptr;
}

bool HasNode(const Json& package, int node) {
  const Json* progress = FindBy(Member(package, keys::Nodes), keys::NodeId, node);
  return node == 0 || (progress && Int(*progress, keys::NodeState) > 0);
}

Json Stats(const Json& tier) {
  return {{"level", Int(tier, "id", 1)},
          {"tier", Int(tier, "id", 1)},
          {"health", Int(tier, "health")},
          {"armor", Int(tier, "armor")},
          {"melee_attack", Int(tier, "melee_attack")},
          {"regeneration", Int(tier, "regeneration")},
          {"battleEffectiveVisual", Number(tier, "soft_reward_effective", 1)}};
}

Json Complete(const Tables& tables, const Json& package, double utc) {
  Json complete = package;
  Json stats = Stats(tables.Tier(Experience(package)));
  if (IsPremium(package, utc)) stats["battleEffectiveVisual"] = 2 * Number(stats, "battleEffectiveVisual", 1);
  complete[keys::Info].update(stats);
  for (const char* hand : keys::Hands) {
    complete[hand].update(CarriedWeapon(tables, package, Int(Member(package, hand), keys::WeaponId)));
  }
  return complete;
}

Json CarriedWeapon(const Tables& tables, const Json& package, int weapon) {
  const Json* row = tables.Weapon(weapon);
  Json record = row ? *row : Json::object();
  for (const Json& node : Member(tables.cfg, "weaponProgress")) {
    const int upgradeId = Int(node, "upgrade_id");
    if (upgradeId == 0 || Int(node, "weapon_owner") != weapon || !HasNode(package, Int(node, "id"))) continue;
    const Json* upgrade = tables.Upgrade(upgradeId);
    if (!upgrade) continue;
    for (const auto& [key, delta] : upgrade->items()) {
      Json& value = record[key];
      if (key == "id" || !value.is_number() || !delta.is_number()) continue;
      if (value.is_number_integer() && delta.is_number_integer()) {
        value = value.get<int>() + delta.get<int>();
      } else {
        value = value.get<double>() + delta.get<double>();
      }
    }
  }
  const Json* owned = FindBy(Member(package, keys::Weapons), keys::WeaponId, weapon);
  return {{keys::WeaponId, weapon},
          {keys::WeaponRow, record},
          {keys::WeaponExperience, owned ? Int(*owned, keys::WeaponExperience) : 0},
          {keys::WeaponSkin, owned ? Text(*owned, keys::WeaponSkin) : ""}};
}

void SetName(const Tables& tables, Json& package, const Json& wish) {
  const int longest = std::max(Int(tables.cfg, "userNameMaxLength", 24), 0);
  package[keys::Person][keys::Name] =
      engine::ToUtf8(engine::FromUtf8(Text(wish, "s"), static_cast<std::size_t>(longest)));
}

void SetAvatar(const Tables& tables, Json& package, const Json& wish) {
  const int avatar = Int(wish, "i");
  if (Owns(tables, package, Avatar, std::to_string(avatar))) package[keys::Person][keys::Avatar] = avatar;
}

void SetSkin(const Tables& tables, Json& package, const Json& wish) {
  const Json &helmet = Member(wish, "shm"), &head = Member(wish, "sh"), &body = Member(wish, "sb");
  const int bodyType = Int(wish, "st");
  if (!Owns(tables, package, Helmet, helmet, bodyType) || !Owns(tables, package, Head, head, bodyType) ||
      !Owns(tables, package, Body, body, bodyType)) {
    return;
  }
  const std::string sex = bodyType == 0 ? "m" : "f";
  Json& looks = package[keys::Person][keys::Looks];
  looks[sex + "hl"] = helmet;
  looks[sex + "h"] = head;
  looks[sex + "b"] = body;
  package[keys::Person][keys::BodyType] = bodyType;
}

void SetAbility(const Tables& tables, Json& package, const Json& wish) {
  const Json* ability = FindBy(Member(tables.ability, "ab"), "sid", Member(wish, "s"));
  if (ability && Int(*ability, "level") <= Level(tables, package))
    package[keys::Person][keys::Ability] = Member(wish, "s");
}

void SetWeapon(const Tables& tables, Json& package, const Json& wish) {
  const int weapon = Int(wish, "i");
  Json* owned = FindBy(package[keys::Weapons], keys::WeaponId, weapon);
  const bool isInOtherHand = Int(Slot(package, Int(wish, "s") == 0 ? 1 : 0), keys::WeaponId) == weapon;
  if (!owned || isInOtherHand) return;
  if (OwnsSkin(tables, package, Text(wish, "sk"))) (*owned)[keys::WeaponSkin] = Text(wish, "sk");
  Json& carried = Slot(package, Int(wish, "s")) = {{keys::WeaponId, weapon}};
  for (const char* perk : keys::Perks) carried[perk] = Int(wish, perk);
}

// `wish` names the weapon that each hand shall hold afterwards. So a command that comes twice swaps them only once.
void SwapWeapons(const Tables& /*tables*/, Json& package, const Json& wish) {
  const Json first = Slot(package, 0), second = Slot(package, 1);
  if (Int(wish, "w0") != Int(second, keys::WeaponId) || Int(wish, "w1") != Int(first, keys::WeaponId)) return;
  Slot(package, 0) = second;
  Slot(package, 1) = first;
}

void SetWeaponSkin(const Tables& tables, Json& package, const Json& wish) {
  Json* owned = FindBy(package[keys::Weapons], keys::WeaponId, Int(wish, "i"));
  if (owned && OwnsSkin(tables, package, Text(wish, "s"))) (*owned)[keys::WeaponSkin] = Text(wish, "s");
}

}  // namespace backend::account

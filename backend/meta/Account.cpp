#include "backend/meta/Account.h"

#include "engine/core/PlainText.h"

namespace backend::account {

namespace {

Json& Slot(Json& package, int slot) { return package[slot == 0 ? "w0" : "w1"]; }

bool Owns(const Tables& tables, const Json& package, LookKind kind, const Json& id, const Json& bodyType = {}) {
  for (const Json& look : Member(tables.cfg, kind.catalogue)) {
    const bool fits = bodyType.is_null() || Member(look, "gt") == bodyType;
    if (Member(look, "sid") == id && fits)
      return Contains(Member(Member(package, "di"), kind.owned), Member(look, "id"));
  }
  return false;
}

bool OwnsSkin(const Tables& tables, const Json& package, const std::string& skin) {
  return skin.empty() || skin == "Default" || Owns(tables, package, WeaponSkin, skin);
}

}  // namespace

int Experience(const Json& package) { return Int(Member(package, "m"), "e"); }
int Level(const Tables& tables, const Json& package) { return tables.Level(Experience(package)); }
bool IsPremium(const Json& package, double utc) { return Number(Member(package, "pbi"), "pte") > utc; }

bool HasWeapon(const Json& package, int weapon) { return FindBy(Member(package, "wl"), "i", weapon) != nullptr; }

bool HasNode(const Json& package, int node) {
  const Json* progress = FindBy(Member(package, "pp"), "pid", node);
  return node == 0 || (progress && Int(*progress, "s") > 0);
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
  complete["di"].update(stats);
  for (const char* slot : {"w0", "w1"}) {
    complete[slot].update(CarriedWeapon(tables, package, Int(Member(package, slot), "i")));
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
  const Json* owned = FindBy(Member(package, "wl"), "i", weapon);
  return {{"i", weapon}, {"d", record}, {"e", owned ? Int(*owned, "e") : 0}, {"s", owned ? Text(*owned, "s") : ""}};
}

void SetName(const Tables& tables, Json& package, const Json& wish) {
  const int longest = std::max(Int(tables.cfg, "userNameMaxLength", 24), 0);
  package["pbi"]["n"] = engine::ToUtf8(engine::FromUtf8(Text(wish, "s"), static_cast<std::size_t>(longest)));
}

void SetAvatar(const Tables& tables, Json& package, const Json& wish) {
  const int avatar = Int(wish, "i");
  if (Owns(tables, package, Avatar, std::to_string(avatar))) package["pbi"]["a"] = avatar;
}

void SetSkin(const Tables& tables, Json& package, const Json& wish) {
  const Json &helmet = Member(wish, "shm"), &head = Member(wish, "sh"), &body = Member(wish, "sb");
  const int bodyType = Int(wish, "st");
  if (!Owns(tables, package, Helmet, helmet, bodyType) || !Owns(tables, package, Head, head, bodyType) ||
      !Owns(tables, package, Body, body, bodyType)) {
    return;
  }
  const std::string sex = bodyType == 0 ? "m" : "f";
  Json& looks = package["pbi"]["sk"];
  looks[sex + "hl"] = helmet;
  looks[sex + "h"] = head;
  looks[sex + "b"] = body;
  package["pbi"]["st"] = bodyType;
}

void SetAbility(const Tables& tables, Json& package, const Json& wish) {
  const Json* ability = FindBy(Member(tables.ability, "ab"), "sid", Member(wish, "s"));
  if (ability && Int(*ability, "level") <= Level(tables, package)) package["pbi"]["aa"] = Member(wish, "s");
}

void SetWeapon(const Tables& tables, Json& package, const Json& wish) {
  const int weapon = Int(wish, "i");
  Json* owned = FindBy(package["wl"], "i", weapon);
  const bool isInOtherHand = Int(Slot(package, Int(wish, "s") == 0 ? 1 : 0), "i") == weapon;
  if (!owned || isInOtherHand) return;
  if (OwnsSkin(tables, package, Text(wish, "sk"))) (*owned)["s"] = Text(wish, "sk");
  Slot(package, Int(wish, "s")) = {
      {"i", weapon}, {"m0", Int(wish, "m0")}, {"m1", Int(wish, "m1")}, {"m2", Int(wish, "m2")}};
}

// What both hands hold; asked for twice, it is done once.
void SwapWeapons(const Tables& /*tables*/, Json& package, const Json& wish) {
  const Json first = Slot(package, 0), second = Slot(package, 1);
  if (Int(wish, "w0") != Int(second, "i") || Int(wish, "w1") != Int(first, "i")) return;
  Slot(package, 0) = second;
  Slot(package, 1) = first;
}

void SetWeaponSkin(const Tables& tables, Json& package, const Json& wish) {
  Json* owned = FindBy(package["wl"], "i", Int(wish, "i"));
  if (owned && OwnsSkin(tables, package, Text(wish, "s"))) (*owned)["s"] = Text(wish, "s");
}

}  // namespace backend::account

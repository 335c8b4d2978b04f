#include "backend/meta/Bots.h"

#include <algorithm>

#include "backend/meta/Account.h"
#include "backend/meta/ProfileKeys.h"

namespace backend {

namespace {

template <class List> auto Pick(const List& list, engine::Random& random) {
  using Item = typename List::value_type;
  return list.empty() ? Item{} : list[static_cast<std::size_t>(random.Below(static_cast<int>(list.size())))];
}

const Json& KindFor(const Tables& tables, int level) {
  const Json& kinds = Member(tables.bots, "kinds");
  const Json* reached = &kinds;
  for (const Json& kind : kinds) {
    if (reached == &kinds || Int(kind, "level") <= level) reached = &kind;
  }
  return Member(*reached, "data");
}

std::string PickName(const Tables& tables, const std::vector<Json>& others, engine::Random& random) {
  std::vector<std::string> free;
  for (const Json& name : Member(tables.bots, "names")) {
    const auto isTaken = std::ranges::any_of(others, [&](const Json& other) { return Member(other, "name") == name; });
    if (!isTaken && name.is_string()) free.push_back(name.get<std::string>());
  }
  return Pick(free, random);
}

Json PickLook(const Tables& tables, account::LookKind kind, int bodyType, engine::Random& random) {
  std::vector<Json> looks;
  for (const Json& look : Member(tables.cfg, kind.catalogue)) {
    if (Int(look, "gt") == bodyType) looks.push_back(look);
  }
  return Pick(looks, random);
}

// Makes one bullet of all pellets, since a bot hits with all or none. The bullet does only `share` of their damage:
// some of a person's pellets always stray.
void GatherPellets(Json& gun, double share) {
  const int pellets = Int(gun, "num_bullets_per_shot");
  if (pellets <= 1) return;
  gun["damage"] = static_cast<int>(Int(gun, "damage") * pellets * share);
  gun["num_bullets_per_shot"] = 1;
}

Json PickWeapons(const Tables& tables, int level, engine::Random& random) {
  std::vector<int> weapons;
  for (const Json& weapon : Member(tables.cfg, "weapons")) {
    // Bots can't shoot with launchers, whose max_distance is below 1.
    const bool isGun = Text(weapon, "w_type") != "Melee" && Number(weapon, "max_distance") >= 1;
    if (isGun && Int(weapon, "tier") <= level) weapons.push_back(Int(weapon, "id"));
  }
  random.Shuffle(weapons);
  Json carried = Json::array();
  for (std::size_t slot = 0; slot < 2 && !weapons.empty(); ++slot) {
    Json weapon = account::CarriedWeapon(tables, {}, weapons[slot % weapons.size()]);
    for (const char* perk : keys::Perks) weapon[perk] = 0;
    GatherPellets(weapon[keys::WeaponRow], Number(tables.bots, "pelletShare"));
    carried.push_back(std::move(weapon));
  }
  return carried;
}

}  // namespace

Json MakeBot(const Tables& tables, int id, int level, const std::vector<Json>& others, engine::Random& random) {
  const Json* tier = FindBy(Member(tables.cfg, "tiers"), "id", level);
  const std::string name = PickName(tables, others, random);
  const int bodyType = random.Below(2);
  const Json face = PickLook(tables, account::Head, bodyType, random);
  return {{"ID", std::to_string(id)},
          {"team", "none"},
          {"name", name.empty() ? "Bot " + std::to_string(id) : name},
          {"avatar", Int(face, "avatar")},
          {"data", KindFor(tables, level)},
          {"skin",
           {{"sh", Text(face, "sid")},
            {"st", bodyType},
            {"sb", Text(PickLook(tables, account::Body, bodyType, random), "sid")},
            {"shm", Text(PickLook(tables, account::Helmet, bodyType, random), "sid")}}},
          {"weapons", PickWeapons(tables, level, random)},
          {"info", account::Stats(tier ? *tier : tables.Tier(0))}};
}

}  // namespace backend

#include <algorithm>
#include <functional>
#include <regex>
#include <set>

#include "content/make/Catalogue.h"
#include "content/make/Plan.h"

namespace make {

namespace {

// Enough for a fresh opponent of the same level to fall in one or two seconds.
constexpr double LeastDamagePerSecond = 550, MostDamagePerSecond = 1300;

template <class Key> void CheckUnique(const auto& rows, Key key, const char* file, const char* what, Product& faults) {
  std::set<Json> seen;
  for (const auto& row : rows)
    if (const Json value = std::invoke(key, row); !seen.insert(value).second)
      faults.Fault(file, std::string("two rows have the ") + what + " " + value.dump());
}

bool IsNode(const std::vector<Weapon>& weapons, int id, std::size_t upgrades) {
  if (id == 0) return true;
  for (const Weapon& weapon : weapons)
    if (weapon.node && id / 10 == weapon.id && id % 10 <= int(upgrades)) return true;
  return false;
}

const Weapon* Parent(const std::vector<Weapon>& weapons, const Weapon& weapon) {
  for (const Weapon& other : weapons)
    if (other.node && weapon.node && weapon.node->after / 10 == other.id) return &other;
  return nullptr;
}

void CheckGraph(const Catalogue& catalogue, Product& faults) {
  std::map<std::pair<int, int>, std::string> cells;
  for (const Weapon& weapon : catalogue.weapons) {
    if (!weapon.node) continue;
    const std::string where = "catalogue/weapons.json: " + weapon.sid;
    if (!IsNode(catalogue.weapons, weapon.node->after, catalogue.weaponUpgrades.size()))
      faults.Fault(where, "there is no node " + std::to_string(weapon.node->after) +
                              " to come after: a weapon has ten times its id, and its upgrades the numbers behind it");
    const auto [cell, isFree] = cells.try_emplace({weapon.tier, weapon.node->row}, weapon.sid);
    if (!isFree) faults.Fault(where, "stands where " + cell->second + " does in the arsenal");

    std::size_t steps = 0;
    for (const Weapon* above = &weapon; above && steps <= catalogue.weapons.size();
         above = Parent(catalogue.weapons, *above))
      steps++;
    if (steps > catalogue.weapons.size()) faults.Fault(where, "comes after itself: its nodes go in a circle");
  }
}

void CheckBalance(const Weapon& weapon, Product& faults) {
  if (weapon.IsMelee() || weapon.server.at("hit_speed") == 0) return;
  const double perSecond = weapon.server.at("damage").get<double>() *
                           weapon.server.at("num_bullets_per_shot").get<double>() /
                           weapon.server.at("hit_speed").get<double>();
  if (perSecond < LeastDamagePerSecond || perSecond > MostDamagePerSecond)
    faults.Fault("catalogue/weapons.json: " + weapon.sid,
                 "does " + std::to_string(int(perSecond)) + " damage a second; others do between 550 and 1300");
}

// What somebody draws or writes for a row.
void CheckSources(const Catalogue& catalogue, Product& faults) {
  const auto check = [&](const std::string& row, const std::string& path) {
    if (!catalogue.Find(path)) faults.Fault("catalogue/" + row, path + " is missing");
  };
  for (const Weapon& weapon : catalogue.weapons) {
    const std::string row = "weapons.json: " + weapon.sid;
    check(row, "shapes/weapons/" + weapon.sid + ".shape");
    check(row, "sounds/Weapons/" + weapon.sound + ".sound");
    check(row, "motion/hands/" + weapon.hands + ".hands");
    if (weapon.server.at("clip") < 1) faults.Fault("catalogue/" + row, "'clip' is at least 1");
  }
  for (const Look& look : catalogue.looks) {
    if (!look.shape.empty()) check("looks.json: " + look.shape, "shapes/people/" + look.shape + ".shape");
    const auto isIts = [&](const Json& armor) { return armor.at("presetId") == look.ability; };
    if (!look.ability.empty() && std::ranges::none_of(catalogue.abilities.at("armor"), isIts))
      faults.Fault("catalogue/looks.json: " + look.shape,
                   "catalogue/abilities.json has no armor '" + look.ability + "'");
  }
  for (const Json& ability : catalogue.abilities.at("active")) {
    const std::string id = ability.at("presetId");
    const std::string templates = "packed/abilities/Abilities/ActiveAbilities/";
    for (const std::string& path :
         {"pictures/glyphs/" + id + ".svg", templates + "FPS/" + id + ".prefab", templates + "TPS/" + id + ".prefab"})
      check("abilities.json: " + id, path);
  }
}

// What an offer gives is there.
void CheckOffers(const Catalogue& catalogue, Product& faults) {
  for (const Json& offer : catalogue.economy.at("offers"))
    for (const Json& gift : offer.at("gives")) {
      const std::string where = "catalogue/economy.json: " + offer.at("key").get<std::string>(), kind = gift.at(0);
      const auto isIt = [&](const Look& look) { return gift.at(1) == look.part && gift.at(2) == look.number; };
      if (kind == "coin") ReadPrice(gift.at(1).get<std::string>(), where, faults);
      if (kind == "look" && std::ranges::none_of(catalogue.looks, isIt))
        faults.Fault(where, "gives " + gift.dump() + ", which isn't in catalogue/looks.json");
      const std::string paint = kind == "colorwpn" ? gift.at(1) : "1:1";
      if (std::size_t(std::atoi(paint.c_str() + paint.find(':') + 1)) > catalogue.weaponSkins.size())
        faults.Fault(where, "gives paint " + paint + ", but catalogue/weapons.json has fewer skins");
    }
}

void CheckLevels(const Json& levels, Product& faults) {
  int last = -1;
  for (const int exp : levels.at("exp")) {
    if (exp <= last)
      faults.Fault("catalogue/economy.json: levels", "each level needs more experience than the one before");
    last = exp;
  }
}

// A map has a scene that shows no other one, and a battle's is played in some mode.
void CheckMap(const Source& plan, const Catalogue& catalogue, Product& faults) {
  Product others;  // the map's own faults are told by its maker
  const std::string name(plan.Name()), scene = SceneOf(plan, ReadJson(plan, others));
  const std::string path = "resources/Scenes/" + scene + ".scene";
  const Source* document = catalogue.Find(path);
  if (!document) return faults.Fault(plan.path, path + " is missing");
  static const std::regex shown("\"Maps/(\\w+)");
  for (std::sregex_iterator map(document->text.begin(), document->text.end(), shown), end; map != end; ++map)
    if (!map->str(1).starts_with(name)) faults.Fault(path, "shows Maps/" + map->str(1) + " instead of " + name);

  const Source* project = catalogue.Find("project.json");
  if (project && project->text.find('"' + scene + '"') == std::string::npos)
    faults.Fault(plan.path, "its scene isn't in project.json");
  const auto plays = [&](const Json& mode) { return std::ranges::count(mode["maps"], Json(name)) > 0; };
  if (scene.starts_with("BattleScene") && std::ranges::none_of(catalogue.battle.at("modes"), plays))
    faults.Fault(plan.path, "no mode in catalogue/battle.json names it");
}

// Each mode has a map with the marks that it plays with.
void CheckModes(const Catalogue& catalogue, Product& faults) {
  for (const Json& mode : catalogue.battle.at("modes")) {
    const std::string where = "catalogue/battle.json: " + mode.at("gmt").get<std::string>();
    if (mode["maps"].empty()) faults.Fault(where, "has no map");
    for (const std::string map : mode["maps"]) {
      const Source* source = catalogue.Find("maps/" + map + ".plan");
      if (!source) {
        faults.Fault(where, "maps/" + map + ".plan is missing");
        continue;
      }
      Product others;  // the map's own faults are told by its maker
      const std::string path = source->path;
      const Json text = ReadJson(*source, others);
      Plan plan(text, path, others);
      const auto count = [&](char sign) { return int(plan.marks[sign].size()); };
      if (count('B') + count('R') < mode.value("spawns", 0)) faults.Fault(where, map + " has too few spawn points");
      const Json marks = mode.value("marks", Json::object());
      for (const auto& [sign, least] : marks.items())
        if (count(sign[0]) < least) faults.Fault(where, map + " needs " + least.dump() + " '" + sign + "'");
    }
  }
}

}  // namespace

void CheckCatalogue(const Catalogue& catalogue, Product& faults) {
  CheckUnique(catalogue.weapons, &Weapon::id, "catalogue/weapons.json", "id", faults);
  CheckUnique(catalogue.weapons, &Weapon::sid, "catalogue/weapons.json", "sid", faults);
  for (const char* key : {"id", "presetId"}) {
    const auto get = [&](const Json& ability) { return ability.at(key); };
    CheckUnique(catalogue.abilities.at("active"), get, "catalogue/abilities.json", key, faults);
  }
  for (const auto& [list, key] : {std::pair("offers", "key"), std::pair("tasks", "templateId")}) {
    const auto get = [&](const Json& row) { return row.at(key); };
    CheckUnique(catalogue.economy.at(list), get, "catalogue/economy.json", key, faults);
  }
  CheckGraph(catalogue, faults);
  for (const Weapon& weapon : catalogue.weapons) CheckBalance(weapon, faults);
  CheckSources(catalogue, faults);
  CheckOffers(catalogue, faults);
  CheckLevels(catalogue.economy.at("levels"), faults);
  CheckModes(catalogue, faults);
  for (const auto& [path, source] : catalogue.AllSources())
    if (source.EndsWith(".plan")) CheckMap(source, catalogue, faults);
}

}  // namespace make

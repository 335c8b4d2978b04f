#include <algorithm>
#include <functional>
#include <regex>
#include <set>

#include "content/make/Catalogue.h"
#include "content/make/Plan.h"
#include "engine/core/PlainText.h"

namespace make {

namespace {

// Enough for a fresh opponent of the same level to fall in one or two seconds.
constexpr double LeastDamagePerSecond = 550, MostDamagePerSecond = 1300;

// In each pair the first value may not be above the second. "downsights": while the player aims.
constexpr std::pair<const char*, const char*> Ordered[] = {
    {"effective_distance", "max_distance"},
    {"spread_starting_value", "spread_max_value"},
    {"spread_starting_value_downsights", "spread_starting_value"},
    {"spread_step_downsights", "spread_step"},
    {"spread_max_value_downsights", "spread_max_value"},
    {"recoil_min_angle_step_x", "recoil_max_angle_step_x"},
    {"recoil_min_angle_step_y", "recoil_max_angle_step_y"},
    {"recoil_max_angle_step_x", "recoil_max_angle_x"},
    {"recoil_max_angle_step_y", "recoil_max_angle_y"}};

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

void CheckNumbers(const Weapon& weapon, Product& faults) {
  const std::string where = "catalogue/weapons.json: " + weapon.sid;
  const auto value = [&](const char* key) { return weapon.server.at(key).get<double>(); };
  if (value("clip") < 1) faults.Fault(where, "'clip' is at least 1");
  if (value("max_ammo") < -1) faults.Fault(where, "'max_ammo' is -1 where it never ends");
  for (const auto& [less, more] : Ordered)
    if (value(less) > value(more)) faults.Fault(where, std::string("'") + less + "' is above '" + more + "'");
  if (weapon.preset.value("isAimAvailable", false) && weapon.preset.value("aimFOV", 1.0) >= 1)
    faults.Fault(where, "'aimFOV' is below 1: who aims sees farther");
  if (value("hit_speed") <= 0) return faults.Fault(where, "'hit_speed' is above 0");
  const double perSecond = value("damage") * value("num_bullets_per_shot") / value("hit_speed");
  if (!weapon.IsMelee() && (perSecond < LeastDamagePerSecond || perSecond > MostDamagePerSecond))
    faults.Fault(where, "does " + std::to_string(int(perSecond)) + " damage a second; others do between 550 and 1300");
}

// Nothing may need a level that nobody can reach.
void CheckWay(const Catalogue& catalogue, Product& faults) {
  const auto check = [&](const std::string& where, int level) {
    if (level > catalogue.LevelCount()) faults.Fault(where, "nobody reaches level " + std::to_string(level));
  };
  for (const Json& ability : catalogue.abilities.at("active"))
    check("catalogue/abilities.json: " + ability.at("presetId").get<std::string>(), ability.at("level"));
  for (const Weapon& weapon : catalogue.weapons) check("catalogue/weapons.json: " + weapon.sid, weapon.tier);
}

// Each row has the shapes, sounds and pictures that somebody has to make for it.
void CheckSources(const Catalogue& catalogue, Product& faults) {
  const auto check = [&](const std::string& row, const std::string& path) {
    if (!catalogue.Find(path)) faults.Fault("catalogue/" + row, path + " is missing");
  };
  for (const Weapon& weapon : catalogue.weapons) {
    const std::string row = "weapons.json: " + weapon.sid;
    check(row, "shapes/weapons/" + weapon.sid + ".shape");
    check(row, "sounds/Weapons/" + weapon.sound + ".sound");
    check(row, "motion/hands/" + weapon.hands + ".hands");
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

// What one buys or earns must exist: else one would get nothing.
void CheckGift(const Json& gift, const Catalogue& catalogue, const std::string& where, Product& faults) {
  const std::string kind = gift.at(0), value = gift.at(1);
  const int number = engine::ReadNumber<int>(std::string_view(value).substr(value.find(':') + 1)).value_or(0);
  const auto isIt = [&](const Look& look) { return value == look.part && gift.at(2) == look.number; };
  if (kind == "coin") ReadPrice(value, where, faults);
  if (kind == "look" && std::ranges::none_of(catalogue.looks, isIt))
    faults.Fault(where, "gives " + gift.dump() + ", which isn't in catalogue/looks.json");
  if (kind == "colorwpn" && (number < 1 || number > int(catalogue.weaponSkins.size())))
    faults.Fault(where, "gives paint '" + value +
                            "'; catalogue/weapons.json has 1:1 to 1:" + std::to_string(catalogue.weaponSkins.size()));
  if (kind == "premtime" && number < 1) faults.Fault(where, "gives '" + value + "' instead of seconds");
}

void CheckOffer(const Json& offer, const Catalogue& catalogue, Product& faults) {
  const std::string where = "catalogue/economy.json: " + offer.at("key").get<std::string>();
  for (const Json& gift : offer.at("gives")) CheckGift(gift, catalogue, where, faults);
  if (!offer.at("price").get<std::string>().starts_with("h:"))
    faults.Fault(where, "costs " + offer["price"].dump() + "; the market takes 'h:' only, and sells 's:' for it");
  const std::string picture = offer.at("picture");
  if (!catalogue.economy.at("icons").contains(picture) && !catalogue.FindLook(picture))
    faults.Fault(where, "there is no '" + picture + "' among the icons");
}

void CheckPass(const Json& pass, const Catalogue& catalogue, Product& faults) {
  const std::string where = "catalogue/economy.json: pass";
  for (const auto& [step, look] : pass.at("looks").items())
    if (const int number = engine::ReadNumber<int>(step).value_or(0); number < 1 || number > pass.at("steps"))
      faults.Fault(where, "has no step " + step);
  for (const char* track : {"free", "premium"}) CheckGift({"coin", pass.at(track)}, catalogue, where, faults);
  for (const Json& look : pass.at("looks")) CheckGift({"look", look.at(0), look.at(1)}, catalogue, where, faults);
  CheckGift(pass.at("last"), catalogue, where, faults);
}

void CheckTask(const Json& task, const Catalogue& catalogue, Product& faults) {
  const std::string where = "catalogue/economy.json: " + task.at("templateId").get<std::string>();
  CheckGift({"coin", task.at("reward")}, catalogue, where, faults);
  if (!task.at("valueM").is_number() || task["valueM"] < 1) faults.Fault(where, "'valueM' is a number above 0");
}

void CheckEconomy(const Catalogue& catalogue, Product& faults) {
  const auto forEach = [&](const Json& rows, auto check) {
    ForEachRow(rows, "catalogue/economy.json", faults, [&](const Json& row) { check(row, catalogue, faults); });
  };
  forEach(catalogue.economy.at("offers"), CheckOffer);
  forEach(catalogue.economy.at("tasks"), CheckTask);
  forEach(Json::array({catalogue.economy.at("pass")}), CheckPass);
  for (const char* luck : {"win", "premium"})
    if (catalogue.economy.at("rewards").at(luck) < 1)
      faults.Fault("catalogue/economy.json: rewards", "'" + std::string(luck) + "' is at least 1: it never takes away");
}

// Everybody owns a weapon for each of the two slots from the start.
void CheckOwned(const Catalogue& catalogue, Product& faults) {
  const auto isOwned = [](const Weapon& weapon) { return weapon.owned && weapon.node; };
  if (std::ranges::count_if(catalogue.weapons, isOwned) < 2)
    faults.Fault("catalogue/weapons.json", "two weapons of the arsenal are 'owned' from the start");
  const Json& avatars = catalogue.avatars;
  for (const Json& id : avatars.at("owned"))
    if (id >= avatars.at("count")) faults.Fault("catalogue/looks.json", "there is no avatar " + id.dump());
}

void CheckLevels(const Json& levels, Product& faults) {
  int last = -1;
  for (const int exp : levels.at("exp")) {
    if (exp <= last)
      faults.Fault("catalogue/economy.json: levels", "each level needs more experience than the one before");
    last = exp;
  }
  if (levels.at("battle_bucket").size() != levels["exp"].size())
    faults.Fault("catalogue/economy.json: levels", "'battle_bucket' has another number of levels than 'exp'");
  if (!std::ranges::is_sorted(levels["battle_bucket"]))
    faults.Fault("catalogue/economy.json: levels", "a level leads back into a lower division");
  for (const auto& [key, value] : levels.at("first").items())
    if (value <= 0) faults.Fault("catalogue/economy.json: levels", "'" + key + "' is above 0");
  for (const auto& [key, more] : levels.at("each").items())
    if (more < 0) faults.Fault("catalogue/economy.json: levels", "each has less '" + key + "' than the one before");
}

// Each map has a scene, and that scene shows no other map; a battle map is played in some mode, and has a name.
void CheckMap(const Source& plan, const Catalogue& catalogue, Product& faults) {
  Product others;  // the plan's own faults, not told here: MakeMap does that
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
  if (!scene.starts_with("BattleScene")) return;
  if (std::ranges::none_of(catalogue.battle.at("modes"), plays))
    faults.Fault(plan.path, "no mode in catalogue/battle.json names it");
  const Source* texts = catalogue.Find("texts/en.json");
  if (texts && texts->text.find("\"map_" + name + '"') == std::string::npos)
    faults.Fault(texts->path, "there is no text for 'map_" + name + "'");
}

// A harder takedown brings more points, a better bot is better at everything, and a battle lets newcomers in at least
// until half of it is over.
void CheckBattle(const Json& battle, Product& faults) {
  const std::string file = "catalogue/battle.json: ";
  int kill = 0;
  for (const Json& combo : battle.at("combos"))
    if (combo.at("trigger") == "Kill") kill = combo.at("points");
  for (const Json& combo : battle["combos"])
    if (combo.at("group") == "WeaponCombo" && combo["trigger"] != "Suicide" && combo.at("points") < kill)
      faults.Fault(file + combo["trigger"].get<std::string>(), "is worth less than a plain kill");
  for (const Json& combo : battle["combos"])
    for (const Json& other : battle["combos"])
      if (combo.at("group") == other.at("group") &&
          combo.value("countToCombo", 0) > other.value("countToCombo", 1000) &&
          combo.at("points") <= other.at("points"))
        faults.Fault(file + combo["trigger"].get<std::string>(),
                     "needs more than " + other.at("trigger").get<std::string>() + ", and brings no more");

  const Json& bots = battle.at("bots").at("kinds");
  for (std::size_t i = 1; i < bots.size(); ++i)
    for (const char* skill : {"vision_angle", "vision_distance", "chance_probability_hit", "chance_headshot"})
      if (bots[i].at("data").at(skill) < bots[i - 1].at("data").at(skill))
        faults.Fault(file + "bots of level " + bots[i].at("level").dump(),
                     "have less '" + std::string(skill) + "' than those before");

  for (const Json& mode : battle.at("modes"))
    if (mode.at("parameters").at("closing_time") > mode["parameters"].at("match_duration").get<int>() / 2)
      faults.Fault(file + mode.at("gmt").get<std::string>(), "closes before half of it is over");
}

// Each mode has a map, and its maps have the marks that it plays with.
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
      Product others;  // the plan's own faults, not told here: MakeMap does that
      const std::string path = source->path;
      const Json text = ReadJson(*source, others);
      Plan plan(text, path, others);
      const auto count = [&](char sign) { return int(plan.marks[sign].size()); };
      Json marks = mode.value("marks", Json::object());
      marks.update(mode.at("teams") ? Json{{"B", 6}, {"R", 6}} : Json{{"F", 8}});  // where its players begin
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
  CheckUnique(catalogue.battle.at("bots").at("names"), std::identity(), "catalogue/battle.json", "name", faults);
  CheckGraph(catalogue, faults);
  for (const Weapon& weapon : catalogue.weapons) CheckNumbers(weapon, faults);
  CheckWay(catalogue, faults);
  CheckSources(catalogue, faults);
  CheckOwned(catalogue, faults);
  CheckEconomy(catalogue, faults);
  CheckLevels(catalogue.economy.at("levels"), faults);
  CheckBattle(catalogue.battle, faults);
  CheckModes(catalogue, faults);
  for (const auto& [path, source] : catalogue.AllSources())
    if (source.EndsWith(".plan")) CheckMap(source, catalogue, faults);
}

}  // namespace make

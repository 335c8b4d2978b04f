// The files that the meta server reads. Whatever follows from the catalogue alone is worked out here, not there.
#include <cmath>

#include "content/make/Catalogue.h"

namespace make {

namespace {

constexpr std::string_view ItemNames[] = {"coin", "skin", "premtime", "colorwpn", "battlepass", "expwpn", "bps"};
constexpr std::string_view PartNames[] = {"Helmet", "Head", "Body"};  // by their number in a reward

template <std::size_t N> int IndexOf(const std::string_view (&names)[N], std::string_view name) {
  for (std::size_t i = 0; i < N; i++)
    if (names[i] == name) return int(i);
  throw std::invalid_argument("there is no '" + std::string(name) + "'");
}

int NodeOf(const Weapon& weapon) { return 10 * weapon.id; }

// A share of the weapon's own value. Whole numbers that grow are rounded up, so that no upgrade gives nothing.
Json ShareOf(const Json& value, double share) {
  const double change = value.get<double>() * share;
  if (value.is_number_integer() && share > 0) return change > 0 ? int(std::ceil(change - 1e-6)) : 0;
  return std::round(change * 1e4) / 1e4;
}

Json NodeRow(const Weapon& weapon, int id, int after, const Price& price) {
  return {{"id", id},
          {"start", 0},
          {"start_a", {after}},
          {"position", weapon.tier},
          {"position_y", weapon.node->row},
          {"level", weapon.tier},
          {"tier", weapon.tier},
          {"weapon_owner", weapon.id},
          {"upgrade_id", 0},
          {"weapon_id", 0},
          {"icon", ""},
          {"border", ""},
          {"price", price.ToJson()}};
}

Json WeaponRow(const Weapon& weapon) {
  Json row{{"id", weapon.id}, {"sid", weapon.sid}};
  row.update(weapon.server);
  row["price"] = weapon.price.ToJson();
  row["is_unlocked_by_default"] = weapon.owned;
  return row;
}

void AddWeapon(const Weapon& weapon, const Json& upgrades, Json& cfg) {
  cfg["weapons"].push_back(WeaponRow(weapon));
  if (!weapon.node) return;

  Json node = NodeRow(weapon, NodeOf(weapon), weapon.node->after, weapon.price);
  node["weapon_id"] = weapon.id;
  node["icon"] = "weapon";
  cfg["weaponProgress"].push_back(std::move(node));
  for (int id = NodeOf(weapon) + 1; const Json& upgrade : upgrades) {
    const int price = std::max(int(std::round(weapon.price.s * upgrade.at("price").get<double>())), 60 * weapon.tier);
    Json step = NodeRow(weapon, id, id - 1, {.s = price});
    step["upgrade_id"] = id;
    step["icon"] = upgrade.at("icon");
    cfg["weaponProgress"].push_back(std::move(step));

    Json change{{"id", id++}};
    for (const auto& [key, share] : upgrade.at("add").items()) change[key] = ShareOf(weapon.server.at(key), share);
    cfg["weaponUpgrade"].push_back(std::move(change));
  }
}

Json LevelRows(const Json& levels) {
  Json rows = Json::array();
  for (std::size_t i = 0; i < levels.at("exp").size(); i++) {
    Json row{{"id", i + 1},
             {"exp", levels["exp"][i]},
             {"battle_bucket", levels.at("battle_bucket").at(i)},
             {"req_weapon", 0}};  // no weapon is needed for a level: experience brings it, and it opens weapons
    for (const auto& [key, first] : levels.at("first").items())
      row[key] = first.get<int>() + int(i) * levels.at("each").value(key, 0);
    rows.push_back(std::move(row));
  }
  return rows;
}

Json MakeConfig(const Catalogue& catalogue) {
  Json cfg{{"userNameMaxLength", catalogue.economy.at("userNameMaxLength")}};
  cfg["weaponProgress"].push_back(NodeRow({.node = Weapon::Node{}}, 0, 0, {}));
  cfg["weaponProgress"][0]["start_a"].clear();  // the root comes after nothing
  for (const Weapon& weapon : catalogue.weapons) AddWeapon(weapon, catalogue.weaponUpgrades, cfg);
  cfg["tiers"] = LevelRows(catalogue.economy.at("levels"));
  for (int id = 1; const Json& skin : catalogue.weaponSkins)
    cfg["weaponSkin"].push_back({{"id", id++}, {"sid", skin.at("skinId")}, {"rang", 0}});
  for (const Look& look : catalogue.looks) {
    const std::string list = look.part == "Head" ? "skin_head" : look.part == "Body" ? "skin_body" : "skin_items";
    for (const bool female : {false, true}) {
      Json& row = cfg[list].emplace_back(Json{{"id", look.Id(female)}, {"sid", look.Sid(female)}, {"gt", int(female)}});
      if (look.part == "Head") row["avatar"] = look.portraits.at(female);
    }
  }
  for (int i = 0; i < catalogue.avatars.at("count"); i++)
    cfg["skin_avatar"].push_back({{"id", i}, {"sid", std::to_string(i)}, {"gt", 0}});
  return cfg;
}

Json MakeAbilities(const Catalogue& catalogue) {
  Json list = Json::array();
  for (const Json& ability : catalogue.abilities.at("active")) {
    Json params{{"id", ability.at("id")}};
    params.update(ability.at("params"));
    list.push_back({{"id", ability["id"]},
                    {"sid", ability.at("presetId")},
                    {"icon", ability["presetId"]},
                    {"level", ability.at("level")},
                    {"params", std::move(params)}});
  }
  return {{"ab", std::move(list)}};
}

// `gift` is ["coin", "s:100"], and a third value if its picture isn't the usual one. A look is given for both body
// types.
void AddItem(const Json& gift, Json& items) {
  const std::string type = gift.at(0);
  const auto add = [&](std::string_view item, const std::string& value, const std::string& icon) {
    items.push_back({{"id", items.size() + 1},
                     {"icon", icon},
                     {"name", ""},
                     {"desc", ""},
                     {"type_id", IndexOf(ItemNames, item)},
                     {"value", value}});
  };
  if (type != "look") {
    const std::string value = gift.at(1), usual = value.starts_with("h:") ? "hard_s" : type;
    return add(type, value, gift.size() > 2 ? gift[2].get<std::string>() : usual);
  }
  const std::string part = gift.at(1);
  const Look look{.part = part, .number = gift.at(2)};
  for (const bool female : {false, true})
    add("skin", std::to_string(look.Id(female)) + ":" + std::to_string(IndexOf(PartNames, part)),
        part + std::to_string(look.number));
}

Json Bucket(int id, const Json& gifts, const std::string& title = "", const std::string& text = "") {
  Json items = Json::array();
  for (const Json& gift : gifts) AddItem(gift, items);
  return {{"id", id}, {"icon", ""}, {"name", title}, {"desc", text}, {"isauto", false}, {"items", std::move(items)}};
}

Json MakeStore(const Catalogue& catalogue, Product& faults) {
  Json items = Json::array();
  ForEachRow(catalogue.economy.at("offers"), "catalogue/economy.json", faults, [&](const Json& offer) {
    const std::string key = offer.at("key");
    const std::string price = offer.at("price");
    Json bucket = Bucket(int(items.size()) + 1, offer.at("gives"), offer.at("title"), offer.at("text"));
    bucket["icon"] = offer.at("picture");
    const Json style{{"e",
                      {{{"p", 0}, {"t", 0}, {"s", 264}, {"r", 0}, {"v", offer.at("picture")}},
                       {{"p", 1}, {"t", 1}, {"s", 50}, {"r", 0}, {"v", price.substr(price.find(':') + 1)}}}}};
    items.push_back({{"cdh_key", key},
                     {"google_key", ""},
                     {"apple_key", ""},
                     {"bucket", std::move(bucket)},
                     {"price", ReadPrice(price, "catalogue/economy.json: " + key, faults).ToJson()},
                     {"tier", 0},
                     {"cat", offer.at("category")},
                     {"time", offer.value("seconds", 0)},
                     {"style", style.dump()}});
  });
  return {{"items", std::move(items)}};
}

Json MakePass(const Json& pass) {
  Json steps = Json::array();
  const int count = pass.at("steps");
  for (int i = 1; i <= count; i++) {
    const auto amount = [&](const char* track) {  // "s:100" grows by as much with each step: 100, 200, 300 …
      const std::string text = pass.at(track);
      return text.substr(0, 2) + std::to_string(std::stoi(text.substr(2)) * (text[0] == 's' ? i : 1));
    };
    Json gift{"coin", amount("free")};
    if (const auto look = pass.at("looks").find(std::to_string(i)); look != pass["looks"].end())
      gift = {"look", look->at(0), look->at(1)};
    const Json premium = i == count ? pass.at("last") : Json{"coin", amount("premium")};
    steps.push_back({{"step", i - 1},
                     {"scoreNeed", pass.at("scoreNeed").get<int>() * i},
                     {"score", 0},
                     {"reward", Bucket(100 + i, Json::array({gift}))},
                     {"collected", false},
                     {"premReward", Bucket(200 + i, Json::array({premium}))},
                     {"premCollected", false}});
  }
  return {{"uid", pass.at("uid")}, {"endTime", pass.at("endTime")}, {"steps", std::move(steps)}};
}

Json MakeTasks(const Json& tasks) {
  Json list = Json::array();
  for (Json task : tasks) {
    task["reward"] = Bucket(300 + int(list.size()), Json::array({Json{"coin", task.at("reward")}}));
    list.push_back(std::move(task));
  }
  return list;
}

// Everybody owns the plain looks, and all faces: who one is isn't for sale.
Json OwnedLooks(const Catalogue& catalogue, std::string_view part, bool everything) {
  Json ids = Json::array();
  for (const Look& look : catalogue.looks)
    if (look.part == part && (everything || part == "Head" || look.number == 1))
      for (const bool female : {false, true}) ids.push_back(look.Id(female));
  return ids;
}

Json CarriedWeapon(const Weapon& weapon) {
  return {{"i", weapon.id}, {"d", WeaponRow(weapon)}, {"e", 0}, {"s", "Default"}, {"m0", 0}, {"m1", 0}, {"m2", 0}};
}

void GiveWeapons(const Catalogue& catalogue, bool everything, Json& profile) {
  profile["pp"] = {{{"pid", 0}, {"s", 1}, {"t", 1}}};  // the root of the graph: without it nothing could be bought
  profile["wl"] = Json::array();
  const int steps = everything ? int(catalogue.weaponUpgrades.size()) : 0;
  std::vector<const Weapon*> carried;
  for (const Weapon& weapon : catalogue.weapons) {
    if (!weapon.node || !(weapon.owned || everything)) continue;
    profile["wl"].push_back({{"i", weapon.id}, {"e", 0}, {"s", "Default"}});
    for (int step = 0; step <= steps; step++)
      profile["pp"].push_back({{"pid", NodeOf(weapon) + step}, {"s", 1}, {"t", 1}});
    if (weapon.owned) carried.push_back(&weapon);
  }
  profile["w0"] = CarriedWeapon(*carried.at(0));
  profile["w1"] = CarriedWeapon(*carried.at(1));
}

Json MakeAccount(const Catalogue& catalogue, const Json& row) {
  const bool everything = row.value("everything", false);
  const int level = row.value("level", 1);
  const Json tier = LevelRows(catalogue.economy.at("levels")).at(std::size_t(level - 1));
  Json profile = catalogue.economy.at("profile");
  profile["pbi"]["n"] = row.at("name");
  profile["pbi"]["ts"] = row.at("tutorial");
  profile["m"] = {{"e", tier.at("exp")}, {"s", row.at("soft")}, {"h", row.at("hard")}};
  GiveWeapons(catalogue, everything, profile);
  Json& info =
      profile["di"] = {{"level", level}, {"tier", level}, {"battleEffectiveVisual", tier.at("soft_reward_effective")}};
  for (const char* key : {"health", "armor", "melee_attack", "regeneration"}) info[key] = tier.at(key);
  info["sk_body"] = OwnedLooks(catalogue, "Body", everything);
  info["sk_head"] = OwnedLooks(catalogue, "Head", everything);
  info["sk_items"] = OwnedLooks(catalogue, "Helmet", everything);
  info["sk_wpns"] = Json::array({1});
  for (int id = 2; everything && id <= int(catalogue.weaponSkins.size()); id++) info["sk_wpns"].push_back(id);
  info["sk_avatar"] = catalogue.avatars.at("owned");
  if (everything) info["sk_avatar"].clear();
  for (int id = 0; everything && id < catalogue.avatars.at("count"); id++) info["sk_avatar"].push_back(id);
  profile["ifi"] = row.value("new", false);
  profile["adm"] = row.value("adm", 0);
  return profile;
}

Json MakeModes(const Json& battle) {
  Json rows = Json::array();
  for (const Json& mode : battle.at("modes")) {
    Json scenes = Json::array();
    for (const std::string map : mode.at("maps")) scenes.push_back("BattleScene_" + map);
    const bool ordinary = !mode.value("forDevelopers", false);
    const Json& parameters = mode.at("parameters");
    const int heads =
        ordinary ? battle.at("people").at("heads").get<int>() : 1 + parameters.at("bots_count").get<int>();
    rows.push_back({{"gmt", mode.at("gmt")},
                    {"scenes", std::move(scenes)},
                    {"ordinary", ordinary},
                    {"forPeople", mode.value("forPeople", false)},
                    {"teams", mode.at("teams")},
                    {"heads", heads},
                    {"cfg",
                     {{"scene", ""},
                      {"max_player", std::to_string(battle.at("people").at("most").get<int>())},
                      {"bots", ordinary},
                      {"parameters", parameters}}}});
  }
  return rows;
}

}  // namespace

void MakeServerData(const Catalogue& catalogue, Product& product) {
  product.Meta("cfg", MakeConfig(catalogue));
  product.Meta("ability", MakeAbilities(catalogue));
  product.Meta("prem_store", MakeStore(catalogue, product));
  product.Meta("battle_pass", MakePass(catalogue.economy.at("pass")));
  product.Meta("daily_quest", MakeTasks(catalogue.economy.at("tasks")));
  product.Meta("rewards", catalogue.economy.at("rewards"));
  Json accounts;
  for (const auto& [name, row] : catalogue.economy.at("accounts").items())
    Guarded("catalogue/economy.json: " + name, product, [&] { accounts[name] = MakeAccount(catalogue, row); });
  product.Meta("accounts", accounts);
  product.Meta("modes", MakeModes(catalogue.battle));
  product.Meta("bots", catalogue.battle.at("bots"));
}

}  // namespace make

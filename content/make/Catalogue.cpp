#include "content/make/Catalogue.h"

#include <algorithm>

#include "engine/core/PlainText.h"

namespace make {

namespace {

constexpr std::string_view WeaponsFile = "catalogue/weapons.json";

// `over` laid on `base`. A member that `base` lacks is a fault, and so is anything but a number in place of a number.
Json Overlaid(Json base, const Json& over, const std::string& where, Product& faults) {
  for (const auto& [key, value] : over.items()) {
    if (!base.contains(key)) faults.Fault(where, "no value is called '" + key + "'");
    if (base[key].is_number() && !value.is_number())
      faults.Fault(where, "'" + key + "' is a number, without quotes: not " + value.dump());
    else
      base[key] = value;
  }
  return base;
}

// Makes a fault of each row that lacks one of the `needed` values, and drops it: later code needn't check for them.
void KeepWhole(Json& rows, std::string_view file, const std::string& needed, Product& faults) {
  Json whole = Json::array();
  ForEachRow(rows, file, faults, [&](const Json& row) {
    for (const std::string& key : WordsIn(needed)) static_cast<void>(row.at(key));
    whole.push_back(row);
  });
  rows = std::move(whole);
}

std::array<int, 2> ReadPortraits(const Json& head, Product& faults) {
  const Json portraits = head.value("portraits", Json());
  if (portraits.size() == 2) return portraits;
  faults.Fault("catalogue/looks.json: " + head.value("shape", "Head"), "portraits are two avatars: a man, a woman");
  return {};
}

}  // namespace

Json Price::ToJson() const { return {{"we", 0}, {"e", e}, {"s", s}, {"h", h}}; }

Price ReadPrice(std::string_view text, std::string_view where, Product& faults) {
  Price price;
  const std::pair<std::string_view, int*> coins[] = {{"e:", &price.e}, {"s:", &price.s}, {"h:", &price.h}};
  while (!text.empty()) {
    const std::string_view part = text.substr(0, text.find(','));
    text.remove_prefix(std::min(text.size(), part.size() + 1));
    const auto coin = std::ranges::find_if(coins, [&](const auto& known) { return part.starts_with(known.first); });
    const auto amount = coin == std::end(coins) ? std::nullopt : engine::ReadNumber<int>(part.substr(2));
    if (amount)
      *coin->second = *amount;
    else
      faults.Fault(where, "'" + std::string(part) + "' is no price; write s:100, h:5 or e:20");
  }
  return price;
}

std::string Look::Sid(bool female) const { return part + (female ? "F" : "M") + std::to_string(number); }

std::string Look::Icon(bool female) const {
  return "Icons/Looks/" + (shape.empty() ? "Head1" : shape) + (female ? "F" : "");
}

int Look::Id(bool female) const { return female ? 100 + number : number; }

Catalogue::Catalogue(const Sources& sources, Product& faults) : m_sources(sources) {
  const Json palette = Read("shapes/palette.json", faults), people = Read("motion/human.skeleton", faults);
  for (const auto& [name, color] : palette.items()) m_palette[name] = ColorOf(color.get<std::string>());

  for (const Json& row : people.at("bones")) skeleton.push_back({row.at(0), row.at(1), ToVec3(row.at(2))});

  abilities = Read("catalogue/abilities.json", faults);
  economy = Read("catalogue/economy.json", faults);
  battle = Read("catalogue/battle.json", faults);
  KeepWhole(abilities.at("active"), "catalogue/abilities.json", "id presetId kind title text level", faults);
  KeepWhole(abilities.at("armor"), "catalogue/abilities.json", "presetId type floatParameter", faults);
  KeepWhole(economy.at("offers"), "catalogue/economy.json", "key category title text gives price picture", faults);
  KeepWhole(battle.at("modes"), "catalogue/battle.json", "gmt title teams maps parameters", faults);
  KeepWhole(battle.at("combos"), "catalogue/battle.json", "trigger group points", faults);
  for (Json& mode : battle["modes"]) {
    const std::string where = "catalogue/battle.json: " + mode.at("gmt").get<std::string>();
    mode["parameters"] = Overlaid(battle.at("common"), mode.at("parameters"), where, faults);
  }
  for (Json& ability : abilities["active"]) {
    const std::string where = "catalogue/abilities.json: " + ability.at("presetId").get<std::string>();
    const Json own = ability.value("params", Json::object());
    ability["params"] = Overlaid(abilities.at("common").at("params"), own, where, faults);
  }
  ReadWeapons(Read(WeaponsFile, faults), faults);
  ReadLooks(Read("catalogue/looks.json", faults), faults);
}

void Catalogue::ReadWeapons(const Json& file, Product& faults) {
  if (file.is_null()) return;
  weaponUpgrades = file.at("upgrades");
  weaponSkins = file.at("skins");
  const Json& common = file.at("common");
  Json values = common.at("server");
  values["tier"] = 0;
  values["w_type"] = "";
  for (const Json& upgrade : weaponUpgrades)
    Overlaid(values, upgrade.at("add"), std::string(WeaponsFile) + ": upgrades", faults);

  ForEachRow(file.at("weapons"), WeaponsFile, faults, [&](const Json& row) {
    Weapon weapon{.id = row.at("id"), .sid = row.at("sid"), .title = row.at("title"), .family = row.at("family")};
    const std::string where = std::string(WeaponsFile) + ": " + weapon.sid;
    const auto family = file.at("families").find(weapon.family);
    if (family == file.at("families").end()) {
      faults.Fault(where, "there is no family '" + weapon.family + "'");
      return;
    }
    weapon.gun = row.value("gun", family->at("gun").get<std::string>());
    weapon.hands = row.value("hands", family->at("hands").get<std::string>());
    weapon.sound = row.value("sound", family->at("sound").get<std::string>());
    weapon.fire = family->value("fire", "Fire");
    weapon.model = common.at("model");
    weapon.model.update(row.value("model", Json::object()));
    weapon.components = row.value("components", Json::object());
    weapon.others = row.value("others", Json::object());
    weapon.glows = row.value("glows", "");
    weapon.drum = row.value("drum", "");
    weapon.perks = row.value("perks", Json::array());
    weapon.price = ReadPrice(row.value("price", ""), where, faults);
    weapon.owned = row.value("owned", false);
    if (row.contains("node")) weapon.node = {.row = row["node"].at("row"), .after = row["node"].at("after")};
    weapon.server = Overlaid(Overlaid(values, family->at("server"), where, faults), row.at("server"), where, faults);
    weapon.tier = weapon.server.at("tier");
    weapon.preset = common.at("preset");
    if (!weapon.IsMelee()) weapon.preset.update(common.at("gun"));
    weapon.preset.update(family->value("preset", Json::object()));
    weapon.preset.update(row.value("preset", Json::object()));
    weapons.push_back(std::move(weapon));
  });
}

void Catalogue::ReadLooks(const Json& file, Product& faults) {
  if (file.is_null()) return;
  avatars = file.at("avatars");
  avatars["count"] = Read("pictures/avatars.json", faults).size();
  for (const auto& [part, rows] : file.at("parts").items()) {
    int number = 1;
    ForEachRow(rows, "catalogue/looks.json", faults, [&, part = part](const Json& row) {
      const std::string skin = row.value("skin", "bone");
      const auto color = FindColor(skin);
      if (!color) faults.Fault("catalogue/looks.json: " + part, "there is no colour '" + skin + "'");
      Look look{.part = part,
                .number = number++,
                .shape = row.value("shape", ""),
                .ability = row.value("ability", ""),
                .substitutesHead = row.value("substitutesHead", false),
                .skin = color.value_or(engine::Color())};
      if (part == "Head") look.portraits = ReadPortraits(row, faults);
      looks.push_back(std::move(look));
    });
  }
}

const Weapon* Catalogue::FindWeapon(std::string_view sid) const {
  const auto found = std::ranges::find(weapons, sid, &Weapon::sid);
  return found == weapons.end() ? nullptr : &*found;
}

const Look* Catalogue::FindLook(std::string_view shape) const {
  const auto found = std::ranges::find(looks, shape, &Look::shape);
  return found == looks.end() ? nullptr : &*found;
}

int Catalogue::LevelCount() const { return int(economy.at("levels").at("exp").size()); }

std::optional<engine::Color> Catalogue::FindColor(std::string_view name) const {
  if (const auto found = m_palette.find(name); found != m_palette.end()) return found->second;
  return engine::ReadColor(name);
}

engine::Color Catalogue::ColorOf(std::string_view name) const {
  const auto color = FindColor(name);
  if (!color) throw std::invalid_argument("there is no colour '" + std::string(name) + "'");
  return *color;
}

const Source* Catalogue::Find(std::string_view path) const {
  const auto found = m_sources.find(path);
  return found == m_sources.end() ? nullptr : &found->second;
}

Json Catalogue::Read(std::string_view path, Product& faults) const {
  if (const Source* source = Find(path)) return ReadJson(*source, faults);
  faults.Fault(path, "is missing");
  return nullptr;
}

}  // namespace make

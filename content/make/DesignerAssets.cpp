// The client's side of the catalogue: assets that the game loads by path or that templates refer to.
#include "content/make/Shape.h"

namespace make {

namespace {

Json ToJson(const engine::Color& color) { return {color.r, color.g, color.b, color.a}; }

Json SpreadOf(const Json& server) {
  return {{"showCrosshair", server.at("show_crosshair")},
          {"startingValue", server.at("spread_starting_value")},
          {"step", server.at("spread_step")},
          {"cooldown", server.at("spread_cooldown")},
          {"maxValue", server.at("spread_max_value")},
          {"moveModifier", server.at("move_modifier")},
          {"fallModifier", server.at("fall_modifier")},
          {"startingValueDownsights", server.at("spread_starting_value_downsights")},
          {"stepDownsights", server.at("spread_step_downsights")},
          {"maxValueDownsights", server.at("spread_max_value_downsights")}};
}

void MakeSkinContainer(const std::string& path, const Json& weaponSkins, Product& product) {
  Json skins{{"skinCollection", "Weapons/WeaponShare/WeaponSkinCollection"}, {"globalSkins", Json::array()}};
  for (const Json& skin : weaponSkins) {
    const bool hasPattern = skin.contains("patternScale");
    skins["globalSkins"].push_back(hasPattern ? Json{{"patternScale", skin["patternScale"]}} : Json::object());
  }
  product.Asset(path, "WeaponSkinContainer", std::move(skins));
}

void MakePerks(const std::string& path, const Json& perks, Product& product) {
  Json stored = Json::array();
  for (Json perk : perks) {
    const std::string kind = perk.at("kind");
    perk.erase("kind");
    stored.push_back({{"type", "Weapons.AbilitySystem." + kind}, {"json", WriteJson(perk)}});
  }
  product.Asset(path, "WeaponAbilityCollection", {{"abilitiesJsonCollection", std::move(stored)}});
}

// Puts a weapon's grip, not the origin of its shape, into the hand of somebody who shows it.
Json InHand(const Shape& shape) {
  const Json offset{ToList(-PointOf(shape.points, "grip")), {0, 0, 0}};
  return Json::array({offset, offset});  // men, women
}

void MakeWeaponPreset(const Weapon& weapon, const Catalogue& catalogue, Product& product) {
  const std::string path = "Weapons/" + weapon.sid + "/" + weapon.sid;
  MakeSkinContainer(path + "_Skins", catalogue.weaponSkins, product);

  const Shape shape = BuildShape("shapes/weapons/" + weapon.sid + ".shape", catalogue, product);
  Json fields{{"prefabName", weapon.sid}};
  fields.update(weapon.preset);
  fields["_presentationPosition"] = {0, 0, -shape.mesh.bounds.Middle().z};  // so its middle is the stage's middle
  fields["_renderingOffsets"]["_inventoryViewOffsets"] = InHand(shape);
  fields["skinContainer"] = path + "_Skins";
  if (weapon.IsMelee()) {
    fields["damage"] = weapon.server.at("damage");
    fields["_animatorController"] = "Motion/Hands/" + weapon.sid;
    return product.Asset(path, "MeleeWeaponContainer", std::move(fields));
  }
  if (!weapon.perks.empty()) {
    MakePerks(path + "_Perks", weapon.perks, product);
    fields["abilitiesContainer"] = path + "_Perks";
  }
  fields["presetId"] = weapon.sid;
  fields["type"] = weapon.server.at("w_type");
  fields["tier"] = weapon.tier;
  fields["power"] = weapon.server.at("damage");
  fields["shootMoveColldown"] = weapon.server.at("shoot_move_colldown");
  fields["_spreadSettings"] = SpreadOf(weapon.server);
  product.Asset(path, "WeaponContainer", std::move(fields));
}

void MakeWeaponSkins(const Catalogue& catalogue, Product& product) {
  Json skins = Json::array();
  ForEachRow(catalogue.weaponSkins, "catalogue/weapons.json", product, [&](Json skin) {
    for (const char* key : {"skinColor", "skinColorSecondary"})
      if (skin.contains(key)) skin[key] = ToJson(catalogue.ColorOf(skin[key].get<std::string>()));
    skins.push_back(std::move(skin));
  });
  product.Asset("Weapons/WeaponShare/WeaponSkinCollection", "WeaponSkinCollection", {{"skinsData", std::move(skins)}});
}

void MakeWeaponPictures(const Catalogue& catalogue, Product& product) {
  Json rows = Json::array();
  for (const Weapon& weapon : catalogue.weapons)
    rows.push_back({{"ResourceName", weapon.sid},
                    {"Title", weapon.title},
                    {"Sprite", "Icons/Weapons/" + weapon.sid},
                    {"SpriteName", "Icons/Titles/" + weapon.sid}});
  product.Asset("Weapons/WeaponsPreviewPreset/WeaponsPreviewPreset", "WeaponsPreviewContainer",
                {{"_weaponsPrevie", std::move(rows)}});
}

constexpr const char* AbilitySkins = "Weapons/WeaponShare/AbilitySkins";  // for all abilities held like a weapon

void MakeAbility(const Json& row, const Json& common, Product& product) {
  const std::string id = row.at("presetId");
  Json fields{{"presetId", id},
              {"abilityType", row.at("kind")},
              {"displayName", row.at("title")},
              {"description", row.at("text")},
              {"iconName", id},
              {"_cardSpriteName", id}};
  if (row.value("thrown", false)) fields.update(common.at("thrown"));
  if (row.contains("object")) {
    fields.update(common.at("held"));
    fields["prefabName"] = "Abilities/Objects/" + row["object"].get<std::string>();
    fields["skinContainer"] = AbilitySkins;
  }
  fields.update(row.value("preset", Json::object()));
  product.Asset("Abilities/ActiveAbilityPresets/" + id, row.value("class", "ActiveAbility"), std::move(fields));
}

void MakeAbilities(const Json& abilities, Product& product) {
  for (const Json& row : abilities.at("active")) MakeAbility(row, abilities.at("common"), product);
  ForEachRow(abilities.at("armor"), "catalogue/abilities.json", product, [&](const Json& row) {
    Json fields{{"presetId", row.at("presetId")}, {"type", row.at("type")}};
    for (std::size_t i = 0; i < 3; i++)
      fields["_floatParameter" + std::to_string(i + 1)] = row.at("floatParameter").at(i);
    product.Asset("Abilities/ArmorAbilityPresets/" + row.at("presetId").get<std::string>(), "ArmorAbility",
                  std::move(fields));
  });
}

void AddLook(const Look& look, bool female, Json& wardrobe) {
  const std::string sid = look.Sid(female);
  const std::string model = look.shape.empty() ? "" : "People/Parts/" + sid;
  Json entry{{"_id", sid}, {"_icon", look.Icon(female)}};
  if (look.part == "Head") {
    entry["m_HeadObjectPath"] = model;
    entry["m_BodyColorProvider"] = ToJson(look.skin);
    entry["avatar"] = look.portraits.at(female);
    wardrobe["m_HeadCollection"].push_back(std::move(entry));
  } else if (look.part == "Body") {
    entry["_bodyPath"] = model;
    entry["_firstPersonBodyPath"] = "People/Arms/" + sid;
    entry["m_AbilityPresetId"] = look.ability;
    wardrobe["_bodyCollection"].push_back(std::move(entry));
  } else {
    entry["m_HelmetObjectPath"] = model;
    entry["_isSubstituteHead"] = look.substitutesHead;
    entry["m_AbilityPresetId"] = look.ability;
    wardrobe["m_HelmetCollection"].push_back(std::move(entry));
  }
}

void MakeWardrobes(const Catalogue& catalogue, Product& product) {
  for (const bool female : {false, true}) {
    const std::string sex = female ? "F" : "M";
    Json wardrobe{
        {"_defaultSkin",
         {{"shm", "Helmet" + sex + "1"}, {"sh", "Head" + sex + "1"}, {"sb", "Body" + sex + "1"}, {"st", int(female)}}},
        {"bodyType", female ? "HumanFemale" : "HumanMale"},
        {"skeletonPath", "People/Skeleton" + sex}};
    for (const Look& look : catalogue.looks) AddLook(look, female, wardrobe);
    product.Asset("Data/PlayerSkinContainer/" + std::string(female ? "Female" : "Male"), "PlayerSkinContainer",
                  std::move(wardrobe));
  }
}

Json Numbered(const std::string& path, int first, int last) {
  Json list = Json::array();
  for (int i = first; i <= last; i++) list.push_back(path + std::to_string(i));
  return list;
}

void MakePictureLists(const Catalogue& catalogue, Product& product) {
  product.Asset("Data/AvatarContainer", "AvatarContainer",
                {{"m_Avatars", Numbered("Icons/Avatars/Avatar", 0, catalogue.avatars.at("count").get<int>() - 1)}});
  Json divisions = Json::array();
  while (divisions.size() < catalogue.economy.at("divisions").get<std::size_t>()) {
    const std::string number = std::to_string(divisions.size() + 1);
    divisions.push_back({{"_id", divisions.size() + 1},
                         {"_sprite", "Icons/Divisions/Division" + number},
                         {"_backGround", "Icons/Divisions/Division" + number}});
  }
  product.Asset("Data/LevelIconsContainer", "LevelIconsContainer",
                {{"_levelBackgroundSprite", "Icons/Levels/Back"},
                 {"_levelSprites", Numbered("Icons/Levels/Level", 1, catalogue.LevelCount())},
                 {"_divisionSprites", std::move(divisions)}});
}

// The pictures that the server's data name.
void MakeServerIcons(const Catalogue& catalogue, Product& product) {
  Json icons = Json::array();
  for (const auto& [id, picture] : catalogue.economy.at("icons").items())
    icons.push_back({{"id", id}, {"icon", "Gui/Art/" + picture.get<std::string>()}});
  for (const Look& look : catalogue.looks)
    if (!look.shape.empty()) icons.push_back({{"id", look.shape}, {"icon", look.Icon(false)}});
  product.Asset("icons/IconsContainer", "IconsContainer", {{"_icons", std::move(icons)}});
}

// A row without these keys. All others go to the game, also new ones: check-content tells what the game doesn't know.
Json Without(std::initializer_list<const char*> keys, Json row) {
  for (const char* key : keys) row.erase(key);
  return row;
}

void MakeCombos(const Json& battle, Product& product) {
  Json combos = Json::array();
  std::map<std::string, int> places;  // rows so far, by group
  for (const Json& row : battle.at("combos")) {
    const std::string group = row.at("group");
    Json combo = Without({"group", "points"}, row);
    combo["name"] = "combo_" + row.at("trigger").get<std::string>();
    combo["globalTypes"] = {{{"type", group}, {"prio", places[group]++}}};
    combo["addedPoints"] = row.at("points");
    combos.push_back(std::move(combo));
  }
  Json groups = Json::array();
  for (const Json& group : battle.at("groups")) groups.push_back({{"type", group}, {"priorityShow", groups.size()}});
  product.Asset("Data/ComboContainer", "ComboContainer",
                {{"combos", std::move(combos)}, {"globalTypes", std::move(groups)}, {"flarePriority", 1}});
}

void MakeModes(const Json& battle, Product& product) {
  std::map<std::string, Json> modesOfMap;
  Json modes = Json::array();
  for (const Json& mode : battle.at("modes")) {
    for (const std::string map : mode.at("maps")) modesOfMap[map].push_back(mode.at("gmt"));
    Json known = Without({"gmt", "maps", "marks", "forPeople"}, mode);
    known["type"] = mode["gmt"];
    known["forDevelopers"] = mode.value("forDevelopers", false);
    modes.push_back(std::move(known));
  }
  product.Asset("Data/GameModes", "GameModesContainer", {{"modes", std::move(modes)}});
  Json maps = Json::array();
  for (const auto& [map, modes] : modesOfMap)
    maps.push_back({{"nameMap", "map_" + map}, {"projectScene", "BattleScene_" + map}, {"avaliableModes", modes}});
  product.Asset("Data/MapInfoContainer", "MapInfoContainer",
                {{"defaultMapName", maps.at(0).at("projectScene")}, {"maps", std::move(maps)}});
}

}  // namespace

void MakeDesignerAssets(const Catalogue& catalogue, Product& product) {
  for (const Weapon& weapon : catalogue.weapons) MakeWeaponPreset(weapon, catalogue, product);
  MakeWeaponSkins(catalogue, product);
  MakeWeaponPictures(catalogue, product);
  MakeSkinContainer(AbilitySkins, catalogue.weaponSkins, product);
  MakeAbilities(catalogue.abilities, product);
  MakeWardrobes(catalogue, product);
  MakePictureLists(catalogue, product);
  MakeServerIcons(catalogue, product);
  MakeCombos(catalogue.battle, product);
  MakeModes(catalogue.battle, product);
  Json bots = catalogue.battle.at("bots").at("kinds").at(0).at("data");
  bots["UseBotsPreset"] = false;
  product.Asset("Data/BotsConfigContainer", "BotsConfigContainer", std::move(bots));
}

}  // namespace make

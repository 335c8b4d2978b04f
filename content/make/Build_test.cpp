#include "content/make/Build.h"

#include <gmock/gmock.h>

#include <array>
#include <cmath>
#include <cstdlib>
#include <ctime>
#include <map>
#include <regex>
#include <set>
#include <span>
#include <sstream>

#include "content/make/Plan.h"
#include "content/make/Summary.h"
#include "engine/audio/Wav.h"
#include "engine/render/Mesh.h"
#include "engine/testing/Stored.h"

namespace make {

namespace {

void Replace(Sources& sources, const std::string& path, std::string_view what, std::string_view by) {
  std::string& text = sources.at(path).text;
  const std::size_t at = text.find(what);
  ASSERT_NE(at, text.npos) << path << " has no " << what;
  text.replace(at, what.size(), by);
}

// Each edge lies between two triangles, and all of them face outwards.
bool IsClosed(const engine::MeshData& mesh) {
  using Place = std::array<long, 3>;
  const auto at = [&](std::size_t corner) { return mesh.vertices[mesh.indices[corner]].position; };
  const auto round = [](engine::Vec3 p) {
    return Place{std::lround(p.x * 1e4f), std::lround(p.y * 1e4f), std::lround(p.z * 1e4f)};
  };
  std::map<std::pair<Place, Place>, int> edges;
  float volume = 0;
  for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
    volume += glm::dot(at(i), glm::cross(at(i + 1), at(i + 2)));
    for (std::size_t k = 0; k < 3; ++k) {
      const Place a = round(at(i + k)), b = round(at(i + (k + 1) % 3));
      if (a != b) edges[std::minmax(a, b)] += a < b ? 1 : -1;
    }
  }
  return volume > 0 && std::ranges::all_of(edges, [](const auto& edge) { return edge.second == 0; });
}

std::vector<std::string> FindDamagedShapes(const Product& product) {
  const std::set<std::string> sheets{"resources/Meshes/Grid.mesh", "resources/Meshes/Screen.mesh"};
  std::vector<std::string> damaged;
  for (const auto& [path, bytes] : product.files) {
    const bool isOfMap = path.starts_with("resources/Shapes/Maps/");  // maps are cut into open pieces
    if (!path.ends_with(".mesh") || isOfMap || sheets.contains(path)) continue;
    if (!IsClosed(engine::MeshData::FromBytes(bytes).value())) damaged.push_back(path);
  }
  return damaged;
}

Product MakeIn(const char* zone) {
  setenv("TZ", zone, 1);
  tzset();
  return MakeAll(ReadSources("content"));
}
const Product& Made() {
  static const Product product = MakeIn("Asia/Tokyo");
  return product;
}

TEST(Content, IsWholeAndTheSameInEveryTimeZone) {
  EXPECT_THAT(Made().faults, testing::IsEmpty());
  EXPECT_TRUE(Made().files == MakeIn("America/Lima").files);
  EXPECT_THAT(FindDamagedShapes(Made()), testing::IsEmpty()) << "one sees through their holes";
}

// Compares numbers roughly: another processor rounds differently, and another librsvg draws edges differently.
bool AreAlike(const Json& a, const Json& b, double rounding) {
  if (a.is_array())
    return std::ranges::equal(a, b, [=](const Json& one, const Json& other) { return AreAlike(one, other, rounding); });
  if (!a.is_number_float() || !b.is_number()) return a == b;
  return std::abs(a.get<double>() - b.get<double>()) <= rounding + 0.001 * std::abs(a.get<double>());
}

TEST(Content, IsAsBefore) {
  const std::map<std::string, Json> now = Summary(Made(), ReadSources("content")).Lines();
  const auto write = [&] {
    std::ostringstream text;
    for (const auto& [name, values] : now) text << name << ": " << values << "\n";
    return text.str();
  };
  engine::ExpectStored("tests/content.txt", write, [&](const std::string& stored) {
    std::map<std::string, Json> before;
    std::istringstream lines(stored);
    for (std::string line; std::getline(lines, line);) {
      const std::size_t end = line.find(": ");
      before[line.substr(0, end)] = Json::parse(line.substr(end + 2));
    }
    std::map<std::string, Json> after = now;
    for (const auto& [name, values] : now) before[name];
    for (const auto& [name, values] : before) {
      const bool isPicture = name.starts_with("Gui/") || name.starts_with("Textures/");
      const bool isWay = name.starts_with("BotPath/");  // on ARM, Detour takes others that are as long
      const double rounding = isWay ? 0.1 : isPicture ? 0.003 : 0.0003;
      EXPECT_TRUE(AreAlike(values, after[name], rounding)) << name << " was " << values << ", is " << after[name];
    }
  });
}

TEST(Content, SoundsDieAwayInsteadOfBreakingOff) {
  constexpr std::size_t End = 320;  // samples: a hundredth of a second
  constexpr int Softer = 30;        // times softer than the loudest moment
  const auto loudest = [](std::span<const std::int16_t> samples) {
    const auto [low, high] = std::ranges::minmax(samples);
    return std::max(-low, +high);
  };
  for (const auto& [path, bytes] : Made().files) {
    const bool goesRound = path.starts_with("resources/Sounds/Music/") || path.starts_with("resources/Sounds/Map/");
    if (!path.ends_with(".wav") || goesRound) continue;
    const char* fault = "";
    const std::vector<std::int16_t> samples = engine::ReadWav(bytes, fault).value().samples;
    EXPECT_LT(loudest(std::span(samples).last(End)) * Softer, loudest(samples)) << path;
  }
}

TEST(Content, BotsHaveAWayFromEachPlaceWhereTheyEnter) {
  Product faults;
  for (const auto& [map, source] : ReadSources("content")) {
    if (!source.IsBelow("maps/")) continue;
    const Json text = ReadJson(source, faults);
    const std::string scene = SceneOf(source, text);
    if (!scene.starts_with("BattleScene")) continue;
    const Plan plan(text, map, faults);
    for (int number = 0; const Mark& spawn : plan.Marked(Spawns)) {
      const std::string path = "resources/BotPath/" + scene + "/path_" + std::to_string(number++) + ".json";
      const Json begin = Json::parse(Made().files.at(path))["branches"][0]["points"][0];
      EXPECT_LT(glm::distance(engine::Vec3(begin["x"], begin["y"], begin["z"]), spawn.position), 1) << path;
    }
  }
}

TEST(Content, PortraitsShowTheFaceAndTheSexOfTheirOwners) {
  const Json portraits = Json::parse(ReadSources("content").at("pictures/avatars.json").text);
  const Json cfg = Json::parse(Made().files.at("meta/cfg.json"));
  for (const Json& face : cfg.at("skin_head")) {
    const Json& portrait = portraits.at(face["avatar"].get<std::size_t>());
    EXPECT_EQ(portrait.value("woman", false), face["gt"] == 1) << face;
    EXPECT_THAT(portrait["wears"], testing::Contains("Head" + face["sid"].get<std::string>().substr(5))) << face;
  }
}

TEST(Content, FriendsAreBlueAndOpponentsRed) {
  static const std::regex named(R"re((riend|irend|nemy)\w*"[:,] \[([\d.]+), [\d.]+, ([\d.]+))re");
  int colours = 0;
  for (const auto& [path, source] : ReadSources("content")) {
    if (!source.EndsWith(".asset")) continue;
    const std::string& text = source.text;
    for (std::sregex_iterator found(text.begin(), text.end(), named), end; found != end; ++found, ++colours) {
      const bool isRed = std::stof(found->str(2)) > std::stof(found->str(3));
      EXPECT_EQ(isRed, found->str(1) == "nemy") << path << ": " << found->str();
    }
  }
  EXPECT_GT(colours, 10);
}

TEST(Content, TextsNameTheNumbersOfTasksAndOffers) {
  const Sources sources = ReadSources("content");
  const Json economy = Json::parse(sources.at("catalogue/economy.json").text);
  for (const char* language : {"en", "ru"}) {
    const Json texts = Json::parse(sources.at("texts/" + std::string(language) + ".json").text);
    const auto expect = [&](const std::string& key, const std::string& number) {
      EXPECT_THAT(" " + texts.at(key).get<std::string>(), testing::HasSubstr(" " + number + " ")) << language;
    };
    for (const Json& task : economy.at("tasks")) expect(task.at("desc"), task.at("valueM").dump());
    for (const Json& offer : economy.at("offers"))
      for (const Json& gift : offer.at("gives"))
        if (gift.at(0) == "coin") expect(offer.at("text"), gift.at(1).get<std::string>().substr(2));  // "s:500"
  }
}

TEST(Content, TellsWhichRowCannotBeRead) {
  Sources sources = ReadSources("content");
  Replace(sources, "catalogue/weapons.json", "\"hit_speed\": 0.11, \"clip\"", "\"hit_sped\": 0.11, \"clip\"");
  Replace(sources, "catalogue/weapons.json", "\"damage\": 176", "\"damage\": \"176\"");
  Replace(sources, "catalogue/looks.json", "\"portraits\": [0, 8]", "\"portraits\": [0]");
  Replace(sources, "catalogue/battle.json", "\"title\": \"game_mode_art\", ", "");
  EXPECT_THAT(MakeAll(sources).faults,
              testing::UnorderedElementsAre(
                  "catalogue/looks.json: Head1: portraits are two avatars: a man, a woman",
                  "catalogue/battle.json: "
                  "{\"gmt\":\"Art\",\"teams\":false,\"forDevelopers\":true,\"maps\":[\"Foundry\"],\"parameter...: key "
                  "'title' not found",
                  "catalogue/weapons.json: S1_Rifle: no value is called 'hit_sped'",
                  "catalogue/weapons.json: S1_Pistol: 'damage' is a number, without quotes: not \"176\""));
}

TEST(Content, TellsWhatDoesNotFitTogether) {
  Sources sources = ReadSources("content");
  Replace(sources, "shapes/props/Crate.shape", "\"box\"", "\"bax\"");
  Replace(sources, "shapes/props/Drums.shape", "\"colour\"", "\"color\": \"red\", \"colour\"");
  Replace(sources, "sounds/Weapons/Rifle.sound", "\"hush\"", "\"hushes\"");
  Replace(sources, "texts/ru.json", "\"cancel_button\": \"Отмена\",", "");
  Replace(sources, "texts/ru.json", "\"Опыт повышает уровень.\"", "\"Experience raises your level.\"");
  Replace(sources, "texts/ru.json", "\"Патроны\"", "\"Подвижность\"");
  Replace(sources, "texts/ru.json", "\"Трое сразу\"", "\"Двое сразу\"");
  Replace(sources, "texts/languages.json", "\"languages\": [",
          R"("languages": [{ "name": "Unwritten", "shortcut": "xx", "rtl": true },)");
  Replace(sources, "catalogue/weapons.json", "\"row\": 3, \"after\": 81", "\"row\": 3, \"after\": 111");
  Replace(sources, "catalogue/weapons.json", "\"hands\": \"Drum\"", "\"hands\": \"Drumm\"");
  Replace(sources, "catalogue/weapons.json", "\"skinType\": \"Pattern\"", "\"skinType\": \"Patern\"");
  Replace(sources, "catalogue/weapons.json", "\"effective_distance\": 20", "\"effective_distance\": 46");
  Replace(sources, "catalogue/abilities.json", "\"id\": 2,", "\"id\": 1,");
  Replace(sources, "catalogue/battle.json", "[\"Viaduct\"], \"marks\": { \"P\"", "[], \"marks\": { \"P\"");
  Replace(sources, "catalogue/battle.json", "[\"Foundry\"]", "[\"Viaduct\"]");  // the map of Deathmatch
  Replace(sources, "catalogue/battle.json", "\"match_duration\": 180", "\"match_duration\": 50");
  Replace(sources, "catalogue/battle.json", "\"group\": \"WeaponCombo\", \"points\": 20",
          "\"group\": \"WeaponCombo\", \"points\": 2");
  Replace(sources, "catalogue/battle.json", "\"vision_distance\": 20", "\"vision_distance\": 200");
  Replace(sources, "catalogue/economy.json", "[\"look\", \"Body\", 3]", "[\"look\", \"Body\", 9]");
  Replace(sources, "catalogue/economy.json", "\"h:10\"", "\"s:10\"");
  Replace(sources, "catalogue/economy.json", "\"1:7\"", "\"1:77\"");
  Replace(sources, "catalogue/economy.json", "\"valueM\": 5000", "\"valueM\": 0");
  Replace(sources, "catalogue/economy.json", "\"9\": [\"Body\"", "\"19\": [\"Body\"");
  Replace(sources, "catalogue/economy.json", "\"premium\": 2,", "\"premium\": 0.5,");
  Replace(sources, "catalogue/economy.json", "2, 2, 2, 2,", "2, 2, 1, 2,");
  Replace(sources, "catalogue/economy.json", "\"regeneration\": 10", "\"regeneration\": 0");
  Replace(sources, "catalogue/economy.json", "\"armor\": 20,", "\"armor\": -20,");
  Replace(sources, "catalogue/abilities.json", "\"level\": 9", "\"level\": 19");
  Replace(sources, "catalogue/battle.json", "\"countToCombo\": 3, \"timeWait\": 5",
          "\"countToCombo\": 5, \"timeWait\": 5");
  Replace(sources, "catalogue/battle.json", "\"Birk\"", "\"Alder\"");
  sources.erase("packed/abilities/Abilities/ActiveAbilities/TPS/DashAbility.prefab");
  EXPECT_THAT(
      MakeAll(sources).faults,
      testing::UnorderedElementsAre(
          "shapes/props/Crate.shape: no value is called 'bax': lists/words.json has those that are read",
          "shapes/props/Drums.shape: no value is called 'color': lists/words.json has those that are read",
          "sounds/Weapons/Rifle.sound: no value is called 'hushes': lists/words.json has those that are read",
          "texts/ru.json: there is no text for 'cancel_button'",
          "texts/ru.json: 'help_exp' is still in English",
          "texts/ru.json: 'ui_clip' says the same as 'ui_mobility' in resources/Gui/Pieces/Arsenal.ui",
          "texts/ru.json: 'combo_DoubleKill' says the same as 'combo_TripleKill' in combo_*",
          "texts/languages.json: texts/xx.json is missing",
          "catalogue/weapons.json: S6_Sniper: comes after itself: its nodes go in a circle",
          "catalogue/weapons.json: S5_Shotgun: motion/hands/Drumm.hands is missing",
          "catalogue/weapons.json: S5_Heavy: 'effective_distance' is above 'max_distance'",
          "catalogue/weapons.json: there is no skinType 'Patern': lists/words.json has "
          "Color|TextureSwap|Pattern|MaterialSwap",
          "catalogue/abilities.json: two rows have the id 1",
          "catalogue/abilities.json: DashAbility: "
          "packed/abilities/Abilities/ActiveAbilities/TPS/DashAbility.prefab is missing",
          "catalogue/battle.json: TeamDeathmatchTakePoint: has no map",
          "catalogue/battle.json: Deathmatch: Viaduct needs 8 'F'",
          "catalogue/battle.json: Deathmatch: closes before half of it is over",
          "catalogue/battle.json: BrutalMurder: is worth less than a plain kill",
          "catalogue/battle.json: bots of level 3: have less 'vision_distance' than those before",
          "catalogue/economy.json: look_guard: gives [\"look\",\"Body\",9], which isn't in catalogue/looks.json",
          "catalogue/economy.json: soft_small: costs \"s:10\"; the market takes 'h:' only, and sells 's:' for it",
          "catalogue/economy.json: pass: gives paint '1:77'; catalogue/weapons.json has 1:1 to 1:7",
          "catalogue/economy.json: damage: 'valueM' is a number above 0",
          "catalogue/economy.json: pass: has no step 19",
          "catalogue/economy.json: rewards: 'premium' is at least 1: it never takes away",
          "catalogue/economy.json: levels: a level leads back into a lower division",
          "catalogue/economy.json: levels: 'regeneration' is above 0",
          "catalogue/economy.json: levels: each has less 'armor' than the one before",
          "catalogue/abilities.json: InvisibilityAbility: nobody reaches level 19",
          "catalogue/battle.json: TripleKill: needs more than MegaKill, and brings no more",
          "catalogue/battle.json: two rows have the name \"Alder\""));
}

TEST(Content, MayShareSingleWordsWithEnglishInLatinLetters) {
  Sources sources = ReadSources("content");
  sources["texts/de.json"] = {"texts/de.json", sources.at("texts/en.json").text};
  const auto faults = MakeAll(sources).faults;
  EXPECT_THAT(faults, testing::Contains("texts/de.json: 'help_exp' is still in English"));
  EXPECT_THAT(faults, testing::Not(testing::Contains("texts/de.json: 'formated_minutes' is still in English")));
}

TEST(Content, TellsWhatCannotBeMade) {
  Sources sources = ReadSources("content");
  Replace(sources, "maps/Foundry.plan", "#HHHH..#...HHHF..K", "#HRHH..#...HHHF..K");  // a spawn with walls on all sides
  Replace(sources, "maps/Foundry.plan", "M...O.....oKK", "M...O....FoKK");
  Replace(sources, "maps/Viaduct.plan", ">>>3333K33", ">>.3333K33");
  Replace(sources, "shapes/props/Crate.shape", "\"box\"", "\"glow\"");
  Replace(sources, "motion/lobby/Idle.clip", "\"breathe\"", "\"breath\"");
  Replace(sources, "pictures/icons.json", " 5-10 17-10 22-1 4 8 2 20-22 37z", "z");
  EXPECT_THAT(
      MakeAll(sources).faults,
      testing::UnorderedElementsAre("maps/Foundry.plan: row 16, column 3: who enters here looks at a wall",
                                    "maps/Foundry.plan: row 16, column 3: nobody can walk to this mark",
                                    "maps/Foundry.plan: row 3, column 21: who enters here looks at a wall",
                                    "maps/Foundry.plan: row 3, column 21: who enters here sees an opponent enter",
                                    "maps/Foundry.plan: row 5, column 22: who enters here sees an opponent enter",
                                    "maps/Viaduct.plan: row 5, column 15: the ramp leads nowhere",
                                    "maps/Viaduct.plan: row 5, column 16: the ramp leads nowhere",
                                    "shapes/props/Crate.shape: part 1: is neither a box nor a tube",
                                    "pictures/icons.json: heart: lies on one side: a part of it is missing",
                                    "motion/lobby/Idle.clip: there is no pose 'breath'"));
}

TEST(Content, TellsWhatDocumentsLack) {
  Sources sources = ReadSources("content");
  Replace(sources, "resources/Motion/Character.controller", "\"Medic_anim\", \"clip", "\"Medic\", \"clip");
  Replace(sources, "resources/LobbyPlayer.prefab", "Data/LobbyPlayerContainer", "Data/LobbyContainer");
  Replace(sources, "resources/People/Character.prefab", "\"AimSolver\"", "\"AimHelper\"");
  Replace(sources, "resources/Gui/Modal.ui", "Modal", "# Once \"ui_modal\" of Gui/Dialogs.\nModal");  // a comment: fine
  EXPECT_THAT(MakeAll(sources).faults,
              testing::UnorderedElementsAre("resources/Motion/Character.controller: has no state 'Medic_anim'",
                                            "resources/LobbyPlayer.prefab: there is no 'Data/LobbyContainer'",
                                            "resources/People/Character.prefab: has no AimSolver"));
}

TEST(Content, TellsWhatACopiedMapStillLacks) {
  Sources sources = ReadSources("content");
  for (const auto& [from, to] :
       {std::pair("maps/Foundry.plan", "maps/Mill.plan"),
        {"resources/Scenes/BattleScene_Foundry.scene", "resources/Scenes/BattleScene_Mill.scene"}})
    sources[to] = {to, sources.at(from).text};
  EXPECT_THAT(MakeAll(sources).faults,
              testing::UnorderedElementsAre(
                  "maps/Mill.plan: its scene isn't in project.json",
                  "maps/Mill.plan: no mode in catalogue/battle.json names it",
                  "resources/Scenes/BattleScene_Mill.scene: shows Maps/Foundry instead of Mill",
                  "resources/Scenes/BattleScene_Mill.scene: shows Maps/Foundry_Shadows instead of Mill",
                  "texts/en.json: there is no text for 'map_Mill'"));
}

TEST(Content, IsJudgedOnceAllOfItCanBeRead) {
  Sources sources = ReadSources("content");
  Replace(sources, "maps/Foundry.plan", "\"areas\": [", "\"areas\" [");
  Replace(sources, "catalogue/looks.json", "{", "# Mine\n{");
  Replace(sources, "texts/en.json", ",", "");
  Replace(sources, "texts/ru.json", "{", R"({ "no_button": "",)");
  EXPECT_THAT(MakeAll(sources).faults,
              testing::ElementsAre(
                  testing::StartsWith("catalogue/looks.json:1: "), testing::StartsWith("maps/Foundry.plan:2: "),
                  "texts/en.json:3: unexpected string literal; expected '}'. Is a comma missing before it?",
                  testing::EndsWith("\"no_button\" stands there twice: only the last one would count")));
}

TEST(Content, ThatIsFaultyLeavesWhatWasMadeBefore) {
  const engine::TemporaryFolder folder;
  const std::filesystem::path made = folder.Path() / "made/resources/Old.asset";
  WriteFile(folder.Path() / "content/project.json", "{");
  WriteFile(made, "{}");
  EXPECT_FALSE(Build(folder.Path() / "content", folder.Path() / "made"));
  EXPECT_TRUE(std::filesystem::exists(made));
}

TEST(Content, ThatDoesNotFitOnTheDiskIsToldInsteadOfCutShort) {
  EXPECT_THROW(WriteFile("/dev/full", "bytes"), std::runtime_error);
}

TEST(Content, NewWeaponIsOneRowAndOneShape) {
  Sources sources = ReadSources("content");
  Replace(sources, "catalogue/weapons.json", "  \"weapons\": [",
          R"(  "weapons": [
    { "id": 99, "sid": "S7_Rifle", "title": "Finch", "family": "Rifle", "price": "s:9000", "node": { "row": 1, "after": 0 },
      "server": { "tier": 10, "damage": 70, "hit_speed": 0.1, "clip": 30, "max_ammo": 90 } },)");
  sources["shapes/weapons/S7_Rifle.shape"] = {"shapes/weapons/S7_Rifle.shape",
                                              sources.at("shapes/weapons/S1_Rifle.shape").text};
  const Product product = MakeAll(sources);
  EXPECT_THAT(product.faults, testing::IsEmpty());
  for (const char* path : {"resources/Weapons/S7_Rifle/S7_Rifle.asset", "resources/Icons/Weapons/S7_Rifle.png",
                           "resources/Icons/Titles/S7_Rifle.png"})
    EXPECT_TRUE(product.files.contains(path)) << path;
  const Json cfg = Json::parse(product.files.at("meta/cfg.json"));
  EXPECT_EQ(cfg["weapons"][0]["sid"], "S7_Rifle");
  EXPECT_EQ(cfg["weaponUpgrade"][0]["id"], 991);
  for (const Json& upgrade : cfg["weaponUpgrade"]) {
    const auto isItsGun = [&](const Json& gun) { return gun["id"] == upgrade["id"].get<int>() / 10; };
    const Json& gun = *std::ranges::find_if(cfg["weapons"], isItsGun);
    for (const auto& [key, change] : upgrade.items()) EXPECT_TRUE(change != 0 || gun[key] <= 0) << key << upgrade;
  }
}

}  // namespace

}  // namespace make

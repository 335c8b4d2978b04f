#include "backend/meta/Account.h"

#include <gtest/gtest.h>

namespace backend {

namespace {

// Each change as a line: "/pbi/n Zoe".
std::string Changes(const Json& before, const Json& after) {
  std::string text;
  for (const Json& change : Json::diff(before, after))
    text += change["path"].get<std::string>() + " " + Member(change, "value").dump() + "\n";
  return text;
}

TEST(Account, EachWishChangesWhatItNamesAndNothingElse) {
  Tables tables = Tables::Load("backend/testing/content/meta");
  for (const char* looks : {"skin_head", "skin_body", "skin_items", "skin_avatar"}) {
    for (const int id : {8, 9}) tables.cfg[looks].push_back({{"id", id}, {"sid", std::to_string(id)}, {"gt", 1}});
  }
  for (const auto& [ability, level] : {std::pair("Shield", 2), {"Dome", 3}})
    tables.ability["ab"].push_back({{"sid", ability}, {"level", level}});
  Json before = tables.accounts["player"];
  before["m"]["e"] = 100;  // the second level
  for (const char* looks : {"sk_head", "sk_body", "sk_items", "sk_avatar"}) before["di"][looks].push_back(9);
  before["wl"].push_back({{"i", 3}, {"e", 0}, {"s", ""}});
  before["w0"]["m0"] = 7;
  const struct {
    void (*set)(const Tables&, Json&, const Json&);
    const char *wish, *changes;
  } cases[] = {
      {account::SetName, R"({"s": "Zoe"})", "/pbi/n \"Zoe\"\n"},
      {account::SetAvatar, R"({"i": 9})", "/pbi/a 9\n"},
      {account::SetSkin, R"({"shm": "9", "sh": "9", "sb": "9", "st": 1})",
       "/pbi/sk/fh \"9\"\n/pbi/sk/fb \"9\"\n/pbi/sk/fhl \"9\"\n/pbi/st 1\n"},
      {account::SetAbility, R"({"s": "Shield"})", "/pbi/aa \"Shield\"\n"},
      {account::SetWeapon, R"({"s": 1, "i": 3, "sk": "Default", "m0": 4, "m1": 5, "m2": 6})",
       "/w1/i 3\n/w1/m0 4\n/w1/m1 5\n/w1/m2 6\n/wl/2/s \"Default\"\n"},
      {account::SwapWeapons, R"({"w0": 2, "w1": 1})", "/w0/i 2\n/w0/m0 0\n/w1/i 1\n/w1/m0 7\n"},
      {account::SetWeaponSkin, R"({"i": 1, "s": "Default"})", "/wl/0/s \"Default\"\n"},
      // These wishes change nothing: what they name isn't the player's, doesn't fit, or is for a higher level.
      {account::SetAvatar, R"({"i": 8})", ""},
      {account::SetSkin, R"({"shm": "8", "sh": "9", "sb": "9", "st": 1})", ""},
      {account::SetSkin, R"({"shm": "9", "sh": "8", "sb": "9", "st": 1})", ""},
      {account::SetSkin, R"({"shm": "9", "sh": "9", "sb": "8", "st": 1})", ""},
      {account::SetSkin, R"({"shm": "9", "sh": "9", "sb": "9", "st": 0})", ""},
      {account::SetAbility, R"({"s": "Dome"})", ""},
      {account::SetWeaponSkin, R"({"i": 1, "s": "Ember"})", ""},
  };
  for (const auto& c : cases) {
    Json after = before;
    c.set(tables, after, Json::parse(c.wish));
    EXPECT_EQ(Changes(before, after), c.changes);
  }
}

TEST(Account, AnUpgradeAddsWhatItSaysToTheGun) {
  Tables tables = Tables::Load("backend/testing/content/meta");
  tables.cfg["weapons"][0].update({{"hit_speed", 1}, {"clip", 30}});
  tables.cfg["weaponUpgrade"][0] = {{"id", 11}, {"hit_speed", -0.25}, {"clip", 5}, {"spread_max_value", 1}};
  const Json gun = account::CarriedWeapon(tables, {{"pp", {{{"pid", 11}, {"s", 1}}}}}, 1)["d"];
  EXPECT_EQ(gun["hit_speed"], 0.75);
  EXPECT_EQ(gun["clip"], 35);
  EXPECT_EQ(gun["spread_max_value"], 3);
}

}  // namespace

}  // namespace backend

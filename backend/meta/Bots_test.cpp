#include "backend/meta/Bots.h"

#include <gtest/gtest.h>

#include <set>

namespace backend {

namespace {

TEST(Bots, AreNoBetterThanWhoMeetsThem) {
  Tables tables = Tables::Load("backend/testing/content/meta");
  for (Json& weapon : tables.cfg["weapons"]) weapon.update({{"max_distance", 60}, {"num_bullets_per_shot", 8}});
  tables.cfg["weapons"].push_back({{"id", 99}, {"sid", "Launcher"}, {"tier", 1}, {"damage", 800}});
  tables.bots["pelletShare"] = 0.5;
  for (const char* looks : {"skin_head", "skin_body", "skin_items"})
    tables.cfg[looks].push_back({{"id", 9}, {"sid", "Hers"}, {"gt", 1}, {"avatar", 5}});
  engine::Random random(1);
  for (const auto& [level, angle] : {std::pair(1, 60), std::pair(3, 60), std::pair(4, 90)}) {
    std::vector<Json> bots;
    std::set<std::string> names;
    for (int id = 1; id <= 3; ++id) {
      bots.push_back(MakeBot(tables, id, level, bots, random));
      names.insert(bots.back()["name"]);
      EXPECT_EQ(bots.back()["data"]["vision_angle"], angle) << "on level " << level;
      for (const char* look : {"sh", "sb", "shm"})
        EXPECT_EQ(bots.back()["skin"][look] == "Hers", bots.back()["skin"]["st"] == 1) << "of the same body";
      EXPECT_EQ(bots.back()["avatar"], bots.back()["skin"]["st"] == 1 ? 5 : 0) << "the face's";
      const Json& weapons = bots.back()["weapons"];
      EXPECT_NE(weapons[0]["i"], weapons[1]["i"]);
      for (const Json& weapon : weapons) {
        const Json& gun = weapon["d"];
        EXPECT_LE(gun["tier"], level) << gun["sid"];
        EXPECT_NE(gun["sid"], "Launcher") << "they can't throw shells";
        EXPECT_EQ(Int(gun, "damage") * Int(gun, "num_bullets_per_shot"),
                  4 * Int(*tables.Weapon(Int(weapon, "i")), "damage"))
            << "half of a shot's pellets";
      }
    }
    EXPECT_EQ(names.size(), bots.size()) << "nobody is there twice";
  }
}

}  // namespace

}  // namespace backend

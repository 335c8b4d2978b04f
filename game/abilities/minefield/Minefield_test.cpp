#include <gmock/gmock.h>

#include "game/abilities/minefield/MinefieldData.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

const std::vector<std::int32_t> Field{200050, 200051, 200052, 200053, 200054, 200055};  // ids of field and mines

// The mines lie there when I come, and I only hear later who their owner is. Of the three that the owner names, one has
// gone off, and one never lay there: it would be too far from the owner.
TEST(Minefield, HurtsAlsoWhoComesLater) {
  TestBattle battle;
  battle.opponent->model->Weapons.ActiveAbility = AbilityModel("MinefieldAbility");
  MinefieldData mines{.OwnerId = battle.opponent->View()->Owner().number,
                      .ActivationRadius = 1e9f,
                      .Damage = 30'000,
                      .MinePositions = {{0, 0, 0}, {0, 0, 0}, {0, 0, 100}}};
  Room::Current().SetMaster(*Room::Current().Player(battle.opponent->View()->Owner()));
  battle.hub.RemovePlayer(*battle.opponent->model);
  battle.room.other.Spawn(Field, false, "Abilities/Objects/Minefield");
  battle.room.other.Call(Field[0], To::AllKept, "InitMinefield", {mines.Serialize()});
  battle.scene.Run(1);
  EXPECT_TRUE(battle.me->hits.empty());
  battle.hub.AddNewPlayer(*battle.opponent->model);
  battle.scene.Run(1);
  EXPECT_TRUE(battle.me->hits.empty());
  for (int i = 0; i < 2; ++i) {  // the master doesn't answer yet, so this client asks again
    EXPECT_THAT(battle.room.Heard(), testing::HasSubstr("AskForMines"));
    battle.scene.Run(2);
  }
  battle.room.other.Call(Field[0], To::Others, "TellMines", {std::vector<std::int32_t>{1}});
  battle.me->isDead = true;
  battle.scene.Run(1);
  EXPECT_TRUE(battle.me->hits.empty()) << "it waits for the living";
  battle.me->isDead = false;
  battle.scene.Run(1);
  ASSERT_EQ(battle.me->hits.size(), 1u);
  EXPECT_EQ(battle.me->hits[0].damage, 500) << "as much as a mine does, whatever he says";
}

TEST(Minefield, LeavesTimeToGetAway) {
  TestBattle battle;
  battle.opponent->model->Weapons.ActiveAbility = AbilityModel("MinefieldAbility");
  battle.opponent->Object().SetPosition(battle.me->Object().Position() + Vec3(1, 0, 0));
  battle.scene.Run(1);
  battle.room.other.Spawn(Field, false, "Abilities/Objects/Minefield");
  const MinefieldData mines{.MinePositions = {battle.me->Object().Position()}};
  battle.room.other.Call(Field[0], To::AllKept, "InitMinefield", {mines.Serialize()});
  battle.scene.Run(1.2);
  EXPECT_TRUE(battle.me->hits.empty());
  battle.scene.Run(0.8);
  EXPECT_EQ(battle.me->hits.size(), 1u);
}

}  // namespace
}  // namespace game

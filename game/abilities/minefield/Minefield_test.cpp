#include "game/abilities/minefield/MinefieldData.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

// The mines lie there already when I come, and hear of whose they are only later.
TEST(Minefield, HurtsAlsoWhoComesLater) {
  TestBattle battle;
  const std::vector<std::int32_t> ids{200050, 200051, 200052, 200053, 200054, 200055};
  MinefieldData mines{.OwnerId = battle.opponent->View()->Owner().number,
                      .ActivationRadius = 1.5f,
                      .DestructionTime = float(Room::Current().Time()) + 30,
                      .Damage = 500,
                      .Health = 100,
                      .MinePositions = {{0, 0, 0}}};
  const Ref<TestPlayer> owner = std::exchange(battle.hub.opponent, nullptr);
  battle.room.other.Spawn(ids, false, "Abilities/Objects/Minefield");
  battle.room.other.Call(ids[0], To::AllKept, "InitMinefield", {mines.Serialize()});
  battle.scene.Run(1);
  EXPECT_TRUE(battle.me->hits.empty());
  battle.hub.opponent = owner;
  battle.scene.Run(0.2);
  ASSERT_EQ(battle.me->hits.size(), 1u);
  EXPECT_EQ(battle.me->hits[0].damage, 500);
}

}  // namespace
}  // namespace game

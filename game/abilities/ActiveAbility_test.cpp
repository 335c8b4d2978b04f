#include "game/abilities/ActiveAbilityController.h"
#include "game/battle/BattleEvents.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/player/records/LocalPlayerData.h"
#include "game/presentation/CharacterInfoModel.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

// An ability that goes on until a test ends it.
struct TestAbility final : ActiveAbilityController {
  using ActiveAbilityController::EndApplyHandler;
};
const Registered<TestAbility> registered;

struct ActiveAbilityTest : testing::Test {
  ActiveAbilityTest() {
    ActiveAbility& preset = *TheGame::ioc().getClass<IAbilitiesData>()->GetActiveAbilityByPresetId(Id);
    preset.PointsToUse = 100;
    preset.PointsPerSecondPercent = 5;
    preset.PointsForKillPercent = 30;
    preset.PointsForFullHealthDamage = 50;
    slot = battle.me->PlayerAbilityController();
    slot->ActiveAbility()->AbilityStarted += [this] { story += "started "; };
    slot->ActiveAbility()->AbilityFinished += [this] { story += "finished "; };
    Mine().SetCurrentPoints(100);
  }
  TestAbility& Mine() const { return dynamic_cast<TestAbility&>(*slot->ActiveAbility()); }
  void Press() { battle.input.eAbility.Raise(true); }

  static constexpr const char* Id = TestEquipment::Ability;
  struct Template {
    Template() {
      for (const char* view : {"FPS", "TPS"})
        TestScene::Put(std::string("Abilities/ActiveAbilities/") + view + "/" + Id + ".prefab",
                       std::string(R"({"components": {"TestAbility": {"_preset": "Abilities/ActiveAbilityPresets/)") +
                           Id + R"("}}})");
    }
  } m_template;
  TestBattle battle{R"("PlayerAbilityController": {})"};
  Ref<IPlayerAbilityController> slot;
  std::string story;
};

TEST_F(ActiveAbilityTest, OneUseTakesItsPoints) {
  battle.me->isStunned = true;
  Press();
  EXPECT_EQ(story, "") << "the stunned begin nothing";
  battle.me->isStunned = false;
  Press();
  Press();
  EXPECT_EQ(story, "started ");
  EXPECT_NE(battle.room.Heard().find("OnCurrentAbilityStartedRPC"), std::string::npos);
  Mine().EndApplyHandler();
  EXPECT_EQ(story, "started finished ");
  EXPECT_FALSE(Mine().Available());
  Press();
  EXPECT_EQ(story, "started finished ");
  battle.scene.Run(19.5);
  EXPECT_FALSE(Mine().Available());
  battle.scene.Run(1);
  EXPECT_FLOAT_EQ(Mine().CurrentNormalizedPointsProgress(), 1);
}

TEST_F(ActiveAbilityTest, KillsAndDamageChargeTheDeadToo) {
  battle.me->isDead = true;
  Mine().SetCurrentPoints(0);
  battle.scene.Run(1);
  EXPECT_EQ(Mine().CurrentCollectedPoints(), 0);
  PhotonMessages::SendDamageMessage(*battle.opponent->View(), To::All, {.damage = 150});
  EXPECT_FLOAT_EQ(Mine().CurrentCollectedPoints(), 5);
  Broadcaster::Raise(KillLocalEnemy{false, PlayerKilledData()});  // a kill by a bot
  EXPECT_FLOAT_EQ(Mine().CurrentCollectedPoints(), 5);
  for (int i = 0; i < 4; ++i) Broadcaster::Raise(KillLocalEnemy{true, PlayerKilledData()});
  EXPECT_FLOAT_EQ(Mine().CurrentCollectedPoints(), 100);
}

TEST_F(ActiveAbilityTest, ANewLifeBeginsWithoutItsUse) {
  Press();
  battle.me->LocalPlayerRespawned.Raise(*battle.me);
  EXPECT_EQ(Mine().CurrentCollectedPoints(), 100);
  Press();
  EXPECT_EQ(story, "started started ");
}

TEST_F(ActiveAbilityTest, IsAsFullAsBeforeOnceTheConnectionIsBack) {
  auto& kept = dynamic_cast<ISnapshotRestoreable&>(*slot);
  Mine().SetCurrentPoints(40);
  LocalPlayerSnapshot snapshot;
  kept.Save(snapshot);
  Mine().SetCurrentPoints(0);
  kept.Restore(snapshot);
  EXPECT_EQ(Mine().CurrentCollectedPoints(), 40);
}

TEST_F(ActiveAbilityTest, OthersHaveOneToLookAt) {
  const auto theirs = battle.opponent->PlayerAbilityController()->ActiveAbility();
  EXPECT_FALSE(theirs->Object().IsSetActive());
  EXPECT_EQ(theirs->Object().Parent(), battle.opponent->CharacterInfo()->weaponParentTPS);
}

}  // namespace
}  // namespace game

#include "game/data/settings/IClientSettings.h"
#include "game/input/aim/IAutoAimController.h"
#include "game/player/movement/TestMover.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

struct SupportAim : testing::Test {
  SupportAim() {
    // Stands behind the enemies: over an empty sky IsAimOnEnemy() would keep its last answer.
    SceneObject& wall = SceneObject::Create("Wall");
    wall.layer = Layers::Index("Level");
    wall.SetPosition({0, 0, 20});
    wall.Add<BoxCollider>().size = {100, 20, 1};
  }
  // Walks past the opponent for a third of a second. Gives by how many degrees the view has followed the opponent.
  float FollowedPassingBy() {
    holder->SetRotation(FromEuler({0, 0, 0}));
    battle.scene.Frames(2);
    battle.input.move = {1, 0};
    battle.scene.Run(0.33);
    battle.input.move = {0, 0};
    const float yaw = DeltaAngle(0, ToEuler(holder->Rotation()).y);
    battle.me->Object().SetPosition({0, 0.9f, 0});
    battle.scene.Run(1);
    return -yaw;
  }

  TestBattle battle{MovingPlayer() + R"(, "PlayerAbilityController": {}, "PlayerWeaponController": {},
      "PlayerCameraController": {}, "CameraAimSensController": {},
      "TargetFinderController": {"notTargetLayers": ["Level"]},
      "SupportAimController": {"settings": "Data/SupportAimSettingsContainer"})"};
  Ref<SceneObject> holder = battle.me->CameraInfo()->cameraHolder;
  Ref<IAutoAimController> help = battle.me->Object().Find<IAutoAimController>();
};

TEST_F(SupportAim, HelpsAFingerAndNeverTurnsByItself) {
  EXPECT_NEAR(FollowedPassingBy(), 0, 0.1f) << "no finger turns the view";
  battle.input.looks = true;
  EXPECT_GT(FollowedPassingBy(), 1);
  EXPECT_EQ(help->CurrentTarget(), battle.opponent->CurrentPlayerModel());

  TheGame::ioc().getClass<IClientSettings>()->Controls().AutoAim.SetValue(false);
  EXPECT_NEAR(FollowedPassingBy(), 0, 0.1f) << "the player doesn't want it";
}

TEST_F(SupportAim, TurnsNobodyWhoIsStunned) {
  battle.input.looks = true;
  for (const bool isStunned : {true, false}) {
    battle.me->isStunned = isStunned;
    battle.opponent->Object().SetPosition({0, 0.9f, 10});
    battle.scene.Run(1);
    for (int frame = 0; frame < 20; ++frame) {  // the opponent passes by
      battle.opponent->Object().SetPosition({0.1f * float(frame), 0.9f, 10});
      battle.scene.Frames();
    }
    EXPECT_EQ(DeltaAngle(0, ToEuler(holder->Rotation()).y) < 0.1f, isStunned);
  }
}

TEST_F(SupportAim, SlowsAFingerDownOnWhoCanBeHit) {
  battle.me->CharacterInfo()->EnableColliders(false);  // else the player would aim at their own body
  TheGame::ioc().getClass<IClientSettings>()->Controls().AutoAim.SetValue(false);
  battle.input.looks = true;
  const auto turned = [&](Vec3 from) {
    holder->SetRotation(LookRotation(from - holder->Position()));
    battle.scene.Run(0.5);
    const float before = ToEuler(holder->Rotation()).y;
    battle.input.look = {0, 1, 0};
    battle.scene.Frames(10);
    battle.input.look = Vec3(0);
    battle.scene.Run(0.5);
    return DeltaAngle(before, ToEuler(holder->Rotation()).y);
  };
  const Vec3 wall(9, 1, 20);
  const float free = turned(wall);
  EXPECT_LT(turned(battle.opponent->CharacterInfo()->bodyPoint->Position()), 0.95f * free);
  EXPECT_NEAR(turned(wall), free, 0.02f * free);
}

TEST_F(SupportAim, TakesHoldOfAWholeBody) {
  battle.input.looks = true;
  battle.opponent->Object().SetPosition({0, 0.9f, 3});
  battle.scene.Frames(2);
  const Vec3 body = battle.opponent->CharacterInfo()->bodyPoint->Position();
  for (const auto& [aside, isHeld] : {std::pair(1.2f, false), {0.6f, true}}) {  // metres beside the body
    holder->SetRotation(LookRotation(body + Vec3(aside, 0, 0) - holder->Position()));
    battle.scene.Frames(2);
    EXPECT_EQ(help->InRect(), isHeld) << aside;
  }
}

TEST_F(SupportAim, HelpsWithWhoeverIsNearestToTheMiddle) {
  battle.mate->model->Team = battle.opponent->model->Team;
  battle.mate->Object().SetPosition({1.2f, 0.9f, 10});
  battle.opponent->Object().SetPosition({0.7f, 0.9f, 10});
  for (const Ref<TestPlayer>& player : {battle.mate, battle.opponent}) player->isVisible = false;
  battle.input.looks = true;
  battle.scene.Run(1);
  for (const Ref<TestPlayer>& player : {battle.mate, battle.opponent}) player->isVisible = true;
  battle.scene.Frames(5);
  EXPECT_EQ(help->CurrentTarget(), battle.opponent->CurrentPlayerModel());
}

TEST_F(SupportAim, ForgetsWhomItCantSee) {
  battle.input.looks = true;
  battle.scene.Frames(5);
  EXPECT_TRUE(help->CurrentTarget());
  battle.opponent->isVisible = false;
  battle.mate->Object().SetPosition({0, 0.9f, 8});
  battle.scene.Frames(5);
  EXPECT_FALSE(help->CurrentTarget());
}

TEST_F(SupportAim, LetsGoOfTheDead) {
  battle.input.looks = true;
  for (const bool isDead : {false, true}) {
    battle.opponent->isDead = isDead;
    battle.scene.Frames(5);
    EXPECT_NE(bool(help->CurrentTarget()), isDead);
    EXPECT_NE(help->InRect(), isDead) << "heavy barrels turn as long";
  }
}

}  // namespace
}  // namespace game

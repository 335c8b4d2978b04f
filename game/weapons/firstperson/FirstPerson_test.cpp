#include "engine/audio/Recording.h"
#include "game/audio/AudioHelper.h"
#include "game/audio/SoundController.h"
#include "game/audio/SoundTrigger.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/player/movement/TestMover.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/firstperson/UFPSCustomCharacterBehaviour.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

struct Camera : testing::Test {
  // The farthest that the view rolls in the next half second; to the right is positive.
  float Roll() {
    float most = 0;
    for (int i = 0; i < 30; ++i) {
      battle.scene.Frames();
      const float now = DeltaAngle(0, ToEuler(camera.Object().LocalRotation()).z);
      if (std::abs(now) > std::abs(most)) most = now;
    }
    return most;
  }
  void Hit(float damage, Vec3 from) {
    me.LocalPlayerGetsDamage.Raise({.Damage = damage, .DamageSourcePosition = from});
  }

  TestBattle battle{R"("PlayerStateController": {})"};
  TestPlayer& me = *battle.me;
  UFPSCustomCharacterBehaviour& camera = *Scenes::FindNamed("Shake")->Find<UFPSCustomCharacterBehaviour>();
};

TEST_F(Camera, RollsAwayFromHitsThatAddUp) {
  battle.scene.Run(1);
  const Vec3 left{-5, 1, 0}, right{5, 1, 0};
  Hit(90, right);
  EXPECT_EQ(Roll(), 0) << "a scratch";
  Hit(90, right);
  EXPECT_GT(Roll(), 1);
  Hit(20, left);
  EXPECT_LT(Roll(), -1);
  battle.scene.Run(2);
  Hit(90, left);
  EXPECT_NEAR(Roll(), 0, 0.01f) << "the earlier ones are forgotten";
}

TEST_F(Camera, ShakesInAnExplosion) {
  battle.scene.Run(1);
  camera.OnExplosion(1);
  EXPECT_GT(std::abs(Roll()), 1);
}

TEST_F(Camera, DipsOnLanding) {
  battle.scene.Run(1);
  const float height = camera.Object().LocalPosition().y;
  camera.OnGrounded(0.5f);
  battle.scene.Run(0.1);
  EXPECT_NEAR(camera.Object().LocalPosition().y, height - 0.1f, 0.02f);
  battle.scene.Run(0.5);
  EXPECT_EQ(camera.Object().LocalPosition().y, height);
}

TEST(SightOfAGun, ComesToTheEyeAndNotBehindIt) {
  TestBattle battle{MovingPlayer() + R"(, "AnimationSyncController": {}, "PlayerWeaponController": {})"};
  const Ref<IWeaponController> gun = battle.me->PlayerWeaponController()->CurrentWeapon();
  const SceneObject& eye = *battle.me->CameraInfo()->cameraTransform;
  const auto sight = [&] { return eye.ToLocal(gun->AimPivot()->Position()); };
  battle.scene.Run(1);
  EXPECT_GT(sight().z, 0.2f);
  gun->ChangeStateAim(/*aim=*/true, /*force=*/false);
  float nearest = 1;
  for (int i = 0; i < 60; ++i) {
    battle.scene.Frames();
    nearest = std::min(nearest, sight().z);
  }
  EXPECT_GT(nearest, -0.02f);
  EXPECT_NEAR(glm::length(sight()), 0, 0.005f);
  Broadcaster::Raise(Shooted{*gun});
  battle.scene.Frames(4);
  EXPECT_LT(sight().z, -0.001f) << "a shot pushes it towards the eye";
}

TEST(HeldGun, LagsBehindTheViewAndDipsOnLanding) {
  TestBattle battle{MovingPlayer() + R"(, "AnimationSyncController": {}, "PlayerWeaponController": {})"};
  const auto behaviours = Scenes::FindAll<UFPSCustomCharacterBehaviour>();
  const auto hands =
      *std::ranges::find(behaviours, "UFPSCustomWeaponController", [](const auto& each) { return NameOf(*each); });
  battle.scene.Run(1);
  const float before = hands->Object().Forward().x;
  battle.input.looks = true;
  battle.input.look = {0, 2, 0};  // turns to the right
  battle.scene.Frames(10);
  EXPECT_LT(hands->Object().Forward().x, before - 0.005f);
  std::vector<float> lags;
  for (const int rate : {30, 60}) {
    battle.input.look = {0, 120 / float(rate), 0};
    for (int frame = 0; frame < rate; ++frame) Engine::Current().Step(1.0 / rate);
    lags.push_back(DeltaAngle(0, ToEuler(hands->Object().LocalRotation()).y));
  }
  EXPECT_NEAR(lags[0], lags[1], 0.2f) << "as far at every frame rate";
  const float height = hands->Object().LocalPosition().y;
  hands->OnGrounded(0.5f);
  battle.scene.Run(0.1);
  EXPECT_LT(hands->Object().LocalPosition().y, height - 0.005f);
}

TEST(OwnBody, IsHeardWhileItRunsAndJumps) {
  TestBattle battle{MovingPlayer() + R"(, "SoundTrigger": {})"};
  SceneObject::Copy(*Resources::Load<SceneObject>("Audio/Board"));
  battle.scene.Frames(2);
  AudioHelper::changeMusicVolume(0);
  battle.me->CameraInfo()->Object().Find<SoundController>()->OnCreate();  // again, now that there is an Audio/Board
  const auto loudest = [&] {
    const Recording recording;
    battle.scene.Run(0.7);
    return std::ranges::max(recording.Samples());
  };
  EXPECT_EQ(loudest(), 0);
  battle.input.move = {0, 1};
  EXPECT_GT(loudest(), 0.01f);
  const auto silence = [&] {  // the share of silence in a second
    const Recording recording;
    battle.scene.Run(1);
    return double(std::ranges::count(recording.Samples(), 0.0f)) / double(recording.Samples().size());
  };
  EXPECT_GT(silence(), 0.1) << "between the steps";
  battle.input.move = {0, 0};
  battle.scene.Run(1);
  EXPECT_EQ(loudest(), 0);
  battle.input.jumps = true;
  EXPECT_GT(loudest(), 0.02f);

  battle.input.jumps = false;
  battle.scene.Run(2);
  battle.me->Object().Find<SoundTrigger>()->OnTriggerEntered.Raise("Water");
  battle.input.move = {0, -0.8f};  // slowly, so that the gun doesn't rattle
  battle.scene.Run(1);
  EXPECT_GT(loudest(), 0) << "through a river";
}

}  // namespace
}  // namespace game

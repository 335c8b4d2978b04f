#include "engine/animation/AimSolver.h"
#include "engine/animation/Animator.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

struct AnimationSync : testing::Test {
  enum Layer { Legs, Arms };

  bool Shows(Animator& animator, const char* state, Layer layer) {
    return battle.scene.RunUntil([&] { return animator.State(layer).nameHash == NameHash(state); }, 3);
  }
  void Tell(std::string call, const NetValues& arguments = {}) {
    battle.room.other.Call(battle.opponent->View()->netId, To::Others, std::move(call), arguments);
    battle.scene.Frames(3);
  }

  TestBattle battle{R"("AnimationSyncController": {})"};
  AnimationSyncController& mine = *battle.me->AnimationSyncController();
  Animator& myHands = *battle.me->CameraInfo()->fpvRootCameraAnimator;
  Animator& body = *battle.opponent->CharacterInfo()->characterAnimator;
  AimSolver& aim = *body.Object().Find<AimSolver>();
};

TEST_F(AnimationSync, AReloadTakesAsLongAsTheWeaponSaysEverywhere) {
  constexpr float Seconds = 3;
  mine.AnimateReloading(1, Seconds);
  ASSERT_TRUE(Shows(myHands, "Reloading1", Legs));
  const float speed = myHands.State().length / Seconds;
  EXPECT_FLOAT_EQ(myHands.GetFloat("SpeedReload"), speed);
  EXPECT_NE(battle.room.Heard().find("AnimateReloadingRPC"), std::string::npos);

  Tell("AnimateReloadingRPC", {0.5f});
  EXPECT_TRUE(Shows(body, "Reloading0", Arms));
  EXPECT_EQ(body.GetFloat("SpeedReload"), 0.5f);
  EXPECT_TRUE(battle.scene.RunUntil([&] { return aim.weight == 0; }, 0.2)) << "the head doesn't jump";
  EXPECT_TRUE(battle.scene.RunUntil([&] { return aim.weight == 1; }));
  Tell("AnimateReloadingRPC", {0.0f});
  EXPECT_EQ(body.GetFloat("SpeedReload"), 1);
}

TEST(OthersArms, ReloadAsTheirGunDoes) {
  TestBattle battle{R"("PlayerWeaponController": {}, "PlayerStateController": {}, "AnimationSyncController": {})",
                    "S2_Shotgun"};
  battle.scene.Run(0.5);
  const int eve = battle.opponent->View()->netId;
  const Animator& body = *battle.opponent->CharacterInfo()->characterAnimator;
  for (const bool hasStabbed : {true, false}) {
    if (hasStabbed) battle.room.other.Call(eve, To::Others, "AnimateKnifeAttack");
    battle.scene.Run(0.6);  // now she has her gun again, but here one sees it only later
    battle.room.other.Call(eve, To::Others, "ReloadRPC");
    battle.scene.Frames(2);
    battle.room.other.Call(eve, To::Others, "AnimateReloadingRPC", {2.0f});  // as fits the clip of her own hands
    battle.scene.Run(0.3);
    battle.opponent->AnimationSyncController()->AnimateMaxHit();
    battle.scene.Run(0.3);
    const StateInfo arms = body.State(1);
    EXPECT_EQ(arms.nameHash, NameHash("Reloading1")) << "shell by shell, under fire, too";
    const float seconds = battle.opponent->PlayerWeaponController()->CurrentWeapon()->CurrentRechargeRate();
    EXPECT_FLOAT_EQ(arms.length / body.GetFloat("SpeedReload"), seconds) << "after a stab: " << hasStabbed;
    battle.scene.Run(seconds);
  }
}

TEST_F(AnimationSync, FeetGoAsFastAsTheGround) {
  const auto pace = [&](float speed, Vec2 told) {
    for (int i = 0; i < 90; ++i) {
      SceneObject& them = battle.opponent->Object();
      them.SetPosition(them.Position() + Vec3(0, 0, speed / 60));
      battle.opponent->AnimationSyncController()->AnimateMovement(told.y, told.x);
      battle.scene.Frames();
    }
    return body.GetFloat("SpeedMultiplier");
  };
  EXPECT_NEAR(pace(5, {0, 1}), 1, 0.02f);
  EXPECT_NEAR(pace(6.1f, {0, 1}), 1.22f, 0.02f);
  EXPECT_NEAR(pace(5, {0, 0.5f}), 1, 0.02f) << "an opponent is before the gun";
  EXPECT_NEAR(pace(2.5f, {0, 0.5f}), 0.5f, 0.02f);
  EXPECT_NEAR(pace(4, {-1, 0}), 1, 0.02f);
  EXPECT_NEAR(pace(0, {0, 0}), 1, 0.02f);
}

TEST_F(AnimationSync, AFootStandsStillWhileItIsDown) {
  const SceneObject& foot = *body.Object().FindChild("Rig/Root/Pelvis/ThighL/ShinL/FootL");
  for (const Vec3 way : {Vec3(0, 0, 5), Vec3(4, 0, 0), Vec3(0, 0, -4)}) {
    std::vector<std::pair<float, float>> heightsAndSpeeds;
    for (int i = 0; i < 180; ++i) {
      const Vec3 was = foot.Position();
      SceneObject& them = battle.opponent->Object();
      them.SetPosition(them.Position() + them.Rotation() * way / 60.0f);
      battle.opponent->AnimationSyncController()->AnimateMovement(Normalized(way).z, Normalized(way).x);
      battle.scene.Frames();
      if (i >= 90) heightsAndSpeeds.emplace_back(foot.Position().y, glm::distance(foot.Position(), was) * 60);
    }
    std::ranges::sort(heightsAndSpeeds);
    float speed = 0;
    for (int i = 0; i < 15; ++i) speed += heightsAndSpeeds[i].second / 15;
    EXPECT_LT(speed, 0.5f);
  }
}

TEST_F(AnimationSync, MyHandsSwayAsIRun) {
  const SceneObject& hand = *myHands.Object().FindChild("Rig/Root/Pelvis/Spine/Chest/ShoulderR/ArmR/ForearmR/HandR");
  const auto place = [&] { return myHands.Object().ToLocal(hand.Position()); };
  const auto sway = [&](float magnitude) {
    float metres = 0;
    for (int i = 0; i < 120; ++i) {
      const Vec3 was = place();
      mine.AnimateSpeedLocal({.magnitude = magnitude, .rawMagnitude = magnitude, .hasMoveInput = magnitude > 0});
      battle.scene.Frames();
      if (i >= 60) metres += glm::distance(place(), was);
    }
    return metres;
  };
  EXPECT_LT(sway(0), 0.02f);
  EXPECT_GT(sway(1), 0.06f);
}

TEST_F(AnimationSync, OthersPointTheirGunsAgainAfterWhateverTheirArmsDid) {
  const std::vector<const char*> deeds[] = {{"AnimateKnifeAttack"},
                                            {"AnimateGrenadeStart", "AnimateGrenadeAttack"},
                                            {"AnimateThrowingRevolver"},
                                            {"AnimateChangeWeaponRemote"},
                                            {"AnimateHeal"},
                                            {"AnimateJump"}};
  for (const std::vector<const char*>& deed : deeds) {
    for (const char* call : deed) Tell(call);
    EXPECT_LT(aim.weight, 1) << deed.front() << " has the arms to itself";
    EXPECT_TRUE(battle.scene.RunUntil([&] { return aim.weight == 1; }, 5)) << deed.front();
  }
}

TEST_F(AnimationSync, OthersLetTheirArmsFinishWhatInterruptsAReload) {
  for (const auto& [call, state] :
       {std::pair("AnimateKnifeAttack", "Attack"), {"AnimateThrowingRevolver", "Revolver_throw_anim"}}) {
    Tell("AnimateReloadingRPC", {0.5f});
    battle.scene.Run(0.5);
    Tell(call);
    ASSERT_TRUE(Shows(body, state, Arms));
    battle.scene.Run(0.2);
    EXPECT_EQ(aim.weight, 0) << state;
    EXPECT_TRUE(battle.scene.RunUntil([&] { return aim.weight == 1; }, 5)) << state;
  }
}

TEST_F(AnimationSync, OthersHoldWhatTheyThrowUntilTheyLetItGo) {
  AnimationSyncController& theirs = *battle.opponent->AnimationSyncController();
  Tell("AnimateGrenadeAttack");  // comes late: no throw is under way here any more
  for (int throws = 0; throws < 2; ++throws) {
    Tell("AnimateGrenadeStart");
    for (const auto flinch : {&AnimationSyncController::AnimateMaxHit, &AnimationSyncController::AnimateLeftHit}) {
      (theirs.*flinch)();
      battle.scene.Run(0.5);
      EXPECT_EQ(body.State(Arms).nameHash, NameHash("Ready")) << "under fire, too";
    }
    Tell("AnimateGrenadeAttack");
    EXPECT_TRUE(Shows(body, "Throw", Arms));
    theirs.AnimateMaxHit();
    battle.scene.Frames(5);
    EXPECT_EQ(body.State(Arms).nameHash, NameHash("Throw")) << "nor does a hit end the throw";
    EXPECT_TRUE(Shows(body, "Free", Arms));
  }
}

TEST_F(AnimationSync, OthersSeeWhatIDo) {
  mine.AnimateAim(true);
  mine.AnimateKnifeAttack();
  mine.AnimateJumpStart(false);
  mine.AnimateShooting();  // the others hear of shots in another way
  const std::string heard = battle.room.Heard();
  for (const char* call : {"AnimateAim (1)", "AnimateKnifeAttack ()", "AnimateJumpStart (0)"})
    EXPECT_NE(heard.find(call), std::string::npos) << heard;
}

TEST_F(AnimationSync, ISeeWhatOthersDo) {
  AnimationSyncController& theirs = *battle.opponent->AnimationSyncController();
  std::string story;
  theirs.KnifeEntered += [&] { story += "knife "; };
  theirs.KnifeExited += [&] { story += "put away "; };

  Tell("AnimateJumpStart", {false});
  EXPECT_TRUE(Shows(body, "Air", Legs));
  theirs.FinishJumpTPS();  // does nothing, since the character is still in the air
  EXPECT_FALSE(Shows(body, "Move", Legs));
  Tell("AnimateJumpFinish");
  theirs.FinishJumpTPS();
  EXPECT_TRUE(Shows(body, "Move", Legs));

  Tell("AnimateDash", {true});
  EXPECT_TRUE(Shows(body, "Dash", Legs));
  Tell("AnimateDash", {false});
  EXPECT_TRUE(Shows(body, "Move", Legs));

  Tell("AnimateKnifeAttack");
  EXPECT_TRUE(Shows(body, "Attack", Arms));
  EXPECT_TRUE(Shows(body, "Free", Arms));
  Tell("AnimateChangeWeaponRemote");
  EXPECT_TRUE(Shows(body, "Change_weapons_Up", Arms));
  EXPECT_TRUE(Shows(body, "Free", Arms));
  EXPECT_FALSE(Shows(body, "Change_weapons_Down", Arms)) << "once is enough";

  Tell("AnimateHeal");
  EXPECT_TRUE(Shows(body, "Medic_anim", Arms));
  EXPECT_TRUE(Shows(body, "Free", Arms));
  EXPECT_FALSE(Shows(body, "Medic_anim", Arms));

  Tell("AnimateSpawn");
  EXPECT_TRUE(Shows(body, "Spawned", Legs));
  EXPECT_TRUE(Shows(body, "Move", Legs));
  EXPECT_EQ(battle.room.Heard().find("AnimateSpawn"), std::string::npos) << "who hears it sends nothing";

  theirs.AnimateDeathRemote(true);
  EXPECT_TRUE(Shows(body, "Dead", Legs));
  EXPECT_TRUE(battle.scene.RunUntil([&] { return aim.weight == 0; }, 5));
  theirs.AnimateDeathRemote(false);
  EXPECT_TRUE(Shows(body, "Move", Legs));
  EXPECT_TRUE(battle.scene.RunUntil([&] { return aim.weight == 1; }, 5)) << "and points the gun again";
  EXPECT_EQ(story, "knife put away ");
}

}  // namespace
}  // namespace game

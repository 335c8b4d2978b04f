#include <gmock/gmock.h>

#include "engine/animation/AimSolver.h"
#include "engine/animation/Animator.h"
#include "engine/core/Random.h"
#include "engine/navigation/Navigation.h"
#include "engine/render/Camera.h"
#include "game/data/settings/SettingsModel.h"
#include "game/player/movement/TackleController.h"
#include "game/player/movement/TestMover.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/session/room/PhotonTransformViewCustom.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

using enum PlayerStateController::PlayerState;

struct PlayerMove : testing::Test {
  PlayerMove() {
    state.StateChanged += [this](PlayerStateController::PlayerState now) { story += std::string(EnumName(now)) + " "; };
    battle.opponent->Object().SetPosition({20, 0.9f, 0});  // out of the way
    battle.scene.Run(1);
    story.clear();
  }
  void Slide() {
    battle.input.move = {0, 1};
    battle.scene.Run(1.1);
    battle.input.Tackle.Raise();
  }
  void PressJump() {
    battle.input.jumps = true;
    battle.scene.Frames();
    battle.input.jumps = false;
  }
  Vec3 At() const { return me.Object().Position(); }
  Vec3 Velocity() const { return mover.Velocity(); }

  TestBattle battle{MovingPlayer()};
  TestPlayer& me = *battle.me;
  PlayerMoveController& mover = *me.Object().Find<PlayerMoveController>();
  PlayerStateController& state = *me.StateController();
  TackleController& tackle = *me.Object().Find<TackleController>();
  std::string story;
};

TEST_F(PlayerMove, TheFirstFrameAfterThePressMoves) {
  const Vec3 before = At();
  battle.input.move = {0, 1};
  battle.scene.Frames();
  EXPECT_GT(At().z, before.z);
  battle.scene.Run(0.2);
  EXPECT_GT(Velocity().z, 4.5f);
  battle.scene.Run(0.5);
  const float full = Velocity().z;
  EXPECT_NEAR(full, 5 * 1.22f, 0.01f) << "a sprint";

  battle.input.move = {0, 0};
  battle.scene.Run(0.15);
  EXPECT_LT(Velocity().z, full / 10);
  battle.scene.Run(1);
  EXPECT_EQ(Velocity(), Vec3(0));
  EXPECT_EQ(story, "");
}

TEST_F(PlayerMove, EndsAtTheSamePlaceAtEveryFrameRate) {
  constexpr double Start = 1.2;  // seconds until a runner may slide
  struct Case {
    const char* what;
    double prepares;  // seconds that the player runs before `begin`
    std::function<void()> begin;
    Vec2 stick;
    double lasts;
    float z = 0;  // where the player starts
  };
  const auto nothing = [] {};
  const auto tackle = [this] { battle.input.Tackle.Raise(); };
  const auto jump = [this] { PressJump(); };
  constexpr Vec2 Ahead{0, 1}, Back{0, -1}, Right{1, 0}, None{0, 0};
  const Case cases[] = {{"run", 0, nothing, Ahead, 0.6},
                        {"stop", Start, nothing, None, 0.3},
                        {"turn back", Start, nothing, Back, 0.6},
                        {"slide", Start, tackle, Ahead, 0.9},
                        {"slide sideways", Start, tackle, Right, 0.9},
                        {"jump up", Start, jump, Ahead, 0.3},
                        {"jump", Start, jump, Ahead, 0.9},
                        {"fall", Start, nothing, Ahead, 0.6, 50 - 7},
                        {"slide over an edge", Start, tackle, Ahead, 0.6, 50 - 9}};
  for (const Case& what : cases) {
    Vec3 usual{0};
    for (const Pace& pace : Paces) {
      battle.input.move = {0, 0};
      battle.scene.Run(5);
      me.Object().SetPosition({0, 0.9f, what.z});
      battle.scene.Run(0.5);
      battle.input.move = {0, 1};
      battle.scene.Run(what.prepares);
      const Vec3 start = At();
      what.begin();
      battle.input.move = what.stick;
      pace.Run(what.lasts);
      const Vec3 way = At() - start;
      if (usual == Vec3(0)) usual = way;
      const float apart = pace.rate > 60 ? 0.1f : 0.005f;  // shorter steps end a little elsewhere
      EXPECT_LT(glm::distance(way, usual), 0.03f * glm::length(usual) + apart)
          << what.what << " at " << pace.rate << (pace.hasHitch ? " with a hitch: " : ": ") << way.x << " " << way.y
          << " " << way.z << " instead of " << usual.x << " " << usual.y << " " << usual.z;
    }
  }
}

TEST_F(PlayerMove, GoesSlowerAsideAndBack) {
  const auto speed = [this](Vec2 stick) {
    battle.input.move = stick;
    battle.scene.Run(1);
    return glm::length(Velocity());
  };
  EXPECT_NEAR(speed({1, 0}), 5 * 0.8f, 0.01f);
  EXPECT_GT(mover.TargetSpeedSide(), 0) << "as others see it";
  mover.StartDash();
  battle.scene.Run(0.1);
  EXPECT_GT(Velocity().x, 3 * std::abs(Velocity().z)) << "a dash goes where one runs";
  state.SetState(Idle);
  EXPECT_NEAR(speed({0, -1}), 5 * 0.7f, 0.01f);
  EXPECT_LT(mover.TargetSpeedStraight(), 0);
  EXPECT_NEAR(speed({0, 0.8f}), 5 * 0.8f, 0.01f) << "not far enough for a sprint";
  me.CameraInfo()->cameraHolder->SetRotation(FromEuler({0, 90, 0}));
  speed({0, 1});
  EXPECT_GT(Velocity().x, 5) << "to where one looks";
  me.isStunned = true;
  EXPECT_EQ(speed({0, 1}), 0);
}

TEST_F(PlayerMove, TellsEachStepAndJumpToWhoCountsThem) {
  float way = 0;
  std::string jumps;
  Broadcaster::On<LocalPlayerMoved>() += [&](const LocalPlayerMoved& moved) { way += moved.way.z; };
  Broadcaster::On<LocalPlayerJumped>() +=
      [&](const LocalPlayerJumped& jumped) { jumps += jumped.isTakeOff ? "up " : "down "; };
  me.Object().SetPosition(At() - Vec3(0, 0, 3));
  battle.scene.Frames(2);
  EXPECT_NEAR(way, 0, 0.01f) << "was put there";
  const float start = At().z;
  battle.input.move = {0, 1};
  battle.scene.Run(1);
  PressJump();
  battle.scene.Run(1);
  EXPECT_NEAR(way, At().z - start, 0.2f);
  EXPECT_EQ(jumps, "up down ");
}

TEST_F(PlayerMove, JumpsLowerSoonAfterAJump) {
  const auto jump = [this] {
    const float ground = At().y;
    float top = ground;
    PressJump();
    battle.scene.RunUntil([&] {
      top = std::max(top, At().y);
      return Velocity().y == 0;
    });
    return top - ground;
  };
  const float first = jump();
  EXPECT_NEAR(first, 0.85f, 0.1f);
  EXPECT_EQ(story, "Jumping Idle ");
  EXPECT_LT(jump(), first * 0.8f);
  battle.scene.Run(2.5);
  EXPECT_NEAR(jump(), first, 0.01f);
  SettingsModel::Instance().CurrentConfig().Jump = 0;
  EXPECT_EQ(jump(), 0) << "switched off";
}

TEST_F(PlayerMove, FliesOnAndFeelsTheGround) {
  const SceneObject& eye = *Scenes::FindNamed("Shake");
  const float height = eye.LocalPosition().y;
  battle.input.move = {0, 1};
  battle.scene.Run(1);
  PressJump();
  battle.scene.Frames(10);
  battle.input.move = {0, 0};
  battle.scene.Run(0.15);
  EXPECT_GT(Velocity().z, 1.5f) << "in the air nobody stops at once";
  float lowest = height;
  for (int frame = 0; frame < 60; ++frame, battle.scene.Frames()) lowest = std::min(lowest, eye.LocalPosition().y);
  EXPECT_LT(lowest, height - 0.05f) << "one's view dips";
}

TEST_F(PlayerMove, AnExplosionRollsOnesView) {
  const SceneObject& eye = *Scenes::FindNamed("Shake");
  for (const WeaponSlotType by : {WeaponSlotType::MainPrimary, WeaponSlotType::Ability}) {
    me.LocalPlayerGetsDamage.Raise({.PlayerReference = me.CameraInfo()->cameraTransform, .WeaponSlotType = by});
    float most = 0;
    for (int frame = 0; frame < 30; ++frame, battle.scene.Frames())
      most = std::max(most, std::abs(DeltaAngle(0, ToEuler(eye.LocalRotation()).z)));
    EXPECT_EQ(most > 0.5f, by == WeaponSlotType::Ability) << most;
  }
}

TEST_F(PlayerMove, TacklesAlongTheGroundAndStandsAgain) {
  const auto& holder = *me.CameraInfo()->cameraHolder;
  auto& body = *me.Object().Find<CharacterController>();
  const float eyes = holder.LocalPosition().y, ground = At().y;
  battle.input.Tackle.Raise();
  EXPECT_EQ(tackle.CurrentState(), TackleController::TackleState::None) << "one slides out of a run";
  Slide();
  battle.scene.Run(0.4);
  EXPECT_EQ(tackle.CurrentState(), TackleController::TackleState::Sliding);
  EXPECT_EQ(body.height, 0.9f);
  EXPECT_NEAR(At().y + mover.HeightOffset(), ground, 0.01f) << "others see it as high as before";
  EXPECT_NEAR(Velocity().z, 5 * 1.6f, 0.01f);
  EXPECT_FALSE(tackle.StartTackle());
  battle.input.Tackle.Raise();
  EXPECT_FALSE(tackle.InterruptTackle()) << "one stands up already";
  battle.scene.Run(0.4);
  EXPECT_EQ(story, "Tackle Idle ");
  EXPECT_EQ(holder.LocalPosition().y, eyes);
  EXPECT_EQ(body.height, 1.8f);
  EXPECT_NEAR(At().y, ground, 0.01f);
  EXPECT_FALSE(tackle.StartTackle()) << "it has to wait";
  battle.scene.Run(4);
  EXPECT_TRUE(tackle.StartTackle());
  battle.input.move = {1, 0};
  battle.scene.Run(0.4);
  EXPECT_EQ(tackle.CurrentState(), TackleController::TackleState::Sliding) << "as far as the first time";
  EXPECT_GT(Velocity().x, 0.5f) << "to where one steers";
  EXPECT_GT(Velocity().z, 2 * Velocity().x) << "but only a little";
  EXPECT_NE(battle.room.Heard().find(" TackleTPS"), std::string::npos) << "for all to see";
}

TEST_F(PlayerMove, OthersSeeASlideAsLowAsItIs) {
  Slide();
  battle.opponent->CharacterInfo()->characterAnimator->SetBool("Sliding", true);
  battle.scene.Run(0.4);
  EXPECT_NEAR(battle.opponent->HeadPoint()->Position().y, me.CameraInfo()->cameraTransform->Position().y, 0.15f);
}

TEST_F(PlayerMove, WhoSlidesOverAnEdgeStandsAgain) {
  Slide();
  battle.scene.Run(0.3);
  state.SetState(Jumping);
  battle.scene.Run(0.1);
  ASSERT_EQ(state.CurrentState(), Idle) << "landed, and still sliding";
  battle.input.Tackle.Raise();
  battle.scene.Run(3);
  EXPECT_EQ(me.Object().Find<CharacterController>()->height, 1.8f);
}

TEST_F(PlayerMove, WhoDiesInATackleStaysDead) {
  Slide();
  battle.scene.Frames(5);
  state.SetState(Dead);
  battle.scene.Run(2);
  EXPECT_EQ(story, "Tackle Dead ");
}

TEST_F(PlayerMove, ANewLifeBeginsAtRest) {
  me.Object().SetPosition({0, 30, 0});
  battle.scene.Run(1);
  EXPECT_LT(Velocity().y, -5);
  me.Object().SetPosition({0, 30, 0});
  me.LocalPlayerRespawned.Raise(me);
  battle.scene.Frames();
  EXPECT_GT(At().y, 29.95f);
}

TEST_F(PlayerMove, ComesBackFromBelowTheMap) {
  const Vec3 ground = At();
  me.Object().SetPosition({500, -150, 0});
  battle.scene.Frames(2);
  EXPECT_NEAR(glm::distance(At(), ground), 0, 0.1f);
}

TEST_F(PlayerMove, NobodyRunsIntoTheDead) {
  for (const bool isDead : {false, true}) {
    battle.opponent->Object().SetPosition({0, 0.9f, At().z + 3});
    battle.opponent->isDead = isDead;
    ByteWriter state;
    state.Put(isDead);
    ByteReader told(state.Written());
    battle.opponent->Object().Find<PlayerMoveController>()->ReadState(told);
    const float start = At().z;
    battle.input.move = {0, 1};
    battle.scene.Run(1.5);
    EXPECT_EQ(At().z > start + 5, isDead) << At().z - start;
    battle.input.move = {0, 0};
    battle.scene.Run(1);
  }
}

TEST(OneselfOnFoot, SeesWiderInASprintAndLandsAlsoForOthers) {
  TestBattle battle{MovingPlayer() + R"(, "AnimationSyncController": {}, "CameraFOVController": {},
      "PlayerWeaponController": {})"};
  battle.opponent->Object().SetPosition({20, 0.9f, 0});
  const PlayerMoveController& feet = *battle.me->Object().Find<PlayerMoveController>();
  const Camera& eye = *battle.me->CameraInfo()->mainCamera;
  const float sees = eye.fieldOfView;
  for (const float speed : {1.0f, 0.0f, 1.0f}) {
    battle.input.move = {0, speed};
    battle.scene.Run(2);
    EXPECT_EQ(feet.InSprint(), speed == 1);
    EXPECT_EQ(eye.fieldOfView > sees + 1, speed == 1) << eye.fieldOfView;
  }
  const float running = eye.fieldOfView;
  battle.input.Tackle.Raise();
  battle.scene.Run(0.4);
  EXPECT_GT(eye.fieldOfView, running + 1) << "and in a slide";
  battle.me->Object().SetPosition({0, 0.9f, 0});
  battle.scene.Run(3);
  EXPECT_NEAR(eye.fieldOfView, running, 0.1f) << "who runs on sees as before";
  battle.me->LocalPlayerRespawned.Raise(*battle.me);
  battle.scene.Run(2);
  EXPECT_NEAR(eye.fieldOfView, running, 0.1f) << "also into his next life";
  const Animator& hands = *battle.me->CameraInfo()->fpvRootCameraAnimator;
  EXPECT_GT(hands.GetFloat("MoveMagnitude"), 0.9f);
  battle.input.eAim.Raise();
  battle.scene.Run(1);
  EXPECT_LT(hands.GetFloat("MoveMagnitude"), 0.7f) << "who aims holds his gun still";
  EXPECT_LT(glm::length(feet.Velocity()), 5) << "and walks";
  battle.room.Heard();
  battle.input.jumps = true;
  battle.scene.Frames(2);
  battle.input.jumps = false;
  battle.scene.Run(2);
  EXPECT_NE(battle.room.Heard().find("AnimateJumpFinish"), std::string::npos);
  for (const bool isStunned : {true, false}) {
    battle.me->isStunned = isStunned;
    battle.me->IsStunnedChanged.Raise(isStunned);
    battle.scene.Frames(2);
    EXPECT_THAT(battle.room.Heard(), testing::HasSubstr(isStunned ? "AnimateJumpStart" : "AnimateJumpFinish"))
        << "whoever has stunned one sees it";
  }
}

TEST(OneselfOnFoot, IsFasterInARunnersHelmet) {
  TestBattle battle{MovingPlayer() + R"(, "RuntimePlayerSkinController": {})"};
  battle.opponent->Object().SetPosition({20, 0.9f, 0});
  battle.input.move = {0, 1};
  const auto speedIn = [&](const char* helmet) {
    battle.me->SkinController()->SendCurrentConfiguration({helmet, "HeadM1", "BodyM1", BodyType::HumanMale});
    battle.scene.Run(1);
    return battle.me->PlayerMoveController()->Velocity().z;
  };
  const float usual = speedIn("HelmetM1");
  for (const int health : {1000, 500}) {
    battle.me->health.hp = health;
    EXPECT_NEAR(speedIn("HelmetM2"), usual * 1.05f, 0.02f) << "with health " << health;
  }
}

TEST(OnesOwnHands, HoldTheGunAslantInASlide) {
  TestBattle battle{MovingPlayer() + R"(, "AnimationSyncController": {})"};
  battle.input.move = {0, 1};
  battle.scene.Run(2);
  battle.input.Tackle.Raise();
  Animator& hands = *battle.me->CameraInfo()->fpvRootCameraAnimator;
  const auto seen = [&] { return battle.scene.Run(0.3), hands.State().nameHash; };
  EXPECT_EQ(seen(), NameHash("Slide"));
  hands.SetBool("IsAim", true);
  EXPECT_EQ(seen(), NameHash("Aim"));
  hands.SetBool("IsAim", false);
  battle.scene.Run(1);
  EXPECT_NE(seen(), NameHash("Slide"));
}

// This client learns that a player is back from the player's call or from its state, whichever comes first.
TEST(OthersOnTheirFeet, RiseOnceAsTheyComeBack) {
  TestBattle battle{MovingPlayer() + R"(, "AnimationSyncController": {})"};
  TestPlayer& eve = *battle.opponent;
  const Animator& body = *eve.CharacterInfo()->characterAnimator;
  const auto tell = [&](bool isDead) {
    ByteWriter state;
    state.Put(isDead);
    ByteReader told(state.Written());
    eve.Object().Find<PlayerMoveController>()->ReadState(told);
  };
  for (const bool isWordFirst : {true, false}) {
    eve.PlayerMoveController()->FakeDeath();
    eve.isDead = true;
    tell(true);
    battle.scene.Run(1);
    eve.isDead = false;
    isWordFirst ? eve.RemotePlayerRespawned.Raise(eve) : tell(false);
    if (isWordFirst) battle.scene.Frames(), tell(true);  // a state from before, which the word has overtaken
    battle.scene.Run(0.2);
    const float risen = body.State().time;
    EXPECT_EQ(body.State().nameHash, NameHash("Spawned"));
    isWordFirst ? tell(false) : eve.RemotePlayerRespawned.Raise(eve);
    battle.scene.Frames();
    EXPECT_GT(body.State().time, risen) << isWordFirst;
    battle.scene.Run(2);
  }
  battle.room.Heard();
  for (const bool isDead : {true, false}) {
    battle.me->PlayerMoveController()->OnLocalPlayerDeathStateChanged(isDead, /*forced=*/true);
    battle.scene.Run(0.5);
  }
  EXPECT_EQ(battle.room.Heard().find("AnimateSpawn"), std::string::npos) << "a third word would come late as well";
}

TEST(OthersOnTheirFeet, LandAndPointTheirGunsAgainAfterAThrow) {
  TestBattle battle{MovingPlayer() + R"(, "AnimationSyncController": {})"};
  const Animator& body = *battle.opponent->CharacterInfo()->characterAnimator;
  const AimSolver& aim = *body.Object().Find<AimSolver>();
  const auto see = [&](const char* motion, const NetValues& how = {}) {
    battle.room.other.Call(battle.opponent->View()->netId, To::Others, motion, how);
    battle.scene.Run(1);
  };
  see("AnimateJumpStart", {false});
  see("AnimateJumpFinish");
  EXPECT_EQ(body.State().nameHash, NameHash("Move"));
  for (const char* flinch : {"HitFront", "HitFromRight", "HitFromLeft"}) {
    battle.opponent->PlayerMoveController()->TryAnimateHit();
    battle.scene.Frames(5);
    EXPECT_EQ(body.State(/*layer=*/1).nameHash, NameHash(flinch)) << flinch;
    battle.scene.Run(1);
  }
  for (int slide = 0; slide < 2; ++slide) {
    for (const auto& [call, state] : {std::pair("TackleTPS", "Slide"), {"InterruptTackleTPS", "Move"}}) {
      see(call);
      EXPECT_EQ(body.State().nameHash, NameHash(state)) << call << " " << slide;
    }
  }
  see("TackleTPS");
  battle.scene.Run(1);
  EXPECT_EQ(body.State().nameHash, NameHash("Move")) << "though his client has fallen silent";
  see("AnimateGrenadeStart");
  see("AnimateGrenadeAttack");
  battle.scene.Run(2);
  PlayerMoveController& feet = *battle.opponent->Object().Find<PlayerMoveController>();
  for (const float speed : {1.0f, 0.0f}) {
    feet.SetTargetSpeedStraight(speed);
    battle.scene.Run(2);
    EXPECT_NEAR(aim.weight, 1 - speed, 0.01f) << "who runs holds it down";
    EXPECT_NEAR(body.GetFloat("SpeedStraight"), speed, 0.01f) << "and his legs run ahead";
  }
  feet.SetTargetSpeedStraight(1);
  see("AnimateReloadingRPC", {0.3f});
  feet.SetTargetSpeedStraight(0);
  battle.scene.Run(0.5);
  EXPECT_EQ(aim.weight, 0) << "who stops still reloads";
  feet.SetTargetSpeedStraight(1);
  battle.opponent->isStunned = true;
  battle.scene.Run(2);
  EXPECT_NEAR(body.GetFloat("SpeedStraight"), 0, 0.01f) << "the stunned don't run on the spot";
}

// The opponent does what I do, and I see it over a bad connection.
TEST_F(PlayerMove, OthersAreSeenToMoveSmoothly) {
  Servers::Between() = {.delay = 0.06, .jitter = 0.02, .loss = 0.05f};
  SceneObject& other = battle.opponent->Object();
  battle.opponent->View()->observed = {"PhotonTransformViewCustom"};
  std::vector<float> steps;
  float top = 0;
  for (int frame = 0; frame < 60 * 60; ++frame) {
    const int second = frame / 60 % 7;  // runs around six corners, then rests
    battle.input.move = {0, second < 6 ? 1 : 0};
    me.CameraInfo()->cameraHolder->SetRotation(FromEuler({0, 60.0f * second, 0}));
    battle.input.jumps = frame % 180 == 150;
    if (frame % 6 == 0) {
      ByteWriter state;
      me.Object().Find<PhotonTransformViewCustom>()->WriteState(state);
      battle.room.other.SayState(battle.opponent->View()->netId, {state.Written()});
    }
    const Vec3 before = other.Position();
    battle.scene.Frames();
    const float step = glm::distance(other.Position(), before);
    constexpr float Moving = 0.02f;
    if (frame > 60 && step > Moving) steps.push_back(step);
    top = std::max(top, other.Position().y);
  }
  std::ranges::sort(steps);
  EXPECT_LT(steps.back(), 2 * steps[steps.size() / 2]);
  EXPECT_GT(top, 0.9f + 0.6f) << "and to jump";
}

// Ten minutes on each map, pushing, jumping, sliding and dashing into whatever stands there.
TEST_F(PlayerMove, NobodyGetsStuckClimbsOrFallsOut) {
  constexpr float Away = 1000, Middle = 0.9f;
  engine::Random chance(1);
  auto& holder = *me.CameraInfo()->cameraHolder;
  battle.input.move = {0, 1};
  for (const std::string& name : BattleMaps()) {
    SceneObject& map = SceneObject::Copy(*Resources::Load<SceneObject>(name), {.position = Vec3(Away, 0, 0)});
    const TriangleMesh& ground = *map.FindChild("PlayerCollisionLayer")->Find<MeshCollider>()->mesh;
    const NavMesh ways(ground.points, ground.triangles);
    std::vector<Vec3> corners;
    float highest = 0;
    for (const Vec3 corner : ways.Vertices()) {
      const NavPath way = ways.Plan(map.FindChild("Spawn0")->LocalPosition(), corner);
      if (way.corners.empty() || way.partial) continue;
      corners.push_back(corner);
      highest = std::max(highest, corner.y);
    }
    ASSERT_GT(corners.size(), 300u) << name;

    Vec3 lastPlace{0};
    int still = 0;
    for (int frame = 0; frame < 10 * 60 * 60; ++frame) {
      if (frame % 120 == 0) {
        const Vec3 corner = corners[static_cast<std::size_t>(frame / 120 * 2) % corners.size()];
        me.Object().SetPosition(corner + Vec3(Away, Middle + 0.05f, 0));
      }
      if (frame % 30 == 0) holder.SetRotation(FromEuler({0, chance.Between(0, 360), 0}));
      battle.input.jumps = chance.Below(25) == 0;
      if (chance.Below(200) == 0) battle.input.Tackle.Raise();
      if (state.CurrentState() == Idle && chance.Below(300) == 0) mover.StartDash();
      if (state.CurrentState() == Dash && chance.Below(20) == 0) state.SetState(Idle);
      battle.scene.Frames();

      const Vec3 feet = At() - Vec3(Away, Middle, 0);
      constexpr float Crate = 1.3f;
      ASSERT_TRUE(std::abs(feet.x) < 48 && std::abs(feet.z) < 20 && feet.y > -2)
          << name << " " << feet.x << " " << feet.z;
      if (Velocity().y == 0) ASSERT_LT(feet.y, highest + Crate) << name << " " << feet.x << " " << feet.z;
      still = glm::distance(feet, lastPlace) < 0.01f ? still + 1 : 0;
      lastPlace = feet;
      ASSERT_LT(still, 100) << name << " " << feet.x << " " << feet.z;
    }
    map.DestroyNow();
  }
}

}  // namespace
}  // namespace game

#include "game/abilities/thrown/GrenadeController.h"

#include "engine/audio/Recording.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/testing/StoredPicture.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/audio/AudioHelper.h"
#include "game/player/PlayerTags.h"
#include "game/player/movement/TestMover.h"
#include "game/presentation/ragdoll/RagdollSkeleton.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

// All players have `components`, and I have a grenade.
struct Grenades : testing::Test {
  explicit Grenades(const std::string& components = R"("PlayerAbilityController": {}, "PlayerWeaponController": {},
      "PlayerBuffController": {})")
      : battle(components) {
    battle.me->health.maxHp = battle.opponent->health.maxHp = 1000;
  }
  Ref<GrenadeController> Throw(bool isStunned = false) {
    battle.input.eAbility.Raise(true);
    battle.scene.Run(0.3);
    EXPECT_EQ(battle.me->PlayerWeaponController()->CurrentUseWeapon(), WeaponInternalType::Ability);
    const SceneObject& held = battle.me->PlayerAbilityController()->ActiveAbility()->Object();
    EXPECT_TRUE(held.FindInChildren<Renderer>()->IsActiveAndEnabled()) << "one sees it in one's hand";
    battle.me->isStunned = isStunned;
    battle.input.eAbility.Raise(false);
    battle.scene.RunUntil([] { return bool(Scenes::Find<GrenadeController>()); }, 1);
    return Scenes::Find<GrenadeController>();
  }
  // Throws a grenade, removes it, and returns the speed that it had.
  float ThrownSpeed(bool isStunned = false) {
    auto& ability = dynamic_cast<ActiveAbilityController&>(*battle.me->PlayerAbilityController()->ActiveAbility());
    ability.SetCurrentPoints(float(ability.Preset().PointsToUse));
    const Ref<GrenadeController> grenade = Throw(isStunned);
    const float speed = glm::length(grenade->Object().Find<Body>()->Velocity());
    grenade->Object().DestroyNow();
    battle.scene.Run(2);
    return speed;
  }
  TestBattle battle;
};

TEST_F(Grenades, HurtLessFurtherOff) {
  const Ref<GrenadeController> grenade = Throw();
  ASSERT_TRUE(grenade);
  EXPECT_GT(glm::length(grenade->Object().Find<Body>()->Velocity()), 8);
  battle.scene.Run(0.6);
  EXPECT_EQ(battle.me->PlayerWeaponController()->CurrentUseWeapon(), WeaponInternalType::Main);
  EXPECT_FALSE(battle.me->PlayerAbilityController()->ActiveAbility()->Available());

  // The grenade lies 4.5 m from me and 5.5 m from the opponent. Up to 3 m it hurts fully, from 6 m on not at all.
  battle.mate->Object().SetPosition({1, 0.9f, 4.5f});
  grenade->Object().SetPosition({0, 0.2f, 4.5f});
  grenade->Object().Find<Body>()->SetVelocity(Vec3(0));
  battle.scene.RunUntil([&] { return !grenade; }, 5);
  EXPECT_FALSE(grenade);
  ASSERT_EQ(battle.me->hits.size(), 1u);
  ASSERT_EQ(battle.opponent->hits.size(), 1u);
  EXPECT_NEAR(battle.me->hits[0].damage, 440, 30);
  EXPECT_NEAR(battle.opponent->hits[0].damage, 140, 30);
  EXPECT_TRUE(battle.mate->hits.empty());
}

TEST_F(Grenades, BringNothingToWhoHurtsHimself) {
  int deeds = 0;
  Broadcaster::On<LocalDamageMessageSended>() += [&] { ++deeds; };
  Broadcaster::On<DealDamageToSomebody>() += [&] { ++deeds; };
  const Ref<SceneObject> grenade = NetObject::Create("Abilities/Objects/Grenade", {0, 0.5f, -1}, {1, 0, 0, 0});
  grenade->Find<ThrowableObject>()->ActivateThrow(Vec3(0));
  ASSERT_TRUE(battle.scene.RunUntil([&] { return !grenade; }, 5));
  EXPECT_EQ(battle.me->hits.size(), 1u);
  EXPECT_EQ(deeds, 0) << "no charge for the next one, no task, no mark on the crosshair";
}

TEST_F(Grenades, WaitUntilTheKnifeIsPutAway) {
  battle.opponent->Object().SetPosition({0, 0.9f, 1.5f});
  battle.scene.Frames(2);
  battle.input.eMeleeAttack.Raise();
  battle.input.eAbility.Raise(true);
  EXPECT_EQ(battle.me->PlayerWeaponController()->CurrentUseWeapon(), WeaponInternalType::Melee);
}

TEST_F(Grenades, FlyFastestSomewhatUpwardsAlsoOutOfAStunnedHand) {
  std::vector<float> speeds;
  for (const auto& [up, isStunned] : {std::pair(0.0f, false), {45.0f, false}, {85.0f, true}}) {
    battle.me->CameraInfo()->cameraHolder->SetRotation(FromEuler({-up, 0, 0}));
    speeds.push_back(ThrownSpeed(isStunned));
  }
  EXPECT_GT(speeds[1], speeds[0]);
  EXPECT_GT(speeds[1], speeds[2]);
}

struct GrenadesOfRunners : Grenades {
  GrenadesOfRunners() : Grenades(MovingPlayer() + R"(, "PlayerAbilityController": {}, "PlayerWeaponController": {})") {}
};

TEST_F(GrenadesOfRunners, FlyFastestTheWayOneRuns) {
  battle.opponent->Object().SetPosition({20, 0.9f, 0});  // out of the way
  const auto speedRunning = [&](float ahead) {
    battle.input.move = {0, ahead};
    battle.scene.Run(1);
    return ThrownSpeed();
  };
  const float ahead = speedRunning(1), back = speedRunning(-1);
  EXPECT_GT(ahead, 1.2f * back);
}

TEST_F(Grenades, AreSeenThroughWallsByWhoIsTooNear) {
  for (const auto& [ahead, isSeen] : {std::pair(5.0f, true), {-5.0f, false}, {12.0f, false}}) {
    const Ref<SceneObject> grenade = NetObject::Create("Abilities/Objects/Grenade", {2, 0.5f, ahead}, {1, 0, 0, 0});
    grenade->Find<ThrowableObject>()->ActivateThrow(Vec3(0));
    battle.scene.Frames(2);
    const Material& look = *grenade->FindChild("Model")->Find<Renderer>()->FirstMaterial();
    EXPECT_EQ(look.HasKeyword("_SHOWTHROUGHWALLS_ON"), isSeen) << ahead;
    grenade->DestroyNow();
  }
}

TEST_F(Grenades, OfOnesOwnPulse) {
  Window::Open(Output::Memory, 160, 90);
  Rendering::SetPipeline(Resources::Load<RenderPipelineAsset>("Pipeline/Cinder"));
  const SceneObject& eye = *battle.me->CameraInfo()->cameraTransform;
  for (const auto& [name, channel] : {std::pair("Grenade", 0), {"HealingGrenade", 1}}) {
    const Ref<SceneObject> grenade =
        NetObject::Create(std::string("Abilities/Objects/") + name, eye.Position() + eye.Forward(), {1, 0, 0, 0});
    grenade->Find<ThrowableObject>()->ActivateThrow(Vec3(0));
    grenade->Find<Body>()->kinematic = true;
    int least = 255, most = 0;
    for (int frame = 0; frame < 60; ++frame) {
      battle.scene.Frames();
      const std::vector<std::uint8_t> picture = Screen();
      const std::uint8_t* middle = &picture[(45 * 160 + 80) * 4];
      const int tint = middle[channel] - middle[1 - channel];  // how much redder than green, or greener than red
      least = std::min(least, tint);
      most = std::max(most, tint);
    }
    EXPECT_GT(most, least + 50) << name;
    grenade->DestroyNow();
  }
}

TEST_F(Grenades, HurtNobodyBehindAWall) {
  SceneObject& wall = SceneObject::Create("Wall");
  wall.layer = Layers::Index("Level");
  wall.SetPosition({0, 0, 8});
  wall.Add<BoxCollider>().size = {20, 20, 1};
  const Ref<SceneObject> grenade = NetObject::Create("Abilities/Objects/Grenade", {0, 0.5f, 6}, {1, 0, 0, 0});
  grenade->Find<ThrowableObject>()->ActivateThrow(Vec3(0));
  ASSERT_TRUE(battle.scene.RunUntil([&] { return !grenade; }, 5));
  EXPECT_TRUE(battle.opponent->hits.empty());
}

TEST_F(Grenades, HurtWhoHidesBehindPeople) {
  for (const std::string_view tag : {PlayerTags::FRIEND, PlayerTags::ENEMY, PlayerTags::DEAD}) {
    battle.mate->Object().tag = tag;
    battle.mate->Object().SetPosition({0, 0.9f, 8});
    battle.opponent->hits.clear();
    const Ref<SceneObject> grenade = NetObject::Create("Abilities/Objects/Grenade", {0, 0.5f, 6.5f}, {1, 0, 0, 0});
    grenade->Find<ThrowableObject>()->ActivateThrow(Vec3(0));
    ASSERT_TRUE(battle.scene.RunUntil([&] { return !grenade; }, 5));
    EXPECT_EQ(battle.opponent->hits.size(), 1u) << tag;
  }
}

TEST_F(Grenades, HurtWhoStandsBehindTheFallen) {
  constexpr float Knee = -0.75f;  // the fallen one's chest is as high as other people's knees
  const SceneObject& fallen =
      SceneObject::Copy(*Resources::Load<SceneObject>("People/RagdollM"), {.position = Vec3(0, Knee, 8)});
  fallen.Find<RagdollSkeleton>()->SetActive(false);
  const Ref<SceneObject> grenade = NetObject::Create("Abilities/Objects/Grenade", {0, 0.5f, 6.5f}, {1, 0, 0, 0});
  grenade->Find<ThrowableObject>()->ActivateThrow(Vec3(0));
  ASSERT_TRUE(battle.scene.RunUntil([&] { return !grenade; }, 5));
  EXPECT_EQ(battle.opponent->hits.size(), 1u);
}

TEST_F(Grenades, AreSpentAlsoByWhoDiesAsTheyFly) {
  ASSERT_TRUE(Throw());
  auto& ability = dynamic_cast<ActiveAbilityController&>(*battle.me->PlayerAbilityController()->ActiveAbility());
  for (const bool isCharged : {false, true}) {
    if (isCharged) ability.SetCurrentPoints(float(ability.Preset().PointsToUse));
    battle.me->LocalPlayerStartDying.Raise({});
    battle.me->LocalPlayerRespawned.Raise(*battle.me);
    EXPECT_EQ(ability.Available(), isCharged) << "but only once";
  }
}

TEST_F(Grenades, TakeTheFingerOffTheTrigger) {
  int shots = 0;
  battle.me->PlayerWeaponController()->MainWeaponShot += [&](IWeaponController&) { ++shots; };
  battle.scene.Run(1);
  battle.input.eFireChangeState.Raise(false, true);
  battle.scene.Run(0.3);
  ASSERT_TRUE(Throw());
  EXPECT_GT(std::exchange(shots, 0), 0);
  battle.scene.Run(2);
  EXPECT_EQ(shots, 0);
}

TEST_F(Grenades, ExplodeInTimeHoweverOftenTheyBounce) {
  const Ref<SceneObject> grenade = NetObject::Create("Abilities/Objects/Grenade", {30, 0.5f, 0}, {1, 0, 0, 0});
  grenade->Find<ThrowableObject>()->ActivateThrow(Vec3(0));
  int bounces = 0;
  for (; bounces < 15 && grenade; ++bounces) {
    battle.scene.Run(0.3);
    if (grenade) grenade->Find<Body>()->SetVelocity({0, 1, 0});
  }
  EXPECT_FALSE(grenade);
  EXPECT_GT(bounces, 5) << "one can run away from it";
}

TEST_F(Grenades, OfOthersAreHeardAsTheyLand) {
  SceneObject::Copy(*Resources::Load<SceneObject>("Audio/Board"));
  battle.scene.Frames(2);
  AudioHelper::changeMusicVolume(0);
  const auto loudest = [&] {
    const Recording recording;
    battle.scene.Run(0.5);
    return std::ranges::max(recording.Samples());
  };
  int id = 200070;
  for (const char* kind : {"Grenade", "HealingGrenade"}) {
    EXPECT_EQ(loudest(), 0);
    battle.room.other.Spawn({++id}, false, "Abilities/Objects/" + std::string(kind));  // it appears at my feet
    EXPECT_GT(loudest(), 0.01f) << kind;
    battle.scene.Run(2);
    EXPECT_EQ(loudest(), 0);
    battle.room.other.Call(id, To::Others, "OnDestroyRPC");
    EXPECT_GT(loudest(), 0.01f) << kind << ": and as they explode";
    battle.scene.Run(4);
  }
}

TEST_F(Grenades, FlyAlikeWhateverTheFrameRate) {
  std::vector<Vec3> landed;
  for (const float frameRate : {30.0f, 60.0f, 144.0f}) {
    Clock::SetStepLength(1 / frameRate);
    const Ref<SceneObject> grenade = NetObject::Create("Abilities/Objects/Grenade", {3, 1.5f, 0}, {1, 0, 0, 0});
    grenade->Find<ThrowableObject>()->ActivateThrow({0, 300, 600});
    for (int frame = 0; frame < frameRate; ++frame) Engine::Current().Step(1 / frameRate);
    landed.push_back(grenade->Position());
  }
  for (const Vec3& place : landed) EXPECT_NEAR(glm::distance(place, landed[0]), 0, 0.01f) << place.y << " " << place.z;
}

TEST_F(Grenades, OfTheOtherKindHealTheThrowerAndHisFriends) {
  battle.mate->Object().SetPosition({1, 0.9f, 1});
  const Ref<SceneObject> grenade = NetObject::Create("Abilities/Objects/HealingGrenade", {0, 0.5f, 2}, {1, 0, 0, 0});
  grenade->Find<ThrowableObject>()->ActivateThrow(Vec3(0));
  std::string heard;
  for (int i = 0; i < 30; ++i) heard += battle.room.Heard();
  EXPECT_NE(heard.find("ApplyHeal (250"), std::string::npos) << heard;
  EXPECT_NE(heard.find("ApplyHeal (250"), heard.rfind("ApplyHeal (250")) << "both";
  EXPECT_NE(heard.find("ApplyHeal (60"), std::string::npos) << "and more by and by";
  EXPECT_TRUE(battle.opponent->hits.empty());
  EXPECT_FALSE(grenade);
}

}  // namespace
}  // namespace game

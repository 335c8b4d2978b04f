#include "engine/audio/Recording.h"
#include "engine/audio/Sounds.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Pipeline.h"
#include "engine/render/Renderer.h"
#include "engine/testing/StoredPicture.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/abilities/minefield/Landmine.h"
#include "game/abilities/radar/RadarFX.h"
#include "game/abilities/radar/RadarInstance.h"
#include "game/abilities/thrown/ThrowableObject.h"
#include "game/audio/AudioHelper.h"
#include "game/audio/SoundController.h"
#include "game/battle/BattleEvents.h"
#include "game/data/abilities/AbilityContainers.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/player/Claims.h"
#include "game/player/PlayerTags.h"
#include "game/player/records/PlayerData.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

// I and an opponent ten metres ahead, both with the ability `id`.
struct Finder : testing::Test {
  explicit Finder(const std::string& id) : m_template(id) {
    for (const Ref<TestPlayer>& player : {battle.me, battle.opponent})
      player->model->Weapons.ActiveAbility = AbilityModel(id);
  }
  void Press() {
    battle.me->Story();
    battle.opponent->Story();
    battle.room.Heard();
    Charge();
    battle.input.eAbility.Raise(true);
    battle.scene.Frames(8);
  }
  void Charge() {
    auto& ability = dynamic_cast<ActiveAbilityController&>(*battle.me->PlayerAbilityController()->ActiveAbility());
    ability.SetCurrentPoints(float(ability.Preset().PointsToUse));
  }
  struct Template {
    explicit Template(const std::string& id) {
      if (id == TestEquipment::Ability) return;  // its template is there already
      for (const std::string folder : {"Abilities/ActiveAbilities/FPS/", "Abilities/ActiveAbilities/TPS/"})
        TestScene::Put(folder + TestEquipment::Ability + ".prefab", R"({"template": ")" + folder + id + R"("})");
    }
  } m_template;
  TestBattle battle{
      R"("PlayerAbilityController": {}, "PlayerWeaponController": {}, "RadarInstance": {}, "CharacterController": {})"};
  Ref<RadarInstance> mine = battle.me->Object().Find<RadarInstance>();
  Ref<RadarInstance> theirs = battle.opponent->Object().Find<RadarInstance>();
};

struct Scanner : Finder {
  Scanner() : Finder("ScannerAbility") {}
};

TEST_F(Scanner, AsksTheOwnersOfThoseNear) {
  Press();
  EXPECT_NE(battle.room.Heard().find("SetVisibleRequestRPC"), std::string::npos);
  EXPECT_EQ(battle.matesClient.Heard().find("SetVisibleRequestRPC"), std::string::npos) << "friends are seen anyway";
  EXPECT_FALSE(mine->IsMarked());
  battle.scene.Run(1);
  Press();
  EXPECT_EQ(battle.room.Heard().find("SetVisibleRequestRPC"), std::string::npos) << "while one sees them";
  battle.scene.Run(10);
  battle.opponent->Object().SetPosition({0, 1, 45});
  Press();
  EXPECT_EQ(battle.room.Heard().find("SetVisibleRequestRPC"), std::string::npos);
}

TEST_F(Scanner, ShowsHowFarItReaches) {
  Press();
  const auto spheres = Scenes::FindAll<RadarFX>();
  ASSERT_EQ(spheres.size(), 1);
  const Ref<RadarFX> sphere = spheres[0];
  const float first = sphere->Object().LocalScale().x;
  float last = 0;
  EXPECT_TRUE(battle.scene.RunUntil([&] {
    if (sphere) last = std::max(last, sphere->Object().LocalScale().x);
    return !sphere || !sphere->IsPlaying();
  }));
  const auto& preset = battle.me->PlayerAbilityController()->ActiveAbility()->Preset();
  EXPECT_LT(first, last / 2);
  EXPECT_NEAR(last, 2 * dynamic_cast<const ScanerAbilityContainer&>(preset).radius, 0.5f);
  constexpr const char* OnTheGround = "_SFX_SONARGRENADE_ON";
  EXPECT_TRUE(battle.scene.RunUntil([&] { return !Shaders::HasKeyword(OnTheGround); }, 10)) << "and it ends";
}

TEST_F(Scanner, LeavesBotsOfOnesOwnTeamAlone) {
  battle.opponent->isBot = true;
  Press();
  EXPECT_NE(battle.room.Heard().find("SetVisibleRequestRPC"), std::string::npos);
  battle.scene.Run(10);
  battle.opponent->model->Team = battle.me->model->Team;
  Press();
  EXPECT_EQ(battle.room.Heard().find("SetVisibleRequestRPC"), std::string::npos);
}

TEST_F(Scanner, FindsMeForAsLongAsIAmTold) {
  std::string story;
  mine->VisibilityStateChanged += [&](bool isVisible) { story += isVisible ? "seen " : "hidden "; };
  Broadcaster::On<ScannableObjectStateChanged>() += [&] { story += "on my own screen, too "; };
  const int me = battle.me->View()->netId;
  battle.opponent->model->Weapons.ActiveAbility = AbilityModel("RadarAbility");
  battle.room.other.Call(me, To::Others, "SetVisibleRequestRPC", {2, 1.0f});
  battle.scene.Run(0.8);
  battle.room.other.Call(me, To::Others, "SetVisibleRequestRPC", {2, 1.0f});
  battle.scene.Run(0.8);
  EXPECT_EQ(story, "seen ");
  battle.scene.Run(0.5);
  EXPECT_EQ(story, "seen hidden ");
  battle.room.other.Call(me, To::Others, "SetVisibleRequestRPC", {2, 1.0f});
  battle.scene.Frames(10);
  EXPECT_TRUE(mine->IsMarked());
  battle.me->isDead = true;
  battle.scene.Frames(2);
  EXPECT_FALSE(mine->IsMarked()) << "nobody comes back marked";
}

TEST_F(Scanner, FindsABotForAWhileOnlyAlsoWhenItsMasterLeaves) {
  const auto bot = NetObject::Create("Other", {0, 1, 5}, {1, 0, 0, 0}, {}, Owned::ByRoom)->Find<TestPlayer>();
  bot->model->Team = Team::red;
  bot->model->Controller = bot;
  Room::Current().SetMaster(*Room::Current().Player(battle.opponent->View()->Owner()));
  battle.scene.Frames(5);
  const auto radar = bot->Object().Find<RadarInstance>();
  const Bytes marked{1};
  ByteReader told(marked);
  radar->ReadState(told);
  battle.scene.Run(1);
  battle.room.other.Leave();
  battle.scene.Run(1);
  EXPECT_TRUE(bot->IsControlable() && radar->IsMarked());
  battle.scene.Run(10);
  EXPECT_FALSE(radar->IsMarked());
}

struct Stunner : Finder {
  Stunner() : Finder("StunAbility") {}
};

TEST_F(Stunner, StunsWhoStandsRightBefore) {
  battle.mate->Object().SetPosition({0.5f, 0.9f, 4});
  for (const auto& [ahead, isStunned] : {std::pair(10.0f, false), {-3.0f, false}, {3.0f, true}}) {
    battle.opponent->Object().SetPosition({0, 0.9f, ahead});
    battle.scene.Run(3);
    battle.mate->Story();
    Press();
    EXPECT_EQ(battle.opponent->Story().starts_with("stunned "), isStunned) << ahead;
    EXPECT_TRUE(battle.mate->Story().starts_with("stunned ")) << "friends, too";
    EXPECT_EQ(battle.me->Story(), "");
  }
}

TEST_F(Stunner, IsSeenByOthers) {
  battle.room.other.Call(battle.opponent->View()->netId, To::Others, "OnCurrentAbilityStartedRPC", {});
  battle.scene.Frames(8);
  const Ref<SceneObject> burst = Scenes::FindNamed("Stun");
  ASSERT_TRUE(burst);
  EXPECT_LT(glm::distance(burst->Position(), battle.opponent->Object().Position()), 1.5f);
}

// Abilities that are thrown.
struct Thrown : Finder {
  explicit Thrown(const std::string& id) : Finder(id) { battle.scene.Run(0.5); }
  std::string Throw(double seconds) {
    std::string heard = battle.room.Heard();
    battle.input.eAbility.Raise(true);
    battle.scene.Run(0.4);
    battle.input.eAbility.Raise(false);
    for (double time = 0; time < seconds; time += 8 / 60.0) heard += battle.room.Heard();
    return heard;
  }
};

struct Radars : Thrown {
  Radars() : Thrown("RadarAbility") {}
};

TEST_F(Radars, StickToTheGroundAndScanAsLongAsTheyWork) {
  EXPECT_NE(Throw(3).find("SetVisibleRequestRPC"), std::string::npos);
  TestPeer late;
  late.Enter(Enter::Join, TestRoom::Name, "Zoe");
  battle.scene.Frames(8);
  EXPECT_NE(late.Heard().find("StopAllRPC"), std::string::npos) << "who comes later hears where it is";
  EXPECT_TRUE(battle.scene.RunUntil([] { return !Scenes::Find<ThrowableObject>(); }, 30));
}

// The picture shows my radar behind an opponent's dome.
TEST_F(Radars, LookAsStored) {
  constexpr int Dome = 200070;
  Window::Open(Output::Memory);
  Window::Resize(320, 180);
  Rendering::SetPipeline(Resources::Load<RenderPipelineAsset>("Pipeline/Cinder"));
  SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Hall"));
  battle.me->Object().SetPosition({9.7f, 0.9f, 0});
  battle.me->Object().SetRotation(FromEuler({0, -60, 0}));
  battle.room.other.Spawn({Dome}, false, "Abilities/Objects/Dome", {3.0f, 1000.0f, 8.0f, false});
  battle.scene.Frames(8);
  NetObject::Find(Dome)->Object().SetPosition({3, 0, 5});
  Throw(1.6);
  ExpectStoredPicture("game/abilities/pictures/radar.png");
}

TEST_F(Radars, ShowSomebodyWithoutAGap) {
  Throw(2);
  double last = Clock::Now() + 1;  // when the last mark ends; at first, when the first request must have come
  for (int i = 0; i < 40; ++i) {
    const std::string heard = battle.room.Heard();
    const std::size_t at = heard.find("SetVisibleRequestRPC");
    int sender = 0;
    float seconds = 0;
    if (at != heard.npos && std::sscanf(heard.c_str() + at, "SetVisibleRequestRPC (%d %f", &sender, &seconds) == 2)
      last = Clock::Now() + seconds;
    EXPECT_GT(last, Clock::Now()) << heard;
  }
}

TEST_F(Radars, FlyThroughPeople) {
  battle.opponent->Object().SetPosition({0, 0.9f, 3});
  battle.me->CameraInfo()->cameraHolder->SetRotation(FromEuler({30, 0, 0}));
  Throw(3);
  const Ref<ThrowableObject> radar = Scenes::Find<ThrowableObject>();
  ASSERT_TRUE(radar);
  EXPECT_LT(radar->Object().Position().y, 0.3f) << "to the ground";
}

TEST_F(Radars, LeaveNoWaveBehindWithTheBattle) {
  constexpr std::string_view wave = "_SFX_SONARGRENADE_ON";
  Throw(1);
  ASSERT_TRUE(battle.scene.RunUntil([&] { return Shaders::HasKeyword(wave); }, 3));
  Scenes::Find<ThrowableObject>()->Object().DestroyNow();
  EXPECT_FALSE(Shaders::HasKeyword(wave));
}

TEST_F(Radars, AreSeenWhereTheyStickByWhoeverComesLater) {
  constexpr int Theirs = 200060;
  const Vec3 place{2, 0.1f, 3};
  battle.room.other.Spawn({Theirs}, false, "Abilities/Objects/Radar");
  battle.room.other.Call(Theirs, To::OthersKept, "StopAllRPC", {place});
  battle.scene.Run(0.5);
  const SceneObject& radar = NetObject::Find(Theirs)->Object();
  EXPECT_EQ(radar.Position(), place);
  EXPECT_TRUE(radar.FindChild("Dish")->Find<Renderer>()->IsEnabled());
  battle.room.other.Call(Theirs, To::Others, "PlayGeneralEffect");
  battle.scene.Frames(8);
  const auto color = Scenes::Find<RadarFX>()->Object().FindInChildren<Renderer>()->FirstMaterial()->Get<Vec4>("_Color");
  EXPECT_GT(color.x, color.z) << "red, as all that is theirs";
}

TEST_F(Radars, AreHeardToEnd) {
  constexpr int Theirs = 200060;
  SceneObject::Copy(*Resources::Load<SceneObject>("Audio/Board"));
  battle.scene.Frames(2);
  AudioHelper::changeMusicVolume(0);
  battle.room.other.Spawn({Theirs}, false, "Abilities/Objects/Radar");
  battle.room.other.Call(Theirs, To::Others, "PlayGeneralEffect");
  battle.scene.Run(0.5);
  for (const char* group : {"Use", "Impact", "Ping"}) Sounds::RemoveGroup(group);
  battle.scene.Run(0.5);
  const Recording recording;
  battle.room.other.Call(Theirs, To::Others, "OnDestroyRPC");
  battle.scene.Run(0.5);
  EXPECT_GT(std::ranges::max(recording.Samples()), 0.01f);
}

TEST_F(Radars, LeaveNoSparksBehindWithWhomTheyGo) {
  constexpr int Theirs = 200060;
  battle.room.other.Spawn({Theirs}, false, "Abilities/Objects/Radar");
  for (int times = 0; times < 2; ++times) battle.room.other.Call(Theirs, To::OthersKept, "PlayGeneralEffect", {});
  battle.scene.Run(2);
  const auto hasSparks = [] {
    return std::ranges::any_of(Scenes::FindAll<ParticleSystem>(), [](const auto& one) { return one->IsPlaying(); });
  };
  EXPECT_TRUE(hasSparks());
  battle.room.other.Leave();
  battle.scene.Run(6);
  EXPECT_FALSE(hasSparks());
}

TEST_F(Radars, AreNoLongerInTheHandAsTheyFly) {
  constexpr int Theirs = 200060;
  SceneObject& held = battle.opponent->PlayerAbilityController()->ActiveAbility()->Object();
  held.SetActive(true);
  battle.room.other.Spawn({Theirs}, false, "Abilities/Objects/Radar");
  battle.room.other.Call(Theirs, To::Others, "SetForcePosition", {Vec3(0, 2, 9), Vec3(0, 1, 0)});
  battle.scene.Frames(8);
  EXPECT_FALSE(held.IsSetActive());
}

struct Markers : Thrown {
  Markers() : Thrown("MarkerAbility") {}
};

TEST_F(Markers, FollowWhomOneLooksAt) {
  EXPECT_NE(Throw(2).find("SetVisibleRequestRPC (1 10"), std::string::npos) << "for ten seconds";
}
TEST_F(Markers, MarkAlsoWhoStandsAtArmsLength) {
  battle.opponent->Object().SetPosition({0, 0.9f, 1});
  for (const float down : {0.0f, 35.0f}) {
    Charge();
    battle.me->CameraInfo()->cameraHolder->SetRotation(FromEuler({down, 0, 0}));
    EXPECT_NE(Throw(5).find("SetVisibleRequestRPC"), std::string::npos) << down;
  }
}
TEST_F(Markers, LeaveTheDeadAlone) {
  battle.opponent->isDead = true;
  EXPECT_EQ(Throw(2).find("SetVisibleRequestRPC"), std::string::npos);
}

TEST_F(Markers, MarkOneAtATime) {
  Throw(2);
  battle.opponent->Object().SetPosition({30, 0.9f, 0});
  battle.mate->model->Team = battle.opponent->model->Team;
  battle.mate->Object().SetPosition({0, 0.9f, 10});
  Charge();
  EXPECT_NE(Throw(2).find("SetInvisibleRequestRPC"), std::string::npos);
}

struct EachAbility : Finder, testing::WithParamInterface<const char*> {
  EachAbility() : Finder(GetParam()) {}
};

TEST_P(EachAbility, IsHeardAsOneUsesIt) {
  SceneObject::Copy(*Resources::Load<SceneObject>("Audio/Board"));
  battle.scene.Frames(2);
  AudioHelper::changeMusicVolume(0);
  battle.me->PlayerAbilityController()->ActiveAbility()->Object().Find<SoundController>()->OnCreate();
  battle.scene.Run(0.5);
  const Recording recording;
  Press();
  battle.input.eAbility.Raise(false);
  battle.scene.Run(0.3);
  EXPECT_GT(std::ranges::max(recording.Samples()), 0.01f);
}

INSTANTIATE_TEST_SUITE_P(Abilities, EachAbility,
                         testing::Values("AidKitAbility", "GrenadeAbility", "HealingGrenadeAbility",
                                         "InvincibilityAbility", "InvisibilityAbility", "MarkerAbility",
                                         "MinefieldAbility", "RadarAbility", "ScannerAbility", "ShieldDomeAbility",
                                         "StunAbility"),
                         [](const auto& tested) { return std::string(tested.param); });

struct Domes : Finder {
  Domes() : Finder("ShieldDomeAbility") {}
};

TEST_F(Domes, StandOneAtATimeAndTakeAsMuchAsAPlayer) {
  for (int use = 0; use < 2; ++use) {
    Press();
    battle.scene.Run(3);
  }
  std::vector<Ref<NetObject>> domes = Scenes::FindAll<NetObject>();
  std::erase_if(domes, [](const Ref<NetObject>& thing) { return thing->Object().name != "Dome"; });
  ASSERT_EQ(domes.size(), 1);
  for (const bool stands : {true, false}) {
    domes[0]->Object().Find<IDamageReceiver>()->AddDamageFrom({.damage = battle.me->health.maxHp / 2});
    battle.scene.Frames(2);
    EXPECT_EQ(bool(domes[0]), stands);
  }
}

struct Mines : Thrown {
  Mines() : Thrown("MinefieldAbility") {}
  static auto CountLying() {
    return std::ranges::count_if(Scenes::FindAll<Landmine>(), [](const auto& mine) { return mine->IsUsed(); });
  }
};

TEST_F(Mines, LieOnThisSideOfAWall) {
  SceneObject& wall = SceneObject::Create("Wall");
  wall.layer = Layers::Index("PlayerCollisionLayer");
  wall.SetPosition({0.5f, 0, 0});
  wall.Add<BoxCollider>().size = {0.1f, 10, 10};
  Throw(2);
  EXPECT_EQ(CountLying(), 3);
}

TEST_F(Mines, LieAroundWhoLaidThem) {
  const std::string heard = Throw(2);
  EXPECT_NE(heard.find("InitMinefield"), std::string::npos);
  EXPECT_EQ(CountLying(), 5);
  for (const Ref<Landmine>& mine : Scenes::FindAll<Landmine>())
    EXPECT_EQ(mine->Object().tag, PlayerTags::FRIEND) << "nobody shoots his own";
  const Ref<Landmine> mine = Scenes::Find<Landmine>();
  mine->AddDamageFrom({.damage = 9999});
  EXPECT_FALSE(mine->Object().IsActive());
  battle.scene.Run(35);
  EXPECT_EQ(Scenes::FindAll<Landmine>(Which::All).size(), 0);
  EXPECT_TRUE(battle.me->hits.empty());
}

TEST_F(Mines, LieWheneverKillsHaveChargedThem) {
  for (const int lying : {5, 10}) {
    Throw(2);
    EXPECT_EQ(CountLying(), lying);
    const std::int32_t me = battle.me->View()->netId, victim = battle.opponent->View()->netId;
    NoteKill({.KillerId = me, .VictimId = victim});
    Charge();
  }
}

}  // namespace
}  // namespace game

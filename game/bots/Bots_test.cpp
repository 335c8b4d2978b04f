#include <set>

#include "engine/animation/Animator.h"
#include "engine/render/ParticleSystem.h"
#include "game/battle/Objectives.h"
#include "game/battle/RespawnController.h"
#include "game/battle/score/IKillsController.h"
#include "game/bots/BotController.h"
#include "game/bots/BotHelper.h"
#include "game/bots/BotMoveController.h"
#include "game/bots/BotNavMeshController.h"
#include "game/bots/BotPool.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/player/PlayerTags.h"
#include "game/presentation/IKAimController.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/session/match/MatchRecords.h"
#include "game/session/room/PhotonMessages.h"
#include "game/session/room/PhotonTransformViewCustom.h"
#include "game/weapons/PlayerWeaponController.h"
#include "game/weapons/guns/WeaponController.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

// The server sends a bot. The bot's path begins where I stand, and leads away behind me. A second path begins far away.
struct Bots : testing::Test {
  Bots() {
    TestScene::Put("BotPath/" + Scenes::Active().name + "/path_1.json", R"({"branches": [
        {"info": {"id": 0}, "respawnPoint": {"x": -40}, "points": [{"x": -40}]}]})");
    TestScene::Put("BotPath/" + Scenes::Active().name + "/path_0.json", R"({"branches": [
        {"info": {"id": 0}, "respawnPoint": {"y": 0.9}, "points": [{"z": -10}, {"x": 40, "z": -10}]}]})");
    SceneObject& hub = SceneObject::Create("Hub");
    hub.SetActive(false);
    SetField(hub.Add<BotPool>(), "_botsConfigPreset", R"("Data/BotsConfigContainer")");
    hub.SetActive(true);
    battle.scene.Frames(2);
  }

  void Come(const std::string& data, const std::string& team = "red") {
    BotPackage package;
    const std::string weapon = TestEquipment::Selected().MainWeapons[0].ServerContainer.ToJSON();
    EXPECT_TRUE(ReadJson(R"({"ID": "7", "team": ")" + team + R"(", "name": "Alder", "avatar": 5,
                              "skin": {"sh": "HeadM1", "sb": "BodyM1", "shm": "HelmetM1", "st": 0}, "weapons": [{"d": )" +
                             weapon + R"(}], "info": {"health": 100}, "data": {)" + data + "}}",
                         package));
    if (change) change(package);
    Broadcaster::Raise(package);
    EXPECT_TRUE(battle.scene.RunUntil([this] {
      bot = Scenes::Find<BotController>();
      return bot && bot->PlayerInitialized();
    }));
  }

  static void AddWall(Vec3 middle, Vec3 size) {
    SceneObject& wall = SceneObject::Create("Wall");
    wall.layer = Layers::Index("Level");
    wall.Add<BoxCollider>().size = size;
    wall.SetPosition(middle);
  }

  TestBattle battle;
  Ref<BotController> bot;
  std::function<void(BotPackage&)> change;  // changes what the server sends
};

constexpr const char* Fighter = R"("vision_angle": 120, "vision_distance": 30, "attack_distance": 20,
    "dodge_distance_min": 1, "dodge_distance_max": 2, "dodge_stop_time": 1, "chance_probability_hit": 100)";

TEST_F(Bots, ComeAsTheServerSaysAndWalkTheirPath) {
  change = [](BotPackage& package) { package.info.Armor = 50; };
  Come("");
  EXPECT_EQ(bot->Player().NickName(), "Alder");
  EXPECT_EQ(bot->Player().Health().hp, 100);
  EXPECT_EQ(bot->Player().Health().armor, 50);
  EXPECT_EQ(bot->Player().CurrentAvatarIndex(), 5);
  const Vec3 start = bot->Object().Position();
  battle.scene.Run(2);
  EXPECT_NEAR(glm::distance(start, bot->Object().Position()), 10, 1);
  EXPECT_GT(bot->Player().CharacterInfo()->characterAnimator->GetFloat("SpeedStraight"), 0.8f) << "not sideways";
  const PlayerAppearance look{"HelmetM1", "HeadM1", "BodyM1", BodyType::HumanMale};
  EXPECT_TRUE(*bot->Player().SkinController()->Configuration() == look);
  EXPECT_EQ(battle.scene.Errors(), "");
  Room::Current().SetMaster(*Room::Current().Player(battle.opponent->View()->Owner()));
  for (int frame = 0; frame < 60; ++frame, battle.scene.Frames())
    bot->Object().Find<PhotonTransformViewCustom>()->VerticalLookAngle = 30;
  EXPECT_NEAR(bot->Player().IKAimController()->LookDirection().y, 30, 3) << "as its next host says";
}

// The master may fall silent before it has told of the bot's death, or right after that.
TEST_F(Bots, WhoFellWhileTheirMasterWasSilentBeginANewLifeWithTheNext) {
  battle.me->Object().Add<PlayerWeaponController>();  // an unarmed player can't hurt anybody
  Come("");
  Room& room = Room::Current();
  for (const bool isToldOfDeath : {false, true}) {
    room.SetMaster(*room.Player(battle.opponent->View()->Owner()));
    battle.scene.Frames(8);
    PhotonMessages::SendDamageMessage(*bot->Player().View(), To::All, {.damage = 10000});
    if (isToldOfDeath) bot->Player().KillsController()->PlayerKilled.Raise({});
    battle.scene.Run(1);
    EXPECT_EQ(bot->Object().tag, PlayerTags::DEAD);
    battle.room.other.Say(Op::Master, room.Me().actor);
    battle.scene.Frames(8);
    const Vec3 place = bot->Object().Position();
    battle.scene.Run(0.5);
    EXPECT_LT(glm::distance(place, bot->Object().Position()), 0.1f) << "the dead lie still";
    battle.scene.Run(1);
    EXPECT_EQ(bot->Player().Health().hp, 100) << isToldOfDeath;
    EXPECT_NE(bot->Object().tag, PlayerTags::DEAD) << isToldOfDeath;
  }
}

TEST_F(Bots, HitAsOftenAsTheServerSays) {
  Come(R"("chance_probability_hit": 40, "chance_headshot": 25)");
  std::map<BotShot, int> shots;
  for (int i = 0; i < 4000; ++i) ++shots[bot->DrawShot()];
  EXPECT_NEAR(shots[BotShot::Miss], 2400, 200);
  EXPECT_NEAR(shots[BotShot::Headshot], 400, 100) << "a quarter of the others";
}

TEST_F(Bots, CanBeWalkedBySomethingElse) {
  Come("");
  bot->Enable(false);
  bot->Object().Find<BotMoveController>()->Enable(false);
  BotNavMeshController& legs = *bot->Object().Find<BotNavMeshController>();
  ASSERT_FALSE(BotNavMeshController::GetNavmeshVertices().empty());
  legs.SetSpeed(legs.GetSpeed() / 2);
  legs.SetAcceleration(2 * legs.GetAcceleration());
  legs.SetStoppingDistance(legs.GetStoppingDistance() + 1);
  legs.SetDestinationSafe({15, 0, -10});
  EXPECT_TRUE(legs.HasPath() && !legs.PathPartial());
  battle.scene.Run(1);
  const float left = legs.GetRemainingDistance();
  battle.scene.Run(1);
  EXPECT_NEAR(left - legs.GetRemainingDistance(), legs.GetSpeed(), 0.2f);
  EXPECT_NEAR(glm::length(legs.GetDesiredVelocity()), legs.GetSpeed(), 0.2f);
  legs.DisableAgent();
  battle.scene.Run(1);
  EXPECT_EQ(legs.GetDesiredVelocity(), Vec3(0));
  EXPECT_EQ(legs.GetRemainingDistance(), 0);
  legs.EnableAgent();
  legs.SetDestinationSafe({5000, 0, 0});
  EXPECT_EQ(legs.Destination(), Vec3(15, 0, -10)) << "no way leads there";
}

TEST_F(Bots, ShootWhomTheySee) {
  battle.me->Object().SetPosition({0, 0.9f, 8});
  Come(Fighter);
  battle.scene.Run(2);
  ASSERT_GT(battle.me->hits.size(), 3);
  EXPECT_EQ(battle.me->hits[0].botId, "7");
  EXPECT_LT(glm::distance(bot->Object().Position(), {0, 0.9f, 0}), 5) << "and stay to fight";
  EXPECT_LT(bot->Object().Find<PhotonTransformViewCustom>()->VerticalLookAngle, -2) << "others see how high they aim";
  bot->Player().PlayerWeaponController()->CurrentWeapon()->RestoreFormSnapshot({});
  battle.me->hits.clear();
  battle.scene.Run(3);
  EXPECT_FALSE(battle.me->hits.empty()) << "also once they have fired all that they had";

  battle.scene.Log();
  battle.room.other.Spawn({200002}, false, "PlayerRepresent", {PlayerCreationData{.IsPlayer = true}.Serialize()});
  battle.scene.Frames(3);
  NetObject::Find(200002)->Object().SetPosition((bot->Object().Position() + battle.me->Object().Position()) / 2.0f);
  battle.scene.Run(1);
  EXPECT_EQ(battle.scene.Errors(), "") << "somebody who is only coming stands in the way";
}

// A bot that runs up to its enemy would circle around and never hit.
TEST_F(Bots, FollowAnEnemyOnlyAsFarAsTheyMust) {
  battle.me->Object().SetPosition({0, 0.9f, 4});
  Come(R"("vision_angle": 120, "vision_distance": 30, "attack_distance": 5, "dodge_distance_min": 1,
      "dodge_distance_max": 2, "dodge_stop_time": 1, "chance_counter_attack": 100)");
  battle.scene.Run(2);
  battle.me->Object().SetPosition({0, 0.9f, 14});
  const auto isAtMyToes = [this] {
    return glm::distance(bot->Object().Position(), battle.me->Object().Position()) < 1;
  };
  EXPECT_FALSE(battle.scene.RunUntil(isAtMyToes, 10));
  EXPECT_LT(glm::distance(bot->Object().Position(), battle.me->Object().Position()), 8);
}

// Bots point their guns at the player whom they hit, even while that player walks to and fro.
TEST_F(Bots, PointTheirGunAtWhomTheyHit) {
  for (const float distance : {8.0f, 15.0f, 25.0f}) {
    battle.me->Object().SetPosition({0, 0.9f, distance});
    Come(Fighter);
    std::size_t hits = battle.me->hits.size();
    int shots = 0, beside = 0;
    for (int frame = 0; frame < 10 * 60; ++frame) {
      const float aside = std::sin(float(frame) / 60) * 2;
      battle.me->Object().SetPosition(Vec3(aside, 0.9f, distance));
      battle.scene.Frames();
      if (std::exchange(hits, battle.me->hits.size()) == hits) continue;
      const auto& gun = dynamic_cast<WeaponController&>(*bot->Player().PlayerWeaponController()->CurrentWeapon());
      const SceneObject& muzzle = *gun.Info().tracerPoint;
      const Vec3 way = *BotHelper::FindAim(bot->Player(), *battle.me) - muzzle.Position();
      ++shots;
      beside += Angle(muzzle.Forward(), way) > 3;
    }
    EXPECT_GT(shots, 20);
    EXPECT_LT(beside, 0.05 * shots) << distance;
    bot->Object().DestroyNow();
    battle.scene.Frames(3);
  }
}

TEST_F(Bots, TurnBeforeTheyFireAndTheirGunsFlashNoLongerThanThat) {
  battle.me->Object().SetPosition({0, 0.9f, 8});
  Come(Fighter);
  ASSERT_TRUE(battle.scene.RunUntil([this] { return !battle.me->hits.empty(); }, 5));
  const auto& gun = dynamic_cast<WeaponController&>(*bot->Player().PlayerWeaponController()->CurrentWeapon());
  gun.Info().particlesFire->loop = true;  // burns on, like a flame
  std::size_t hits = 0;
  float farthest = 0;  // degrees between the bot's view and me
  for (int frame = 0; frame < 5 * 60; ++frame) {
    if (frame % 40 == 0) battle.me->Object().SetPosition({frame % 80 == 0 ? 4 : -4, 0.9f, 8});
    battle.scene.Frames();
    const bool isNew = std::exchange(hits, battle.me->hits.size()) != hits;
    if (isNew && frame % 40 > 1)  // the first shot may have been fired before I moved
      farthest = std::max(farthest, bot->Feet().AngleTo(battle.me->Object().Position()));
  }
  EXPECT_GT(hits, 5u);
  EXPECT_LT(farthest, 15);
  EXPECT_TRUE(battle.scene.RunUntil([&] { return gun.Info().particlesFire->IsPlaying(); }, 5));
  for (const Ref<TestPlayer>& player : {battle.me, battle.mate}) player->isDead = true;
  battle.scene.Run(1);
  EXPECT_FALSE(gun.Info().particlesFire->IsPlaying());
}

TEST_F(Bots, RememberWhoHurtsThemFromFar) {
  battle.me->Object().Add<PlayerWeaponController>();
  battle.me->Object().SetPosition({0, 0.9f, 45});
  AddWall({0, 0, 2}, {3, 10, 0.2f});
  Come(R"("counter_attack_hp": 50)");
  PhotonMessages::SendDamageMessage(*bot->Player().View(), To::All, {.damage = 1});
  battle.scene.Run(1.5);
  EXPECT_TRUE(bot->Attacker());
  EXPECT_LT(glm::distance(bot->Object().Position(), battle.me->Object().Position()), 40)
      << "and come for him, as long as they are well";
}

TEST_F(Bots, FireAsFarAsTheirGunReaches) {
  battle.me->Object().SetPosition({0, 0.9f, 12});
  for (const Ref<TestPlayer>& player : {battle.mate, battle.opponent}) player->Object().SetPosition({40, 0.9f, 40});
  change = [](BotPackage& package) { package.weapons[0].RemoteConfig.max_distance = 5; };
  Come(Fighter);
  float farthest = 0;
  for (int frame = 0; frame < 5 * 60; ++frame) {
    battle.scene.Frames();
    if (std::exchange(battle.me->hits, {}).empty()) continue;
    farthest = std::max(farthest, glm::distance(bot->Object().Position(), battle.me->Object().Position()));
  }
  EXPECT_GT(farthest, 1);
  EXPECT_LT(farthest, 6);
}

TEST_F(Bots, SeeWhoIsNearAndBeforeThem) {
  for (const Ref<TestPlayer>& player : {battle.me, battle.mate}) player->Object().SetPosition({40, 0.9f, 40});
  Come(R"("vision_angle": 120, "vision_distance": 10, "attack_distance": 10)");
  battle.scene.Run(1.5);  // until the bot looks where it goes
  for (const float ahead : {-5.0f, 14.0f, 6.0f}) {
    battle.me->Object().SetPosition(bot->Object().Position() + bot->Object().Forward() * ahead);
    battle.scene.Run(0.1);
    EXPECT_EQ(bool(bot->Hands().Enemy()), ahead == 6) << ahead;
  }
}

TEST_F(Bots, SeeNobodyBehindAWall) {
  AddWall({0, 0, 4}, {100, 10, 1});
  for (const Ref<TestPlayer>& player : {battle.me, battle.opponent}) player->Object().SetPosition({0, 0.9f, 8});
  Come(Fighter);
  battle.scene.Run(2);
  EXPECT_FALSE(bot->Hands().Enemy());
}

TEST_F(Bots, SeeAHeadOverAWall) {
  AddWall({0, 0, 4}, {100, 2.6f, 1});
  for (const Ref<TestPlayer>& player : {battle.me, battle.opponent}) player->Object().SetPosition({0, 0.9f, 8});
  Come(Fighter);
  battle.scene.Run(0.5);
  EXPECT_TRUE(bot->Hands().Enemy());
}

TEST_F(Bots, DoNothingWhileTheyAreStunned) {
  battle.me->model->Weapons.ActiveAbility = AbilityModel("StunAbility");
  battle.me->Object().SetPosition({0, 0.9f, 3});
  Come(Fighter);
  ASSERT_TRUE(battle.scene.RunUntil([this] { return battle.me->hits.size() > 1; }, 3));
  bot->Player().TryStun();
  ASSERT_TRUE(battle.scene.RunUntil([this] { return bot->Player().IsStunned(); }, 1));
  battle.scene.Frames(2);
  const std::size_t hits = battle.me->hits.size();
  const Vec3 ahead = bot->Object().Forward();
  battle.me->Object().SetPosition({6, 0.9f, 0});
  battle.scene.Run(0.5);
  EXPECT_EQ(battle.me->hits.size(), hits);
  EXPECT_LT(Angle(bot->Object().Forward(), ahead), 1) << "nor do they look after anybody";
}

TEST_F(Bots, LookPastTheDead) {
  battle.me->isDead = true;
  for (const Ref<TestPlayer>& player : {battle.me, battle.mate})
    player->Object().SetPosition({player == battle.me ? 2 : -2, 0.9f, 8});
  Come(Fighter);
  battle.scene.Run(2);
  EXPECT_TRUE(battle.me->hits.empty());
  EXPECT_FALSE(battle.mate->hits.empty());
}

TEST_F(Bots, StepOutOfTheirFriendsLineOfFire) {
  battle.me->Object().SetPosition({0, 0.9f, 8});
  Come(Fighter);
  battle.scene.Run(2);
  const Vec3 stands = bot->Object().Position();
  battle.scene.Run(2);
  EXPECT_LT(glm::distance(bot->Object().Position(), stands), 0.1f);
  battle.opponent->Object().SetPosition(stands - Vec3(0, 0, 3));
  battle.opponent->Object().SetRotation({1, 0, 0, 0});
  float along = 0;
  for (int frame = 0; frame < 2 * 60; ++frame) {
    const Vec3 before = bot->Object().Position();
    battle.scene.Frames();
    along += glm::dot(bot->Object().Position() - before, bot->Object().Right()) *
             bot->Player().CharacterInfo()->characterAnimator->GetFloat("SpeedSide");
  }
  EXPECT_GT(along, 0) << "their legs go to the same side";
  EXPECT_GT(std::abs(bot->Object().Position().x - stands.x), 0.5f);
}

TEST_F(Bots, LeaveTheirOwnSideAlone) {
  for (const Ref<TestPlayer>& player : {battle.me, battle.mate}) player->Object().SetPosition({40, 0.9f, 40});
  battle.opponent->Object().SetPosition({0, 0.9f, 8});
  Come(Fighter);
  battle.scene.Run(2);
  EXPECT_FALSE(bot->Hands().Enemy());
}

// Bots on the real map, with no living enemy in their way.
struct BotsWithATask : Bots {
  void Begin(GameModeType mode, const char* team) {
    battle.ChangeMode(mode);
    SceneObject::Copy(*Resources::Load<SceneObject>("Maps/Viaduct"));
    battle.scene.Frames(2);
    for (const Ref<TestPlayer>& player : {battle.me, battle.mate, battle.opponent}) player->isDead = true;
    Come(Fighter, team);
    bot->Object().SetPosition(
        FindController<RespawnsCollection>()->For(*bot->Player().CurrentPlayerModel(), mode)[0]->Object().Position());
  }
};

TEST_F(BotsWithATask, TakeOnePointAfterTheOther) {
  Begin(GameModeType::TeamDeathmatchTakePoint, "red");
  const auto points = FindController<IControlPointCollection>()->ControlPoints();
  const auto areTaken = [&] {
    return std::ranges::all_of(points, [](const auto& point) { return point->CurrentOwner() == Team::red; });
  };
  EXPECT_TRUE(battle.scene.RunUntil(areTaken, 90));
}

TEST_F(BotsWithATask, SpreadOverAPoint) {
  Begin(GameModeType::TeamDeathmatchTakePoint, "red");
  const Ref<IControlPoint> point = FindController<IControlPointCollection>()->ControlPoints().front();
  std::set<std::pair<bool, bool>> quarters;
  for (int i = 0; i < 100; ++i) {
    const Vec3 place = point->RandomPositionInside(1), way = place - point->Position();
    ASSERT_TRUE(point->IsInside(place) && way.y == 0) << way.x << " " << way.y << " " << way.z;
    quarters.emplace(way.x > 0, way.z > 0);
  }
  EXPECT_EQ(quarters.size(), 4u);
}

TEST_F(BotsWithATask, PushTheWagonForBlue) {
  Begin(GameModeType::TeamWagonCapture, "blue");
  const auto wagon = FindController<IWagonController>();
  EXPECT_TRUE(battle.scene.RunUntil([&] { return wagon->DistanceRatio() > 0.1f; }, 60));
}

TEST_F(BotsWithATask, StopTheWagonForRed) {
  Begin(GameModeType::TeamWagonCapture, "red");
  const auto wagon = FindController<IWagonController>();
  EXPECT_TRUE(battle.scene.RunUntil([&] { return wagon->Contact().red > 0; }, 60));
}

TEST_F(Bots, RunIntoNobody) {
  SceneObject& other = SceneObject::Create("Somebody");
  other.layer = Layers::Index(PlayerTags::LOCAL_PLAYER);
  other.Add<BoxCollider>().size = {0.8f, 1.8f, 0.8f};
  other.SetPosition({8, 0.9f, -2});
  Come("");
  bot->Enable(false);
  battle.scene.Run(2);  // standing still must not count as being stuck: stuck bots go through others
  bot->Enable(true);
  battle.scene.Run(0.1);  // until the bot stands on the ground
  float nearest = 99;     // metres
  for (int frame = 0; frame < 3 * 60; ++frame, battle.scene.Frames()) {
    nearest = std::min(nearest, glm::distance(bot->Object().Position(), other.Position()));
    ASSERT_NEAR(bot->Object().Position().y, 0.9f, 0.1f) << "it neither sinks nor climbs";
  }
  EXPECT_GT(nearest, 0.5f);
  EXPECT_GT(bot->Object().Position().x, 10) << "but past them";
}

TEST_F(Bots, GoRoundTheWagonWithoutTrembling) {
  Come("");
  bot->Enable(false);
  bot->Feet().Enable(false);
  SceneObject& wagon = SceneObject::Create("Wagon");
  wagon.Add<BoxCollider>().size = {2, 1.8f, 6};
  const auto& edge = std::ranges::min(BotNavMeshController::GetNavmeshVertices(), {}, &Vec3::z);
  for (const float z : {-10.0f, edge.z + 0.1f}) {  // also where the ground ends to the right of the bot
    wagon.SetPosition({6, 0.9f, z});
    bot->Object().SetPosition({0, 0.9f, z});
    battle.scene.Frames(2);
    const Vec3 behind(9, 0.9f, z);
    bot->Object().Find<BotNavMeshController>()->SetDestination(behind);
    int turns = 0;
    float through = 0;  // metres that the bot was inside the wagon
    Vec3 last = bot->Object().Position(), lastWay{0};
    for (int frame = 0; frame < 5 * 60; ++frame) {
      battle.scene.Frames();
      const Vec3 now = bot->Object().Position(), way = now - std::exchange(last, now);
      turns += glm::dot(way, std::exchange(lastWay, way)) < 0;
      if (std::abs(now.x - 6) < 1) through = std::max(through, 3 - std::abs(now.z - z));
    }
    EXPECT_LT(turns, 4) << z;
    EXPECT_LT(through, 0.5f) << z;
    EXPECT_LT(glm::distance(bot->Object().Position(), behind), 0.5f) << z;
  }
}

// Two bots in one place would look like one.
TEST_F(Bots, StayOutOfEachOther) {
  Come("");
  change = [](BotPackage& package) { package.ID = "8"; };
  Come("");
  ASSERT_TRUE(battle.scene.RunUntil([] {
    const auto bots = Scenes::FindAll<BotController>();
    return bots.size() == 2 && std::ranges::all_of(bots, [](const auto& each) { return each->PlayerInitialized(); });
  }));
  std::vector<BotNavMeshController*> legs;
  for (const Ref<BotController>& each : Scenes::FindAll<BotController>()) {
    each->Enable(false);
    each->Feet().Enable(false);
    legs.push_back(&*each->Object().Find<BotNavMeshController>());
  }
  const auto nearest = [&](float seconds) {
    float least = 99;  // metres
    for (int frame = 0; frame < seconds * 60; ++frame, battle.scene.Frames())
      least = std::min(least, glm::distance(legs[0]->Object().Position(), legs[1]->Object().Position()));
    return least;
  };
  const auto go = [&](const std::array<Vec3, 2>& from, const std::array<Vec3, 2>& to) {
    for (std::size_t i = 0; i < 2; ++i) {
      legs[i]->ResetPath();
      legs[i]->Object().SetPosition(from[i]);
    }
    battle.scene.Run(2);  // standing still must not count as being stuck: stuck bots go through others
    for (std::size_t i = 0; i < 2; ++i) legs[i]->SetDestination(to[i]);
  };
  const Vec3 here(0, 0.9f, -10), left(-6, 0.9f, -10), right(6, 0.9f, -10);
  go({here, here}, {here, here});
  EXPECT_GT(nearest(1), 0.7f) << "who came to one place part";
  go({left, right}, {right, left});
  EXPECT_GT(nearest(4), 0.6f) << "who meet pass each other";
  go({here, here + Vec3(0.9f, 0, 0)}, {right, left});
  EXPECT_GT(nearest(2), 0.6f) << "also who stood beside each other";
  for (BotNavMeshController* each : legs) each->Object().SetPosition(here);
  for (BotNavMeshController* each : legs) each->SetDestination(here + Vec3(30, 0, 0));
  battle.scene.Run(1);
  EXPECT_GT(nearest(2), 0.6f) << "who run the same way don't run as one";
}

TEST_F(Bots, MakeRoomForPeople) {
  change = [](BotPackage& package) {
    Broadcaster::Raise(package);
    package.ID = "8";  // Come raises the package again, as a second bot
  };
  for (const bool isOver : {false, true}) {
    Come("");
    EXPECT_EQ(battle.hub.AllPlayerModels().size(), 4u);
    battle.mode.hasEnded = isOver;
    for (const int bot : {7, 8}) Broadcaster::Raise(MatchDelBot{bot});
    battle.scene.Run(1);
    EXPECT_EQ(battle.hub.AllPlayerModels().size(), isOver ? 4u : 3u) << "who is there at the end is in the result";
    EXPECT_EQ(bool(bot), isOver);
  }
}

TEST_F(Bots, SeeNobodyWhoIsInvisible) {
  for (const Ref<TestPlayer>& player : {battle.me, battle.opponent}) {
    player->Object().SetPosition({0, 0.9f, 8});
    player->isInvisible = true;
  }
  Come(Fighter);
  battle.scene.Run(2);
  EXPECT_FALSE(bot->Hands().Enemy());
}

TEST_F(Bots, StandBehindSomethingWhileTheyLoad) {
  AddWall({3, 0, 3}, {3, 10, 0.5f});
  battle.me->Object().SetPosition({0, 0.9f, 8});
  Come(Fighter);
  ASSERT_TRUE(battle.scene.RunUntil([this] { return bot->Hands().IsReloading(); }));
  battle.scene.Run(1.5);
  EXPECT_TRUE(bot->Hands().IsReloading());
  EXPECT_FALSE(BotHelper::FindAim(*battle.me, bot->Player())) << bot->Object().Position().x;
}

TEST_F(Bots, LookForAnotherCoverOnceTheirsIsFound) {
  AddWall({3, 0, 5}, {3, 10, 0.2f});
  battle.me->Object().Add<PlayerWeaponController>();
  Come(R"("counter_attack_hp": 200)");  // after any hit the bot counts as nearly dead
  for (const float where : {8.0f, -4.0f}) {
    battle.me->Object().SetPosition({0, 0.9f, where});
    for (int hit = 0; hit < 4; ++hit) {
      PhotonMessages::SendDamageMessage(*bot->Player().View(), To::All, {.damage = 1});
      battle.scene.Run(0.5);
    }
    EXPECT_FALSE(BotHelper::FindAim(*battle.me, bot->Player())) << where;
  }
}

TEST_F(Bots, ComeBackTwoSecondsAfterPeople) {
  battle.me->Object().Add<PlayerWeaponController>();  // an unarmed player can't hurt anybody
  Come(Fighter);
  PhotonMessages::SendDamageMessage(*bot->Player().View(), To::All, {.damage = 10000});
  EXPECT_TRUE(bot->Player().IsDead());
  battle.scene.Run(6.9);
  EXPECT_TRUE(bot->Player().IsDead());
  battle.scene.Run(0.5);
  EXPECT_FALSE(bot->Player().IsDead());
  EXPECT_TRUE(bot->Player().PlayerWeaponController()->CurrentWeapon()->Object().IsActive());
  const int health = bot->Player().Health().hp;
  PhotonMessages::SendDamageMessage(*bot->Player().View(), To::All, {.damage = 10});
  EXPECT_LT(bot->Player().Health().hp, health) << "at once";
}

}  // namespace
}  // namespace game

#include "game/battle/Objectives.h"
#include "game/battle/pickups/StuffController.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/player/PlayerTags.h"
#include "game/session/room/NetworkObjectPool.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

struct Stuff : testing::Test {
  Stuff() {
    battle.scene.Add<ObjectPool>("Pool");
    ControllersManager::Instance().AddController(battle.me);
    TestScene::Put("Field.prefab", R"({ "name": "Field", "children": [
      { "name": "Spot", "template": "Maps/Parts/Stuff", "position": [0, 0, 6], "components": { "StuffSpawnController": { "radius": 0.5 } } },
      { "name": "Dead", "template": "Maps/Parts/Stuff" } ],
      "components": { "NetObject": { "netId": 77 }, "StuffManager": {
        "_spawners": [{ "_controller": "Spot", "_maxCount": 2, "timer": 0.5 }], "_playerStuffSpawner": "Dead" } } })");
    field = SceneObject::Copy(*Resources::Load<SceneObject>("Field"));
    Scenes::Loaded().Raise(Scenes::Active(), LoadMode::Additive);  // so that calls from others reach the field
    manager = field->Find<IStuffManager>();
    manager->LocalStuffCountUpdated += [this](int count) { story += std::to_string(count) + " "; };
  }
  std::vector<Ref<StuffController>> Lying() const { return Scenes::FindAll<StuffController>(); }
  int FirstId() const { return NetworkObjectPool::Instance()->GetData(Lying().at(0)->Object())->Id; }
  static auto Lay(const std::vector<Vec3>& places) {
    const auto prefab = ObjectPool::FindGameObjectBy(Scenes::FindAll<StuffController>(Which::All).at(0)->Object().name);
    const auto all = NetworkObjectPool::Instance()->MultipleSpawn(*prefab, static_cast<int>(places.size()), places);
    for (const auto& spawned : all)
      PhotonEventsManager::Invoke<PhotonEventsCode::StuffInit>(To::AllKept, spawned.Id, std::vector{spawned.Id}, -1);
    return all;
  }
  void WalkTo(Vec3 place) {
    battle.me->Object().SetPosition(place + Vec3(0, 0.9f, 0));
    battle.scene.Frames(10);
  }
  void Say(std::string call, const NetValues& arguments) {
    battle.room.other.Call(77, To::All, std::move(call), arguments);
    battle.scene.Frames(3);
  }

  TestBattle battle{R"("CharacterController": {})"};
  Ref<SceneObject> field;
  Ref<IStuffManager> manager;
  std::string story;
};

TEST_F(Stuff, IsCollectedAndDroppedByTheDead) {
  battle.scene.Run(2);
  ASSERT_EQ(Lying().size(), 2u) << "no more at once";
  WalkTo({0, 0, 6});
  EXPECT_EQ(story, "1 2 ");
  EXPECT_EQ(manager->LocalPlayerStuffCount(), 2);
  WalkTo({-20, 0, 20});
  EXPECT_EQ(Lying().size(), 0u) << "not at once";
  battle.scene.Run(2);
  EXPECT_EQ(Lying().size(), 2u) << "others take their place";

  battle.mode.hasStarted = false;
  WalkTo({20, 0, 20});
  const std::size_t before = Lying().size();
  battle.me->Object().tag = PlayerTags::DEAD;
  battle.me->isDead = true;
  battle.scene.Frames(3);
  EXPECT_EQ(Lying().size(), before + 2);
  EXPECT_LT(glm::distance(Lying().back()->Object().Position(), Vec3(20, 0, 20)), 2);
  EXPECT_EQ(story, "1 2 0 ");
}

TEST_F(Stuff, IsNoMoreAtOnceInALongBattle) {
  for (int visit = 0; visit < 20; ++visit) {
    battle.scene.Run(1.1);
    WalkTo({0, 0, 6});
    WalkTo({-20, 0, 20});
  }
  EXPECT_EQ(manager->LocalPlayerStuffCount(), 40);
  battle.scene.Run(3);
  EXPECT_EQ(Lying().size(), 2u);
}

TEST_F(Stuff, TheFirstOneGetsItAndOnlyOne) {
  battle.scene.Run(0.6);
  const int id = FirstId();
  const Actor other = battle.opponent->View()->Owner();
  const Vec3 near = battle.opponent->Object().Position();
  battle.opponent->Object().SetPosition({0, 0, 40});
  Say("TryUpdateInfoRPC", {id, std::int16_t{1}});
  EXPECT_EQ(manager->CountOf(other), 0) << "his arms aren't that long";
  battle.opponent->Object().SetPosition(near);
  for (int i = 0; i < 2; ++i) Say("TryUpdateInfoRPC", {id, std::int16_t{300}});
  EXPECT_EQ(manager->CountOf(other), 1);
  EXPECT_TRUE(Lying().empty()) << "nobody else sees it any more";
  Say("UpdateInfo", {other.number, std::int16_t{50}});
  Say("UpdateInfo", {battle.me->View()->Owner().number, std::int16_t{0}});
  EXPECT_EQ(manager->CountOf(other), 1) << "that is for the master to say";
  EXPECT_EQ(story, "");

  for (const auto& spawned : Lay({{0, 0, 40}, {40, 0, 40}, {0, 0, 40}, {40, 0, 40}})) {
    battle.opponent->Object().SetPosition(spawned.Obj->Position());
    Say("TryUpdateInfoRPC", {spawned.Id, std::int16_t{1}});
  }
  EXPECT_EQ(manager->CountOf(other), 1 + 2) << "nobody is everywhere at once";

  const std::size_t before = Lying().size();
  battle.opponent->isDead = true;
  battle.scene.Frames(3);
  EXPECT_EQ(Lying().size(), before + 3);
  EXPECT_EQ(manager->CountOf(other), 0);
}

TEST_F(Stuff, ARunnerGetsAllThatLiesOnHisWay) {
  std::vector<Vec3> way;
  while (way.size() < 15) way.emplace_back(way.size(), 0, 20);
  Lay(way);
  for (const Vec3 place : way) WalkTo(place);  // at six metres a second
  EXPECT_EQ(manager->LocalPlayerStuffCount(), 15);
}

TEST_F(Stuff, WhoComesAsSomebodyCollectsCountsTheSame) {
  battle.scene.Run(0.6);
  battle.room.other.Call(77, To::All, "TryUpdateInfoRPC", {FirstId(), std::int16_t{1}});
  TestPeer newcomer;
  newcomer.Enter(Enter::Join, TestRoom::Name, "Ned");
  battle.scene.Frames(10);
  Bytes counts;
  while (const auto packet = newcomer.Receive()) {
    if (PacketText(packet->bytes).find("SendInfo") == std::string::npos) continue;
    const NetValues call = *ReadValues(std::string_view(packet->bytes).substr(1));
    counts = std::get<Bytes>(Unnest(std::get<Bytes>(call.back()))->at(1));
  }
  EXPECT_EQ(counts, Bytes{1});
}

// While the previous master was silent, nobody told newcomers which pickups there are, or decided who gets those that
// players touched.
TEST_F(Stuff, WhoLeadsNextMakesGoodWhatWasMissed) {
  battle.scene.Run(0.6);
  Room& room = Room::Current();
  const Actor me = room.Me().actor, other = battle.opponent->View()->Owner();
  room.SetMaster(*room.Player(other));
  battle.scene.Frames(8);
  Say("UpdateInfo", {me.number, std::int16_t{2}});
  Say("SendInfo", {std::vector{other.number}, Bytes{3}, std::vector{FirstId()}});
  EXPECT_EQ(story, "2 0 ") << "what the others haven't heard of doesn't count";
  Say("TryUpdateInfoRPC", {FirstId(), std::int16_t{1}});

  battle.room.Heard();
  battle.room.other.Say(Op::Master, me);
  EXPECT_NE(battle.room.Heard().find("SendInfo"), std::string::npos);
  Say("TryUpdateInfoRPC", {FirstId(), std::int16_t{1}});
  EXPECT_EQ(manager->CountOf(other), 3 + 1) << "it still lies there";
}

}  // namespace
}  // namespace game

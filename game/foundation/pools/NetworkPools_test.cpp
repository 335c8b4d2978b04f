#include "game/foundation/pools/NetworkPools.h"

#include <gtest/gtest.h>

#include "engine/assets/Asset.h"
#include "game/foundation/pools/ObjectPool.h"
#include "tests/TestRoom.h"

namespace game {
namespace {

using namespace PhotonEventsCode;

constexpr Actor Me{1}, Other{2};
constexpr Quat Unturned{1, 0, 0, 0}, Turned{0, 0, 1, 0};

// If another client is faster to take a ball, the ball that this client gets instead is renamed.
struct Ball final : Component, NetPooled {
  void GoOnAs(SceneObject& other) override { other.name = "Mine"; }
};
const Registered<Ball> ball;

struct NetworkPoolsTest : testing::Test {
  NetworkPoolsTest() {
    TestScene::Put("Ball.prefab", R"({"name": "Ball", "components": {"NetObject": {}, "Ball": {}}})");
    TestScene::Put("Boss.prefab", R"({"name": "Boss", "components": {"NetObject": {}}})");
    NetObject::FindTemplate() = [](std::string_view name) { return Resources::Load<SceneObject>(name); };
    scene.Add<ObjectPool>("Pool").Object().Add<NetworkPools>();
    NetworkPools::CreateNetworkPool("Ball", 2);
    first = FreeIds().at(0);
    second = FreeIds().at(1);
    room.Heard();
  }

  static std::vector<int> FreeIds() {
    std::vector<int> ids;
    for (SceneObject* child : ObjectPool::Instance()->Object().Children()) {
      EXPECT_FALSE(child->IsActive());
      ids.push_back(child->Find<NetObject>()->netId);
    }
    return ids;
  }
  void OtherTakes(int id, Vec3 position = Vec3(0)) {
    room.other.Say(Op::Owner, id, Other);
    room.Raise<ReserveNetworkObject>({std::string("Ball"), id, Other, position, Turned, Other});
  }

  TestScene scene;
  TestRoom room{scene};
  int first = 0, second = 0;
};

TEST_F(NetworkPoolsTest, TheOthersHearWhatIsTakenAndGivenBack) {
  const Ref<NetObject> mine = NetworkPools::SpawnNetworkObject("Ball", {1, 2, 3}, Unturned, Me);
  EXPECT_TRUE(mine->Object().IsActive());
  EXPECT_EQ(mine->Object().Position(), Vec3(1, 2, 3));
  ObjectPool::RecycleAll();
  EXPECT_FALSE(NetworkPools::RecycleNetworkObject(*mine));
  EXPECT_EQ(FreeIds(), (std::vector{second, first}));
  EXPECT_EQ(room.Heard(),
            "Owner #1 1000 3 100001 #1\n"
            "Event #1 1000 3 100001 5 #0 1 (Ball 100001 #1 - - #1)\n"
            "Owner #1 1000 3 100001 #0\n"
            "Event #1 1000 3 100001 0 #0 3 (100001 #1)\n");
}

TEST_F(NetworkPoolsTest, WhoComesLaterSeesWhatIsInUseNow) {
  const Ref<NetObject> mine = NetworkPools::SpawnNetworkObject("Ball", Vec3(0), Unturned, Me);
  NetworkPools::RecycleNetworkObject(*mine);
  NetworkPools::SpawnNetworkObject("Ball", Vec3(0), Unturned, Me);
  scene.Frames(3);
  TestPeer late;
  late.Enter(Enter::Join, TestRoom::Name, "Late");
  scene.Frames(3);
  const std::string heard = late.Heard();
  EXPECT_NE(heard.find("0 (Ball [100001 100002])"), std::string::npos) << heard;
  EXPECT_EQ(heard.find("1 (Ball 100001"), std::string::npos) << heard;
  EXPECT_NE(heard.find("Owner #1 1000 3 100002 #1\nEvent #1 1000 3 100002 5 #0 1 (Ball 100002"), std::string::npos)
      << heard;
}

TEST_F(NetworkPoolsTest, AnotherClientsObjectsStandHereToo) {
  int taken = 0;
  NetworkPools::SpawnedNetworkObject() += [&](NetObject&) { ++taken; };
  OtherTakes(second, {4, 0, 0});
  EXPECT_EQ(taken, 1);
  EXPECT_EQ(NetObject::Find(second)->Object().Position(), Vec3(4, 0, 0));
  EXPECT_EQ(NetObject::Find(second)->Object().Rotation(), Turned);
  EXPECT_EQ(FreeIds(), (std::vector{first}));
  EXPECT_FALSE(NetworkPools::RecycleNetworkObject(*NetObject::Find(second))) << "not mine";
  room.other.Say(Op::Owner, second, Actor{});
  room.Raise<FreeNetworkObject>({second, Other});
  EXPECT_EQ(FreeIds(), (std::vector{first, second}));
}

TEST_F(NetworkPoolsTest, OfTwoWhoTakeTheSameAtOnceBothGoOn) {
  room.other.Say(Op::Owner, first, Other);
  room.other.Say(Op::Event, first, static_cast<std::uint8_t>(To::OthersKept), Actor{}, ReserveNetworkObject::Code,
                 Nest({std::string("Ball"), first, Other, Vec3(4, 0, 0), Unturned, Other}));
  const Ref<NetObject> mine = NetworkPools::SpawnNetworkObject("Ball", Vec3(0), Unturned, Me);
  ASSERT_EQ(mine->netId, first);
  scene.Frames(3);
  EXPECT_EQ(mine->Owner(), Other) << "he was faster";
  EXPECT_EQ(mine->Object().Position(), Vec3(4, 0, 0));
  EXPECT_EQ(NetObject::Find(second)->Owner(), Me);
  EXPECT_EQ(NetObject::Find(second)->Object().name, "Mine");
  EXPECT_TRUE(FreeIds().empty());
}

TEST_F(NetworkPoolsTest, ALateRecycleLeavesTheNextUserAlone) {
  const Ref<NetObject> object = NetworkPools::SpawnNetworkObject("Ball", Vec3(0), Unturned, Me);
  NetworkPools::RecycleNetworkObject(*object, 1);
  NetworkPools::RecycleNetworkObject(*object);
  for (int i = 0; i < 2; ++i) NetworkPools::SpawnNetworkObject("Ball", Vec3(0), Unturned, Me);
  EXPECT_TRUE(object->Object().IsActive());
  scene.Run(2);
  EXPECT_TRUE(object->Object().IsActive());
}

TEST_F(NetworkPoolsTest, NobodyTakesThemAllAway) {
  for (const int id : FreeIds()) room.other.Say(Op::Owner, id, Other);
  scene.Run(1.5);
  EXPECT_EQ(FreeIds().size(), 4u);
  const Ref<NetObject> mine = NetworkPools::SpawnNetworkObject("Ball", Vec3(0), Unturned, Me);
  ASSERT_TRUE(mine);
  EXPECT_NE(mine->netId, first);
  scene.Frames(3);
  EXPECT_EQ(mine->Owner(), Me);
}

TEST_F(NetworkPoolsTest, WhatGoesWithItsUserIsMadeAnew) {
  OtherTakes(first);
  room.other.Say(Op::Leave);
  scene.Run(1.5);
  EXPECT_FALSE(NetObject::Find(first));
  EXPECT_EQ(FreeIds().size(), 2);
}

TEST_F(NetworkPoolsTest, NobodyTakesWhatIsntThere) {
  const Ref<SceneObject> boss = NetObject::Create("Boss", Vec3(0), Unturned, {}, Owned::ByRoom);
  const int id = boss->Find<NetObject>()->netId;
  const Ref<NetObject> mine = NetworkPools::SpawnNetworkObject("Ball", Vec3(0), Unturned, Me);
  OtherTakes(id);           // refused: this object belongs to the room, but to no pool
  OtherTakes(mine->netId);  // refused: this object is in use
  // Refused, too: the server has given `second` to nobody.
  room.Raise<ReserveNetworkObject>({std::string("Ball"), second, Other, Vec3(0), Unturned, Other});
  room.Raise<ReserveNetworkObject>({std::string("Cat"), second, Other, Vec3(0), Unturned, Other});
  room.Raise<FreeNetworkObject>({mine->netId, Me});
  room.Raise<InitializeNetworkObjectPool>({std::string("Ball"), std::vector{id}});
  EXPECT_EQ(FreeIds(), (std::vector{second}));
  EXPECT_EQ(mine->Owner(), Me);

  Room::Current().SetMaster(*Room::Current().Player(Other));
  scene.Frames(3);
  room.Raise<InitializeNetworkObjectPool>({std::string("Boss"), std::vector{id, mine->netId}});
  EXPECT_TRUE(boss->IsActive() && mine->Object().IsActive());
}

}  // namespace
}  // namespace game

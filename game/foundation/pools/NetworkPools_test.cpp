#include "game/foundation/pools/NetworkPools.h"

#include <gtest/gtest.h>

#include "engine/assets/Asset.h"
#include "game/foundation/pools/ObjectPool.h"
#include "tests/TestRoom.h"

namespace game {
namespace {

using enum PhotonEventsCode;

constexpr Actor Me{1}, Other{2};
constexpr Quat Unturned{1, 0, 0, 0};

struct NetworkPoolsTest : testing::Test {
  NetworkPoolsTest() {
    TestScene::Put("Bot.prefab", R"({"name": "Bot", "components": {"NetObject": {}}})");
    TestScene::Put("Boss.prefab", R"({"name": "Boss", "components": {"NetObject": {}}})");
    NetObject::FindTemplate() = [](std::string_view name) { return Resources::Load<SceneObject>(name); };
    scene.Add<ObjectPool>("Pool");
  }

  std::vector<int> FreeIds() {
    std::vector<int> ids;
    for (SceneObject* child : ObjectPool::Instance()->Object().Children()) {
      EXPECT_FALSE(child->IsActive());
      ids.push_back(child->Find<NetObject>()->netId);
    }
    return ids;
  }

  TestScene scene;
  TestRoom room{scene};
};

TEST_F(NetworkPoolsTest, TheOthersHearWhatIsTakenAndGivenBack) {
  ObjectPool::CreateNetworkPool("Bot", 2);
  EXPECT_EQ(FreeIds(), (std::vector{100001, 100002}));
  const Ref<NetObject> bot = ObjectPool::SpawnNetworkObject("Bot", {1, 2, 3}, Unturned, Me);
  EXPECT_TRUE(bot->Object().IsActive());
  EXPECT_EQ(bot->Object().Position(), Vec3(1, 2, 3));
  EXPECT_TRUE(ObjectPool::RecycleNetworkObject(*bot));
  EXPECT_FALSE(ObjectPool::RecycleNetworkObject(*bot));
  EXPECT_EQ(FreeIds(), (std::vector{100002, 100001}));
  EXPECT_EQ(room.Heard(),
            "Spawn #1 0 3 [100001] 2 Bot - - ()\n"
            "Spawn #1 0 3 [100002] 2 Bot - - ()\n"
            "Event #1 0 3 0 5 #0 0 (Bot [100001 100002])\n"
            "Owner #1 0 3 100001 #1\n"
            "Event #1 0 3 0 5 #0 1 (Bot 100001 #1 - - #1)\n"
            "Owner #1 0 3 100001 #0\n"
            "Event #1 0 3 0 5 #0 3 (100001 #1)\n");
}

TEST_F(NetworkPoolsTest, AnotherClientsObjectsStandHereToo) {
  ObjectPool::CreateNetworkPool("Bot", 2);
  int taken = 0;
  ObjectPool::SpawnedNetworkObject() += [&](NetObject&) { ++taken; };
  room.Raise(ReserveNetworkObject, {"Bot", 100001, Other, Vec3(4, 0, 0), Unturned, Other});
  EXPECT_EQ(taken, 1);
  EXPECT_EQ(NetObject::Find(100001)->Object().Position(), Vec3(4, 0, 0));
  EXPECT_EQ(FreeIds(), (std::vector{100002}));
  room.Raise(FreeNetworkObject, {100001, Other});
  EXPECT_EQ(FreeIds(), (std::vector{100002, 100001}));
}

TEST_F(NetworkPoolsTest, TwoMayTakeTheSameObjectAtOnce) {
  ObjectPool::CreateNetworkPool("Bot", 3);
  const Ref<NetObject> mine = ObjectPool::SpawnNetworkObject("Bot", Vec3(0), Unturned, Me);
  ASSERT_EQ(mine->netId, 100001);
  room.Raise(ReserveNetworkObject, {"Bot", 100001, Other, Vec3(4, 0, 0), Unturned, Other});
  EXPECT_EQ(mine->Object().Position(), Vec3(0));
  EXPECT_EQ(NetObject::Find(100003)->Object().Position(), Vec3(4, 0, 0)) << "the last free one stands in";
  EXPECT_EQ(FreeIds(), (std::vector{100002}));
  room.Raise(FreeNetworkObject, {100001, Other});
  EXPECT_TRUE(mine->Object().IsActive());
  EXPECT_EQ(FreeIds(), (std::vector{100002, 100003}));

  mine->Object().Destroy();
  scene.Frames(), scene.Log();
  room.Raise(ReserveNetworkObject, {"Bot", 100001, Other, Vec3(4, 0, 0), Unturned, Other});
  EXPECT_EQ(scene.Log(), "");
  EXPECT_EQ(FreeIds(), (std::vector{100002}));
}

TEST_F(NetworkPoolsTest, WhoLeavesTakesTheirObjectsAlong) {
  ObjectPool::CreateNetworkPool("Bot", 2);
  room.Raise(ReserveNetworkObject, {"Bot", 100001, Other, Vec3(0), Unturned, Other});
  room.other.Say(Op::Leave);
  scene.Frames(3);
  EXPECT_FALSE(NetObject::Find(100001));
  EXPECT_EQ(FreeIds(), (std::vector{100002}));
}

TEST_F(NetworkPoolsTest, NonsenseChangesNothing) {
  ObjectPool::CreateNetworkPool("Bot", 1);
  const Ref<SceneObject> boss = NetObject::Create("Boss", Vec3(0), Unturned, {}, Owned::ByRoom);
  const int id = boss->Find<NetObject>()->netId;
  room.Raise(InitializeNetworkObjectPool, {"Bot", std::vector{id, 7, 100001}});
  room.Raise(ReserveNetworkObject, {"Bot", id, Other, Vec3(0), Unturned, Other});
  room.Raise(ReserveNetworkObject, {"Bot", 100001});
  room.Raise(ReserveNetworkObject, {"Cat", 100001, Other, Vec3(0), Unturned, Other});
  room.Raise(FreeNetworkObject, {100001, Other});
  EXPECT_EQ(FreeIds(), (std::vector{100001}));

  const Ref<NetObject> mine = ObjectPool::SpawnNetworkObject("Bot", Vec3(0), Unturned, Me);
  room.other.Say(Op::Master, Actor{2});
  room.Raise(InitializeNetworkObjectPool, {"Boss", std::vector{id}});  // not theirs
  room.Raise(FreeNetworkObject, {100001, Me});
  EXPECT_TRUE(boss->IsActive() && mine->Object().IsActive());
  EXPECT_TRUE(ObjectPool::RecycleNetworkObject(*mine));
}

}  // namespace
}  // namespace game

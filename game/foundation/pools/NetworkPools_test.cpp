#include "game/foundation/pools/NetworkPools.h"

#include <gtest/gtest.h>

#include "backend/rooms/RoomServer.h"
#include "engine/assets/Asset.h"
#include "engine/testing/PacketText.h"
#include "engine/testing/TestScene.h"
#include "game/foundation/pools/ObjectPool.h"

namespace game {
namespace {

constexpr Actor Me{1}, Other{2};
constexpr Quat Unturned{1, 0, 0, 0};

// This client and another one, of which only the packets are there.
struct NetworkPoolsTest : testing::Test {
  TestScene scene;
  std::unique_ptr<Link> other;

  NetworkPoolsTest() {
    TestScene::Put("Bot.prefab", R"({"name": "Bot", "components": {"NetObject": {}}})");
    TestScene::Put("Boss.prefab", R"({"name": "Boss", "components": {"NetObject": {}}})");
    NetObject::FindTemplate() = [](std::string_view name) { return Resources::Load<SceneObject>(name); };
    Servers::Set("rooms", std::make_shared<backend::RoomServer>());
    scene.Add<ObjectPool>("Pool");
    Room& room = Room::Current();
    room.Connect("1");
    EXPECT_TRUE(scene.RunUntil([&] { return room.Now() == Room::State::Lounge; }));
    room.Create("r", {});
    EXPECT_TRUE(scene.RunUntil([&] { return room.Now() == Room::State::Inside; }));
    other = Link::Open("server://rooms");
    Say(Op::Hello, std::string("1"));
    Say(Op::Enter, static_cast<std::uint8_t>(Enter::Join), std::string("r"), std::uint8_t{8}, true, true, Bytes{},
        std::string("Other"), Bytes{});
    Heard();
  }

  template <class... V> void Say(Op op, V... values) {
    other->Send({Channel::Ordered, MakePacket(op, std::move(values)...)});
  }
  void Raise(std::uint8_t code, NetValues content) {
    Say(Op::Event, 0, static_cast<std::uint8_t>(To::OthersKept), Actor{}, code, Nest(content));
    scene.Frames(3);
  }
  std::string Heard() {
    scene.Frames(8);
    std::string story;
    while (std::optional<Packet> packet = other->Receive()) story += PacketText(packet->bytes) + "\n";
    return story;
  }
  std::vector<int> FreeIds() {
    std::vector<int> ids;
    for (SceneObject* child : ObjectPool::Instance()->Object().Children()) {
      EXPECT_FALSE(child->IsActive());
      ids.push_back(child->Find<NetObject>()->netId);
    }
    return ids;
  }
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
  EXPECT_EQ(Heard(),
            "Spawn #1 0 3 [100001] 1 Bot - - ()\n"
            "Spawn #1 0 3 [100002] 1 Bot - - ()\n"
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
  Raise(1, {"Bot", 100001, Other, Vec3(4, 0, 0), Unturned, Other});
  EXPECT_EQ(taken, 1);
  EXPECT_EQ(NetObject::Find(100001)->Object().Position(), Vec3(4, 0, 0));
  EXPECT_EQ(FreeIds(), (std::vector{100002}));
  Raise(3, {100001, Other});
  EXPECT_EQ(FreeIds(), (std::vector{100002, 100001}));
}

TEST_F(NetworkPoolsTest, TwoMayTakeTheSameObjectAtOnce) {
  ObjectPool::CreateNetworkPool("Bot", 3);
  const Ref<NetObject> mine = ObjectPool::SpawnNetworkObject("Bot", Vec3(0), Unturned, Me);
  ASSERT_EQ(mine->netId, 100001);
  Raise(1, {"Bot", 100001, Other, Vec3(4, 0, 0), Unturned, Other});
  EXPECT_EQ(mine->Object().Position(), Vec3(0));
  EXPECT_EQ(NetObject::Find(100003)->Object().Position(), Vec3(4, 0, 0)) << "the last free one stands in";
  EXPECT_EQ(FreeIds(), (std::vector{100002}));
  Raise(3, {100001, Other});
  EXPECT_TRUE(mine->Object().IsActive());
  EXPECT_EQ(FreeIds(), (std::vector{100002, 100003}));

  mine->Object().Destroy();
  scene.Frames(), scene.Log();
  Raise(1, {"Bot", 100001, Other, Vec3(4, 0, 0), Unturned, Other});
  EXPECT_EQ(scene.Log(), "");
  EXPECT_EQ(FreeIds(), (std::vector{100002}));
}

TEST_F(NetworkPoolsTest, WhoLeavesTakesTheirObjectsAlong) {
  ObjectPool::CreateNetworkPool("Bot", 2);
  Raise(1, {"Bot", 100001, Other, Vec3(0), Unturned, Other});
  Say(Op::Leave);
  scene.Frames(3);
  EXPECT_FALSE(NetObject::Find(100001));
  EXPECT_EQ(FreeIds(), (std::vector{100002}));
}

TEST_F(NetworkPoolsTest, NonsenseChangesNothing) {
  ObjectPool::CreateNetworkPool("Bot", 1);
  const Ref<SceneObject> boss = NetObject::Create("Boss", Vec3(0), Unturned, {}, Owned::ByRoom);
  const int id = boss->Find<NetObject>()->netId;
  Raise(0, {"Bot", std::vector{id, 7, 100001}});
  Raise(1, {"Bot", id, Other, Vec3(0), Unturned, Other});
  Raise(1, {"Bot", 100001});
  Raise(1, {"Cat", 100001, Other, Vec3(0), Unturned, Other});
  Raise(3, {100001, Other});
  EXPECT_TRUE(boss->IsActive());
  EXPECT_EQ(FreeIds(), (std::vector{100001}));
}

}  // namespace
}  // namespace game

// What another player of the room hears from this client, and what this client makes of that player's events.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/Asset.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/events/PhotonEventsManager.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/session/room/NetworkObjectPool.h"
#include "game/session/room/PhotonMessages.h"
#include "game/session/room/SharedCopy.h"
#include "tests/TestRoom.h"

namespace game {
namespace {

// Carries the SharedCopy mark, without which the pool wouldn't spawn the prefab for the whole
// room. It is registered so that the prefab's text can name it.
struct Shared : Component, SharedCopy {};
const Registered<Shared> registered;

// A room in which this client is player 1 and master, with a second player whose events Raise
// plays and whose ears Heard reads. Ids handed out here start at 100001, those of player 2 at
// 200001, so the two never meet in these tests.
struct RoomTraffic : testing::Test {
  RoomTraffic() {
    TestScene::Put("Medkit.prefab", R"({"name": "Medkit", "components": {"Shared": {}}})");
    ControllersManager::Init();
    scene.Add<ObjectPool>("Pool");
    ObjectPool::CreatePool(*medkit(), 3);
    pool = NetworkObjectPool::Instance();
  }
  static Ref<SceneObject> medkit() { return Resources::Load<SceneObject>("Medkit"); }

  TestScene scene;
  Ref<NetworkObjectPool> pool;
  TestRoom room{scene};
};

TEST_F(RoomTraffic, TheOthersHearOfEachCopyOnce) {
  const auto one = pool->Spawn(*medkit(), {1, 0, 0});
  // Only the first of the three gets a place; those beyond the end of the list stand at the
  // origin.
  const auto three = pool->MultipleSpawn(*medkit(), 3, {Vec3(1, 2, 3)});
  EXPECT_EQ(three[0].Obj->Position(), Vec3(1, 2, 3));
  EXPECT_EQ(three[2].Obj->Position(), Vec3(0));
  EXPECT_EQ(pool->GetData(*one.Obj)->Id, one.Id);
  pool->Recycle(*one.Obj);
  // A second recycling of the same copy is ignored: the expected text has one recycle event for
  // 100001.
  pool->Recycle(*one.Obj);
  // The number before the bracket tells the events apart: 5 spawns one copy, 6 several, 7
  // recycles. The three copies share one event that lists their ids.
  EXPECT_EQ(room.Heard(),
            "Event #1 1000 3 100001 5 #0 5 (Medkit 100001 #0 - -)\n"
            "Event #1 1000 3 100002 5 #0 6 (Medkit [100002 100003 100004] #0 - -)\n"
            "Event #1 1000 3 100001 5 #0 7 (100001)\n");

  // Returns the events that a player who joins now is told, without the lines about joining
  // itself. Where there are none, find gives npos, and min turns that into the end of the text, so
  // the result is empty and substr doesn't throw.
  const auto toldLater = [&] {
    room.Heard();
    TestPeer late;
    late.Enter(Enter::Join, TestRoom::Name, "Zoe");
    scene.Frames(8);
    const std::string heard = late.Heard();
    return heard.substr(std::min(heard.find("Event"), heard.size()));
  };
  pool->Recycle(*three[0].Obj);
  // The group's spawn event can't be split, so a latecomer hears it whole and then that 100002 is
  // gone. The single copy 100001 isn't mentioned at all, as its spawn and its recycling cancelled
  // each other.
  EXPECT_EQ(toldLater(),
            "Event #1 1000 3 100002 5 #0 6 (Medkit [100002 100003 100004] #0 - -)\n"
            "Event #1 1000 3 100002 5 #0 7 (100002)\n");
  pool->Recycle(*three[1].Obj);
  pool->Recycle(*three[2].Obj);
  EXPECT_EQ(toldLater(), "") << "nothing is left of them";
}

TEST_F(RoomTraffic, ShowsTheCopiesOfOthers) {
  constexpr Quat unturned{1, 0, 0, 0};
  room.Raise<PhotonEventsCode::SpawnRemote>({"Medkit", 200001, Actor{2}, Vec3(4, 0, 0), unturned});
  EXPECT_FALSE(pool->FindDataBy(200001)) << "that's for the master";
  // From here on player 2 is master, and the same event that was ignored above is followed.
  Room::Current().SetMaster(*Room::Current().Player(Actor{2}));
  scene.Frames(8);
  room.Raise<PhotonEventsCode::SpawnRemote>({"Medkit", 100001, Actor{2}, Vec3(4, 0, 0), unturned});
  EXPECT_FALSE(pool->FindDataBy(100001)) << "the id is mine";
  room.Raise<PhotonEventsCode::SpawnRemote>({"Medkit", 200001, Actor{2}, Vec3(4, 0, 0), unturned});
  // This one names a template that can't be shared and the next has an id of the wrong type and no
  // places. Both must pass without a copy and without harm to 200001.
  room.Raise<PhotonEventsCode::SpawnRemote>({"Secret", 200002, Actor{2}, Vec3(4, 0, 0), unturned});
  room.Raise<PhotonEventsCode::SpawnRemote>({"Medkit", "200003"});
  const auto copy = pool->FindDataBy(200001);
  ASSERT_TRUE(copy);
  EXPECT_EQ(copy->Obj->Position(), Vec3(4, 0, 0));
  EXPECT_FALSE(pool->FindDataBy(200002) || pool->FindDataBy(200003));
  room.Raise<PhotonEventsCode::RecycleRemote>({200001});
  // Recycling forgets the id but only deactivates the object, which goes back to the pool, so the
  // copy may still be asked here.
  EXPECT_FALSE(pool->FindDataBy(200001) || copy->Obj->IsActive());

  const std::vector<Vec3> places{{1, 0, 0}, {2, 0, 0}, {3, 0, 0}};
  // The list of rotations is empty, and the copies must still appear at their places. Their order
  // in the scene doesn't matter to the check.
  room.Raise<PhotonEventsCode::MultipleSpawnRemote>(
      {"Medkit", std::vector{200004, 200005, 200006}, Actor{2}, places, std::vector<Quat>{}});
  std::vector<Vec3> seen;
  for (const Ref<Shared>& one : Scenes::FindAll<Shared>()) seen.push_back(one->Object().Position());
  EXPECT_THAT(seen, testing::UnorderedElementsAreArray(places)) << "each of those that come at once";
}

TEST_F(RoomTraffic, DamageIsToldToTheRoomAndHere) {
  std::string story;
  Broadcaster::On<LocalDamageMessageSended>() +=
      [&](const LocalDamageMessageSended& hit) { story += std::to_string(hit.damage) + " "; };
  NetObject& victim = scene.Add<NetObject>();
  // The calls below carry this id, which tells the receivers whom they are for.
  victim.netId = 7;
  // Beyond what 16 bits with a sign can hold: the room hears 32767, while the local event keeps
  // the full 40000.
  PhotonMessages::SendDamageMessage(victim, To::Others, {.damage = 40'000, .slot = WeaponSlotType::Melee});
  // Silent damage goes to the room but raises no local event, so the story has no 5 in it.
  PhotonMessages::SendDamageMessage(victim, To::Others, {.damage = 5, .botId = "1001", .silent = true});
  // The negative second amount goes out as 0.
  PhotonMessages::SendHealMessage(victim, To::Others, 20, -3);
  PhotonMessages::SendReloadMessage(victim, To::Others);
  PhotonMessages::SendAddBuffMessage(victim, To::Others, BuffType::Healing, {});
  EXPECT_EQ(story, "40000 ");
  EXPECT_EQ(room.Heard(),
            "Call #1 1000 3 7 0 #0 AddDamageRPC (32767 0 0 0 2 0 0 #1 \"\")\n"
            "Call #1 1000 3 7 0 #0 AddDamageRPC (5 0 0 0 0 0 0 #1 1001)\n"
            "Call #1 1000 3 7 0 #0 ApplyHeal (20 0)\n"
            "Call #1 1000 3 7 0 #0 ReloadRPC ()\n"
            "Call #1 1000 3 7 0 #0 AddBuff (1 ())\n");
}

}  // namespace
}  // namespace game

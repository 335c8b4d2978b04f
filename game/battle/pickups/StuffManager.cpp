#include <algorithm>
#include <map>
#include <set>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "engine/net/NetObject.h"
#include "engine/physics/Physics.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/Objectives.h"
#include "game/battle/pickups/StuffController.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/PhotonEventsManager.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/player/Claims.h"
#include "game/session/room/NetworkObjectPool.h"

namespace game {
namespace {

// Drops pickups onto the ground around itself, for everybody in the room.
class StuffSpawnController final : public BaseGameObject {
 public:
  // Returns the ids of the new pickups: fewer than `count` where there is no ground.
  std::vector<std::int32_t> SpawnStuff(int count) {
    std::vector<Vec3> places;
    for (int i = 0; i < count; ++i) {
      const float distance = Random::Shared().Between(0, m_radius);
      const Vec3 way = FromEuler({0, Random::Shared().Between(0, 360), 0}) * Vec3(0, 0, distance);
      const Vec3 start = Object().Position() + way + Vec3(0, m_startHeight, 0);
      if (const auto hit = Physics::Cast({start, {0, -1, 0}}, Physics::Endless, m_ground)) places.push_back(hit->point);
    }
    std::vector<std::int32_t> ids;
    const Ref<NetworkObjectPool> pool = NetworkObjectPool::Instance();
    if (!pool || places.empty()) return ids;
    for (const auto& spawned : pool->MultipleSpawn(*m_stuffPrefab, static_cast<int>(places.size()), places))
      ids.push_back(spawned.Id);
    return ids;
  }

  // The pool must exist before the pickups arrive that the room has kept.
  void OnEnable() override { ObjectPool::CreatePool(*m_stuffPrefab, /*expected=*/30); }

  static void Fields(auto&& field) {
    using T = StuffSpawnController;
    field(Names<&T::m_radius, &T::m_stuffPrefab, &T::m_startHeight, &T::m_ground>);
  }

 private:
  float m_radius = 0, m_startHeight = 0;  // metres; a ray down from m_startHeight finds the ground
  Ref<SceneObject> m_stuffPrefab;
  LayerMask m_ground;
};

// Lets pickups appear, and counts who carries how many. The master decides who gets one. Whoever dies drops all.
class StuffManager final : public BaseGameObject, public NetCalls, public IStuffManager {
 public:
  int CountOf(Actor player) const override {
    const auto found = m_playerStuffInfo.find(player.number);
    return found == m_playerStuffInfo.end() ? 0 : found->second;
  }

  int LocalPlayerStuffCount() const override { return CountOf(Room::Current().Me().actor); }

  void OnEnable() override {
    PhotonEventsManager::Instance().AddListener<PhotonEventsCode::StuffInit>({this, &StuffManager::OnStuffInit});
    ControllersManager::Instance().AddController(this);
  }

  void OnStart() override {
    ControllersManager::Instance().GetControllerOrWait<IBattleModeController>(
        {this, [this](auto mode) { m_mode = mode; }});
    Room::Current().PlayerEntered += {this, [this](RoomPlayer& newcomer) { TellAll(newcomer); }};
    // A new master tells everybody again: the previous one may have vanished before it had told all it knew.
    Room::Current().MasterSwitched += {this, [this](RoomPlayer&) { TellAll(To::Others); }};
  }

  void OnFrame() override {
    if (!Room::Current().IsMaster() || !m_mode || m_mode->IsEndBattle()) return;
    DropOfTheDead();
    if (!m_mode->IsStartBattle()) return;
    for (std::int32_t index = 0; Spawner & spawner : m_spawners) {
      if (spawner.useTimer && spawner.spawnedCount < spawner.maxCount) {
        spawner.waited += Clock::FrameTime();
        if (spawner.waited >= spawner.timer) {
          spawner.waited = 0;
          Spawn(*spawner.controller, 1, index);
        }
      }
      ++index;
    }
  }

  void OnDisable() override {
    PhotonEventsManager::Instance().RemoveListener<PhotonEventsCode::StuffInit>({this, &StuffManager::OnStuffInit});
    ControllersManager::Instance().RemoveController(this);
  }

  void ListCalls(Calls& calls) override {
    calls.On<From::Anybody, &StuffManager::TryUpdateInfoRPC>();
    calls.On<From::Master, &StuffManager::UpdateInfo, &StuffManager::SendInfo>();
  }

  static void Fields(auto&& field) { field(Names<&StuffManager::m_spawners, &StuffManager::m_playerStuffSpawner>); }

 private:
  struct Spawner {
    Ref<StuffSpawnController> controller;
    int maxCount = 5;  // the most pickups that lie there at once
    bool useTimer = true;
    float timer = 5;  // seconds from one pickup to the next

    int spawnedCount = 0;
    float waited = 0;

    static void Fields(auto&& field) {
      field(Names<&Spawner::controller, &Spawner::maxCount, &Spawner::useTimer, &Spawner::timer>);
    }
  };
  static constexpr std::int32_t Dropped = -1;  // not a spawner's index: a dead player has dropped the pickups

  void Spawn(StuffSpawnController& spawner, int count, std::int32_t index) {
    const std::vector<std::int32_t> ids = spawner.SpawnStuff(count);
    if (!ids.empty()) PhotonEventsManager::Invoke<PhotonEventsCode::StuffInit>(To::AllKept, ids[0], ids, index);
  }

  void OnStuffInit(const std::vector<std::int32_t>& ids, std::int32_t index, const Caller&) {
    const Ref<NetworkObjectPool> pool = NetworkObjectPool::Instance();
    if (!pool) return;
    for (const std::int32_t id : ids) {
      const auto data = pool->FindDataBy(id);
      const Ref<StuffController> stuff = data && data->Obj ? data->Obj->Find<StuffController>() : nullptr;
      if (!stuff || !m_availableStuff.insert(id).second) continue;
      stuff->PickedUp += {this, &StuffManager::OnPickedUp};
      if (index < 0 || std::cmp_greater_equal(index, m_spawners.size())) continue;
      ++m_spawners[static_cast<std::size_t>(index)].spawnedCount;
      stuff->Removed += {this, [this, index] { --m_spawners[static_cast<std::size_t>(index)].spawnedCount; }};
    }
  }

  void OnPickedUp(StuffController& stuff) {
    const auto data = NetworkObjectPool::Instance()->GetData(stuff.Object());
    if (data)
      Object().Find<NetObject>()->Call<&StuffManager::TryUpdateInfoRPC>(To::AllInOrder, data->Id, std::int16_t{1});
  }

  void TellAll(const auto& receivers) {
    const Ref<NetworkObjectPool> pool = NetworkObjectPool::Instance();
    if (!pool || !Room::Current().IsMaster()) return;
    std::erase_if(m_availableStuff, [&](std::int32_t id) { return !pool->FindDataBy(id); });
    std::vector<std::int32_t> players;
    Bytes counts;
    for (const auto& [actor, carried] : m_playerStuffInfo) {
      players.push_back(actor);
      counts.push_back(static_cast<std::uint8_t>(std::clamp(carried, 0, 255)));
    }
    Object().Find<NetObject>()->Call<&StuffManager::SendInfo>(
        receivers, players, counts, std::vector<std::int32_t>(m_availableStuff.begin(), m_availableStuff.end()));
  }

  void DropOfTheDead() {
    for (const auto& [actor, carried] : std::map(m_playerStuffInfo)) {
      const Ref<IGamePlayerController> player = PlayerOf({actor});
      if (carried == 0 || !player || !player->IsDead() || !m_playerStuffSpawner) continue;
      m_playerStuffSpawner->Object().SetPosition(player->Object().Position());
      Spawn(*m_playerStuffSpawner, carried, Dropped);
      Object().Find<NetObject>()->Call<&StuffManager::UpdateInfo>(To::All, actor, std::int16_t{0});
    }
  }

  // The first caller gets the pickup. It counts as one, whatever number the call names.
  void TryUpdateInfoRPC(std::int32_t id, std::int16_t, const Caller& caller) {
    if (!Room::Current().IsMaster()) return;  // only the master gives pickups away
    const Ref<NetworkObjectPool> pool = NetworkObjectPool::Instance();
    const auto data = pool ? pool->FindDataBy(id) : std::nullopt;
    const Ref<IGamePlayerController> hand = PlayerOf(caller.player);
    if (!data || !data->Obj || !hand || !m_availableStuff.contains(id)) return;
    const Vec3 place = data->Obj->Position();
    if (!IsNear(*hand, place, 0) || !AdmitWay(*hand, caller.time, place)) return;
    m_availableStuff.erase(id);
    // To::All also calls UpdateInfo on this client, at once. So the next newcomer gets the new count from TellAll.
    Object().Find<NetObject>()->Call<&StuffManager::UpdateInfo>(To::All, caller.player.number, std::int16_t{1});
    pool->Recycle(*data->Obj);
  }

  void UpdateInfo(std::int32_t player, std::int16_t count) {
    constexpr int Most = 100;  // limits how many pickups a dead player drops at once
    int& carried = m_playerStuffInfo[player];
    carried = count == 0 ? 0 : std::clamp(carried + count, 0, Most);
    if (player == Room::Current().Me().actor.number) LocalStuffCountUpdated.Raise(carried);
  }

  void SendInfo(const std::vector<std::int32_t>& players, const Bytes& counts, const std::vector<std::int32_t>& ids) {
    constexpr std::size_t Most = 1000;
    if (players.size() != counts.size() || std::max(players.size(), ids.size()) > Most) return;
    m_playerStuffInfo.clear();
    for (std::size_t i = 0; i < players.size(); ++i) m_playerStuffInfo[players[i]] = counts[i];
    m_availableStuff = {ids.begin(), ids.end()};
    LocalStuffCountUpdated.Raise(LocalPlayerStuffCount());
  }

  std::vector<Spawner> m_spawners;
  Ref<StuffSpawnController> m_playerStuffSpawner;

  Ref<IBattleModeController> m_mode;
  std::set<std::int32_t> m_availableStuff;        // ids of pickups that nobody has collected yet
  std::map<std::int32_t, int> m_playerStuffInfo;  // how many each player carries, by actor number
};

const Registered<StuffManager> registered;
const Registered<StuffSpawnController> spawner;

}  // namespace
}  // namespace game

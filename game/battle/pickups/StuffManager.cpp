#include "game/battle/pickups/StuffManager.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/PhotonEventsManager.h"
#include "game/player/Claims.h"
#include "game/session/IConnectionController.h"
#include "game/session/room/NetworkObjectPool.h"

namespace game {

void StuffManager::OnEnable() {
  PhotonEventsManager::Instance().AddListener<PhotonEventsCode::StuffInit>({this, &StuffManager::OnStuffInit});
  ControllersManager::Instance().AddController(this);
}

void StuffManager::OnDisable() {
  PhotonEventsManager::Instance().RemoveListener<PhotonEventsCode::StuffInit>({this, &StuffManager::OnStuffInit});
  ControllersManager::Instance().RemoveController(this);
}

void StuffManager::OnStart() {
  ControllersManager& controllers = ControllersManager::Instance();
  controllers.GetControllerOrWait<IBattleModeController>({this, [this](auto mode) { m_mode = mode; }});
  controllers.GetControllerOrWait<IConnectionController>(
      {this, [this](Ref<IConnectionController> connection) {
         connection->OnNewUserJoinRoom += {this, &StuffManager::OnPlayerJoined};
       }});
}

void StuffManager::ListCalls(Calls& calls) {
  calls.On<From::Anybody, &StuffManager::TryUpdateInfoRPC>();
  calls.On<From::Master, &StuffManager::UpdateInfo, &StuffManager::SendInfo>();
}

int StuffManager::CountOf(Actor player) const {
  const auto found = m_playerStuffInfo.find(player.number);
  return found == m_playerStuffInfo.end() ? 0 : found->second;
}

// --- They appear

void StuffManager::OnFrame() {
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

void StuffManager::Spawn(StuffSpawnController& spawner, int count, std::int32_t index) {
  const std::vector<std::int32_t> ids = spawner.SpawnStuff(count);
  if (!ids.empty()) PhotonEventsManager::Invoke<PhotonEventsCode::StuffInit>(To::AllKept, ids[0], ids, index);
}

void StuffManager::OnStuffInit(const std::vector<std::int32_t>& ids, std::int32_t index, const Caller&) {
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

// --- They are collected

void StuffManager::OnPickedUp(StuffController& stuff) {
  const auto data = NetworkObjectPool::Instance()->GetData(stuff.Object());
  if (data)
    Object().Find<NetObject>()->Call<&StuffManager::TryUpdateInfoRPC>(To::AllInOrder, data->Id, std::int16_t{1});
}

// Whoever touched it first in the server's order gets it; one, whatever he says.
void StuffManager::TryUpdateInfoRPC(std::int32_t id, std::int16_t, const Caller& caller) {
  const Ref<NetworkObjectPool> pool = NetworkObjectPool::Instance();
  const auto data = pool ? pool->FindDataBy(id) : std::nullopt;
  const Ref<IGamePlayerController> hand = PlayerOf(caller);
  if (!data || !data->Obj || !hand || !m_availableStuff.contains(id)) return;
  const Vec3 place = data->Obj->Position();
  if (!IsNear(*hand, place, 0) || !CanHaveCome(*hand, caller.time, place)) return;
  m_availableStuff.erase(id);
  if (!Room::Current().IsMaster()) return;
  Object().Find<NetObject>()->Call<&StuffManager::UpdateInfo>(To::AllInOrder, caller.player.number, std::int16_t{1});
  pool->Recycle(*data->Obj);
}

void StuffManager::UpdateInfo(std::int32_t player, std::int16_t count) {
  constexpr int Most = 100;  // whoever dies drops them all at once
  int& carried = m_playerStuffInfo[player];
  carried = count == 0 ? 0 : std::clamp(carried + count, 0, Most);
  if (player == Room::Current().Me().actor.number) LocalStuffCountUpdated.Raise(carried);
}

void StuffManager::DropOfTheDead() {
  const auto hub = FindController<IBattleSceneController>();
  for (const auto& [actor, carried] : std::map(m_playerStuffInfo)) {
    const auto player = hub && carried > 0 ? hub->GetPlayerByPhoton({actor}) : nullptr;
    if (!player || !player->IsDead() || !m_playerStuffSpawner) continue;
    m_playerStuffSpawner->Object().SetPosition(player->Object().Position());
    Spawn(*m_playerStuffSpawner, carried, Dropped);
    Object().Find<NetObject>()->Call<&StuffManager::UpdateInfo>(To::All, actor, std::int16_t{0});
  }
}

// --- Whoever comes later hears of it

void StuffManager::OnPlayerJoined(RoomPlayer& player) {
  if (!Room::Current().IsMaster()) return;
  std::vector<std::int32_t> players;
  Bytes counts;
  for (const auto& [actor, carried] : m_playerStuffInfo) {
    players.push_back(actor);
    counts.push_back(static_cast<std::uint8_t>(std::clamp(carried, 0, 255)));
  }
  Object().Find<NetObject>()->Call<&StuffManager::SendInfo>(
      player, players, counts, std::vector<std::int32_t>(m_availableStuff.begin(), m_availableStuff.end()));
}

void StuffManager::SendInfo(const std::vector<std::int32_t>& players, const Bytes& counts,
                            const std::vector<std::int32_t>& ids) {
  constexpr std::size_t Most = 1000;
  if (players.size() != counts.size() || std::max(players.size(), ids.size()) > Most) return;
  for (std::size_t i = 0; i < players.size(); ++i) m_playerStuffInfo[players[i]] = counts[i];
  m_availableStuff = {ids.begin(), ids.end()};
}

static const Registered<StuffManager> registered;

}  // namespace game

#include "game/session/room/NetworkObjectPool.h"

#include <algorithm>

#include "engine/net/NetObject.h"
#include "engine/net/Wire.h"
#include "game/foundation/events/PhotonEventsManager.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/session/room/SharedCopy.h"

namespace game {
namespace {

template <class T> T ValueAt(const std::vector<T>& values, std::size_t index, const T& otherwise) {
  return index < values.size() ? values[index] : otherwise;
}
Vec3 PositionAt(const std::vector<Vec3>& positions, std::size_t index) { return ValueAt(positions, index, Vec3{0}); }
Quat RotationAt(const std::vector<Quat>& rotations, std::size_t index) {
  return ValueAt(rotations, index, Quat{1, 0, 0, 0});
}

}  // namespace

// Makes the pool as soon as a scene is loaded, since right after that the room tells this client of earlier copies.
void NetworkObjectPoolInit() {
  Scenes::Loaded() += [](const Scene&, LoadMode) { NetworkObjectPool::Instance(); };
}

Ref<NetworkObjectPool> NetworkObjectPool::Instance() {
  const Ref<ObjectPool> pool = ObjectPool::Instance();
  if (!pool) return nullptr;
  const Ref<NetworkObjectPool> found = pool->Object().Find<NetworkObjectPool>();
  return found ? found : pool->Object().Add<NetworkObjectPool>();
}

void NetworkObjectPool::OnCreate() {
  PhotonEventsManager& events = PhotonEventsManager::Instance();
  events.AddListener<PhotonEventsCode::SpawnRemote>({this, &NetworkObjectPool::OnSpawned});
  events.AddListener<PhotonEventsCode::MultipleSpawnRemote>({this, &NetworkObjectPool::OnMultipleSpawned});
  events.AddListener<PhotonEventsCode::RecycleRemote>({this, &NetworkObjectPool::OnRecycled});
}

NetworkObjectPool::NetworkObjectData NetworkObjectPool::Spawn(const SceneObject& prefab, Vec3 position, Quat rotation,
                                                              Actor owner) {
  const int id = NetObject::NewId();
  const NetworkObjectData data = Take(prefab, {.Id = id, .OwnerId = owner, .First = id}, position, rotation);
  PhotonEventsManager::Invoke<PhotonEventsCode::SpawnRemote>(To::OthersKept, id, data.Obj->name, id, owner, position,
                                                             rotation);
  return data;
}

std::vector<NetworkObjectPool::NetworkObjectData> NetworkObjectPool::MultipleSpawn(const SceneObject& prefab, int count,
                                                                                   const std::vector<Vec3>& positions,
                                                                                   const std::vector<Quat>& rotations,
                                                                                   Actor owner) {
  std::vector<NetworkObjectData> spawned;
  std::vector<std::int32_t> ids;
  for (std::size_t i = 0; std::cmp_less(i, count); ++i) {
    ids.push_back(NetObject::NewId());
    spawned.push_back(Take(prefab, {.Id = ids.back(), .OwnerId = owner, .First = ids[0]}, PositionAt(positions, i),
                           RotationAt(rotations, i)));
  }
  if (ids.empty()) return spawned;
  PhotonEventsManager::Invoke<PhotonEventsCode::MultipleSpawnRemote>(To::OthersKept, ids[0], prefab.name, ids, owner,
                                                                     positions, rotations);
  return spawned;
}

void NetworkObjectPool::Recycle(SceneObject& copy) {
  const std::optional<NetworkObjectData> data = GetData(copy);
  if (!data) return;
  std::erase_if(m_spawned, [&](const NetworkObjectData& spawned) { return spawned.Id == data->Id; });
  ObjectPool::Recycle(copy);
  PhotonEventsManager::Invoke<PhotonEventsCode::RecycleRemote>(To::OthersKept, data->First, data->Id);
  if (std::ranges::count(m_spawned, data->First, &NetworkObjectData::First) == 0)
    Room::Current().ForgetEvents(data->First);
}

std::optional<NetworkObjectPool::NetworkObjectData> NetworkObjectPool::FindDataBy(int id) const {
  const NetworkObjectData* found = FindBy(m_spawned, id, &NetworkObjectData::Id);
  return found ? std::optional(*found) : std::nullopt;
}

std::optional<NetworkObjectPool::NetworkObjectData> NetworkObjectPool::GetData(const SceneObject& copy) const {
  const auto* found = FindBy(m_spawned, &copy, [](const NetworkObjectData& data) { return data.Obj.Get(); });
  return found ? std::optional(*found) : std::nullopt;
}

const NetworkObjectPool::NetworkObjectData& NetworkObjectPool::Take(const SceneObject& prefab,
                                                                    const NetworkObjectData& data, Vec3 position,
                                                                    Quat rotation) {
  m_spawned.push_back(data);
  m_spawned.back().Obj = ObjectPool::Spawn(prefab, {.position = position, .rotation = rotation});
  return m_spawned.back();
}

void NetworkObjectPool::TakeRemote(std::string_view prefabName, const NetworkObjectData& data, Vec3 position,
                                   Quat rotation) {
  const Ref<const SceneObject> prefab = ObjectPool::FindGameObjectBy(prefabName);
  if (prefab && prefab->Find<SharedCopy>() && !FindDataBy(data.Id)) Take(*prefab, data, position, rotation);
}

// Other clients may only use ids of their own, and spawn no more than can lie about at once.
bool NetworkObjectPool::MaySpawn(const std::vector<std::int32_t>& ids, const Caller& sender) const {
  constexpr std::size_t Most = 300;
  const auto isHis = [&](std::int32_t id) { return id / IdsPerActor == sender.player.number; };
  return m_spawned.size() + ids.size() <= Most && std::ranges::all_of(ids, isHis);
}

void NetworkObjectPool::OnSpawned(const std::string& prefabName, std::int32_t id, Actor owner, Vec3 position,
                                  Quat rotation, const Caller& sender) {
  if (!MaySpawn({id}, sender)) return;
  TakeRemote(prefabName, {.Id = id, .OwnerId = owner, .First = id}, position, rotation);
}

void NetworkObjectPool::OnMultipleSpawned(const std::string& prefabName, const std::vector<std::int32_t>& ids,
                                          Actor owner, const std::vector<Vec3>& positions,
                                          const std::vector<Quat>& rotations, const Caller& sender) {
  if (!MaySpawn(ids, sender)) return;
  for (std::size_t i = 0; i < ids.size(); ++i) {
    TakeRemote(prefabName, {.Id = ids[i], .OwnerId = owner, .First = ids[0]}, PositionAt(positions, i),
               RotationAt(rotations, i));
  }
}

void NetworkObjectPool::OnRecycled(std::int32_t id, const Caller&) {
  const auto data = FindDataBy(id);
  if (!data) return;
  std::erase_if(m_spawned, [id](const NetworkObjectData& spawned) { return spawned.Id == id; });
  if (data->Obj) ObjectPool::Recycle(*data->Obj);
}

static const Registered<NetworkObjectPool> registered;

}  // namespace game

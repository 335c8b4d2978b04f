#include "game/foundation/pools/NetworkPools.h"

#include <algorithm>

#include "game/foundation/events/PhotonEventsManager.h"
#include "game/foundation/frames/OnMainThread.h"
#include "game/foundation/pools/ObjectPool.h"

namespace game {
namespace {

using PhotonEventsCode::FreeNetworkObject;
using PhotonEventsCode::InitializeNetworkObjectPool;
using PhotonEventsCode::ReserveNetworkObject;

// Whether nobody owns the object. A pool's list of free objects may still hold one that another client has just taken.
bool IsFree(const Ref<NetObject>& object) { return object->Owner() == Actor{}; }

bool LeadsRoom() { return Room::Current().Now() == Room::State::Inside && Room::Current().IsMaster(); }

}  // namespace

Ref<NetworkPools> NetworkPools::Instance() {
  const Ref<ObjectPool> pool = ObjectPool::Instance();
  return pool ? pool->Object().Find<NetworkPools>() : nullptr;
}

void NetworkPools::OnCreate() {
  for (const NetworkStartupPool& pool : m_networkStartupPools)
    m_pools[pool.PrefabName].size = std::size_t(std::max(pool.Size, 0));
  PhotonEventsManager& events = PhotonEventsManager::Instance();
  events.AddListener<InitializeNetworkObjectPool>({this, &NetworkPools::OnInitialized});
  events.AddListener<ReserveNetworkObject>({this, &NetworkPools::OnReserved});
  events.AddListener<FreeNetworkObject>({this, &NetworkPools::OnFreed});
}

void NetworkPools::OnStart() { StartRoutine(KeepFilled()); }

// Fills the pools again and again: some objects get used, some end with a player who leaves, and this client may
// have become the master.
Routine NetworkPools::KeepFilled() {
  for (;; co_await seconds(1)) {
    for (const auto& [name, pool] : m_pools) Fill(name, pool.size);
  }
}

void NetworkPools::CreateNetworkPool(std::string_view prefabName, int size) {
  const Ref<NetworkPools> self = Instance();
  if (!self || prefabName.empty() || IsNetworkPoolExist(prefabName)) return;
  const std::string name(prefabName);
  self->m_pools[name].size = std::size_t(std::max(size, 0));
  self->Fill(name, self->m_pools[name].size);
}

bool NetworkPools::IsNetworkPoolExist(std::string_view prefabName) {
  const Ref<NetworkPools> self = Instance();
  return self && self->m_pools.contains(prefabName);
}

void NetworkPools::Fill(const std::string& name, std::size_t size) {
  std::deque<Ref<NetObject>>& free = m_pools[name].free;
  std::erase(free, nullptr);
  std::vector<std::int32_t> made;
  while (LeadsRoom() && std::cmp_less(std::ranges::count_if(free, IsFree), size)) {
    const Ref<SceneObject> object = NetObject::Create(name, Vec3{0}, {1, 0, 0, 0}, {}, Owned::ByWhoNeedsIt);
    if (!object) break;
    made.push_back(object->Find<NetObject>()->netId);
    Park(*object->Find<NetObject>(), name);
  }
  if (!made.empty()) PhotonEventsManager::Invoke<InitializeNetworkObjectPool>(To::OthersKept, 0, name, made);
}

Ref<NetObject> NetworkPools::SpawnNetworkObject(std::string_view prefabName, Vec3 position, Quat rotation,
                                                Actor ownerID) {
  const Ref<NetworkPools> self = Instance();
  return self ? self->Spawn(prefabName, position, rotation, ownerID) : nullptr;
}

Ref<NetObject> NetworkPools::Spawn(std::string_view prefabName, Vec3 position, Quat rotation, Actor owner) {
  if (!IsNetworkPoolExist(prefabName)) return nullptr;
  const std::string name(prefabName);
  Fill(name, 1);
  std::deque<Ref<NetObject>>& free = m_pools[name].free;
  const auto next = std::ranges::find_if(free, IsFree);
  if (next == free.end()) return nullptr;
  const Ref<NetObject> object = *next;
  object->SetOwner(owner);
  if (object->Owner() != owner) return nullptr;
  free.erase(next);
  PhotonEventsManager::Invoke<ReserveNetworkObject>(To::OthersKept, object->netId, name, object->netId, owner, position,
                                                    rotation, owner);
  Place(*object, {.pool = name, .owner = owner, .isMine = true}, position, rotation);
  return object;
}

void NetworkPools::Place(NetObject& object, const Use& use, Vec3 position, Quat rotation) {
  m_used[object.netId] = use;
  m_used[object.netId].number = ++m_uses;
  SceneObject& body = object.Object();
  body.SetParent(nullptr);
  body.SetPosition(position);
  body.SetRotation(rotation);
  body.SetActive(true);
  SpawnedNetworkObject().Raise(object);
}

void NetworkPools::Park(NetObject& object, const std::string& name) {
  m_pools[name].free.push_back(object);
  object.Object().SetActive(false);
  object.Object().SetParent(Object());
  object.Object().SetLocalPosition(Vec3{0});
}

bool NetworkPools::RecycleNetworkObject(NetObject& object) {
  const Ref<NetworkPools> self = Instance();
  return self && self->Recycle(object);
}

// The room forgets that the object was in use: clients that come later find it free.
bool NetworkPools::Recycle(NetObject& object) {
  const auto used = m_used.find(object.netId);
  if (used == m_used.end() || !object.IsMine()) return false;
  const Use use = m_used.extract(used).mapped();
  Room::Current().ForgetEvents(object.netId);
  object.SetOwner({});
  PhotonEventsManager::Invoke<FreeNetworkObject>(To::Others, object.netId, object.netId, use.owner);
  Park(object, use.pool);
  return true;
}

void NetworkPools::RecycleNetworkObject(NetObject& object, float delaySeconds) {
  CoroutineExtention::Run(RecycleLater(object, delaySeconds));
}

Routine NetworkPools::RecycleLater(Ref<NetObject> object, float delaySeconds) {
  const auto useNow = [&] {
    const Ref<NetworkPools> self = Instance();
    return self && object ? self->UseOf(*object) : 0;
  };
  const std::uint64_t use = useNow();
  co_await seconds(delaySeconds);
  if (use != 0 && useNow() == use) RecycleNetworkObject(*object);
}

std::uint64_t NetworkPools::UseOf(const NetObject& object) const {
  const auto used = m_used.find(object.netId);
  return used == m_used.end() ? 0 : used->second.number;
}

void NetworkPools::RecycleAllNetworkObjects(std::string_view prefabName) {
  const Ref<NetworkPools> self = Instance();
  if (!self) return;
  for (const auto& [id, use] : std::map(self->m_used)) {
    const Ref<NetObject> object = prefabName.empty() || use.pool == prefabName ? NetObject::Find(id) : nullptr;
    if (object) self->Recycle(*object);
  }
}

Event<NetObject&>& NetworkPools::SpawnedNetworkObject() {
  static Global<Event<NetObject&>> spawned;
  return *spawned;
}

// --- What other clients tell. Objects that have ended, or that no pool has made, are skipped

void NetworkPools::OnInitialized(const std::string& name, const std::vector<std::int32_t>& ids, const Caller&) {
  for (const std::int32_t id : ids) {
    const Ref<NetObject> object = NetObject::Find(id);
    const bool isOfPool = object && object->IsForWhoNeedsIt() && name.ends_with(object->Object().name);
    if (isOfPool && !m_used.contains(id) && object->Object().Parent() != Ref(Object())) Park(*object, name);
  }
}

// The event counts only if the server has given the object to `owner`, and if `owner` or the master sends it.
void NetworkPools::OnReserved(const std::string& name, std::int32_t id, Actor owner, Vec3 position, Quat rotation,
                              Actor /*wanted*/, const Caller& sender) {
  const Ref<NetObject> object = NetObject::Find(id);
  const auto pool = m_pools.find(name);
  const bool isHis = object && object->Owner() == owner && (owner == sender.player || sender.master);
  if (!isHis || pool == m_pools.end()) return;
  if (const auto used = m_used.find(id); used != m_used.end() && used->second.isMine) GoOnWithAnother(*object);
  if (std::erase(pool->second.free, object) == 0) return;
  Place(*object, {.pool = name, .owner = owner}, position, rotation);
}

// Called when another client was faster to take the object `taken`. This client takes another one in its place.
void NetworkPools::GoOnWithAnother(NetObject& taken) {
  const Use use = m_used.extract(taken.netId).mapped();
  const SceneObject& body = taken.Object();
  const Ref<NetObject> other = Spawn(use.pool, body.Position(), body.Rotation(), use.owner);
  const Ref<NetPooled> content = taken.Object().Find<NetPooled>();
  if (content && other) content->GoOnAs(other->Object());
  Park(taken, use.pool);
}

void NetworkPools::OnFreed(std::int32_t id, Actor /*owner*/, const Caller& sender) {
  const auto used = m_used.find(id);
  if (used == m_used.end() || !(sender.player == used->second.owner || sender.master)) return;
  const Use use = m_used.extract(used).mapped();
  if (const Ref<NetObject> object = NetObject::Find(id)) Park(*object, use.pool);
}

static const Registered<NetworkPools> registered;

}  // namespace game

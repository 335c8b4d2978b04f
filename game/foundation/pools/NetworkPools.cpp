#include "game/foundation/pools/NetworkPools.h"

#include <algorithm>

#include "engine/net/Wire.h"
#include "game/foundation/events/PhotonEventsManager.h"

namespace game {
namespace {

constexpr Quat Unturned{1, 0, 0, 0};

}  // namespace

NetworkPools::NetworkPools(SceneObject& home) : m_home(home) {
  PhotonEventsManager& events = PhotonEventsManager::Instance();
  events.AddListener(PhotonEventsCode::InitializeNetworkObjectPool, {this, &NetworkPools::OnCreated});
  events.AddListener(PhotonEventsCode::ReserveNetworkObject, {this, &NetworkPools::OnTaken});
  events.AddListener(PhotonEventsCode::FreeNetworkObject, {this, &NetworkPools::OnGivenBack});
  Room::Current().PlayerLeft += {this, &NetworkPools::OnPlayerLeft};
}

void NetworkPools::Create(std::string_view name, int size) {
  if (name.empty() || Has(name)) return;
  Free& free = m_free[std::string(name)];
  for (int i = 0; i < size; ++i) {
    Ref<NetObject> made = MakeForRoom(name, Vec3{0}, Unturned);
    if (!made) return;
    Park(*made, std::string(name));
  }
  if (size > 0) Announce(name, free);
}

Ref<NetObject> NetworkPools::MakeForRoom(std::string_view name, Vec3 position, Quat rotation) {
  const Ref<SceneObject> object = NetObject::Create(name, position, rotation, {}, Owned::ByWhoNeedsIt);
  return object ? object->Find<NetObject>() : nullptr;
}

void NetworkPools::Announce(std::string_view name, const Free& created) {
  std::vector<std::int32_t> ids;
  for (const Ref<NetObject>& object : created) ids.push_back(object->netId);
  PhotonEventsManager::TellOthers(PhotonEventsCode::InitializeNetworkObjectPool, {std::string(name), ids});
}

Ref<NetObject> NetworkPools::Take(std::string_view name, Vec3 position, Quat rotation, Actor owner) {
  Free& free = m_free[std::string(name)];
  std::erase(free, nullptr);
  Ref<NetObject> object;
  if (free.empty()) {
    object = MakeForRoom(name, position, rotation);
    if (!object) return nullptr;
    Announce(name, {object});
  } else {
    object = free.front();
    free.erase(free.begin());
  }
  object->SetOwner(owner);
  PhotonEventsManager::TellOthers(PhotonEventsCode::ReserveNetworkObject,
                                  {std::string(name), object->netId, object->Owner(), position, rotation, owner});
  Place(*object, {std::string(name), owner}, position, rotation);
  return object;
}

void NetworkPools::Place(NetObject& object, Use use, Vec3 position, Quat rotation) {
  m_used[object.netId] = std::move(use);
  SceneObject& body = object.Object();
  body.SetParent(nullptr);
  body.SetPosition(position);
  body.SetRotation(rotation);
  body.SetActive(true);
  Taken.Raise(object);
}

bool NetworkPools::GiveBack(NetObject& object) {
  auto used = m_used.find(object.netId);
  if (used == m_used.end()) return false;
  const Use use = std::move(used->second);
  m_used.erase(used);
  object.SetOwner(Actor());
  Park(object, use.name);
  PhotonEventsManager::TellOthers(PhotonEventsCode::FreeNetworkObject, {object.netId, use.owner});
  return true;
}

void NetworkPools::GiveBackAll() {
  for (const auto& [id, use] : std::map(m_used)) {
    if (Ref<NetObject> object = NetObject::Find(id)) GiveBack(*object);
  }
}

void NetworkPools::Park(NetObject& object, const std::string& name) {
  m_free[name].push_back(object);
  object.Object().SetActive(false);
  object.Object().SetParent(m_home);
  object.Object().SetLocalPosition(Vec3{0});
}

void NetworkPools::OnCreated(const NetValues& content, Actor sender) {
  const auto created = Match<std::string, std::vector<std::int32_t>>(content);
  if (!created) return;
  const auto& [name, ids] = *created;
  for (std::int32_t id : ids) {
    const Ref<NetObject> object = NetObject::Find(id);
    // Ended since, or something that its sender hasn't made and has no business to put away.
    if (!object || id / IdsPerActor != sender.number || !name.ends_with(object->Object().name)) continue;
    if (!m_used.contains(id) && std::ranges::find(m_free[name], object) == m_free[name].end()) Park(*object, name);
  }
}

void NetworkPools::OnTaken(const NetValues& content, Actor sender) {
  const auto taken = Match<std::string, std::int32_t, Actor, Vec3, Quat, Actor>(content);
  if (!taken) return;
  const auto& [name, id, owner, position, rotation, wantedOwner] = *taken;
  const Ref<NetObject> object = ChooseFor(id, name);
  if (!object) return;
  object->SetOwner(wantedOwner, false);
  Place(*object, {name, owner, sender}, position, rotation);
}

Ref<NetObject> NetworkPools::ChooseFor(int id, const std::string& name) {
  auto pool = m_free.find(name);
  if (pool == m_free.end()) return nullptr;
  Free& free = pool->second;
  std::erase(free, nullptr);
  auto chosen = std::ranges::find(free, id, [](const Ref<NetObject>& object) { return object->netId; });
  if (auto used = m_used.find(id); used != m_used.end()) {
    if (free.empty()) return nullptr;
    if (const Ref<NetObject> mine = NetObject::Find(id)) mine->SetOwner(used->second.owner, false);
    chosen = free.end() - 1;
    m_substitutes[id] = (*chosen)->netId;
  }
  if (chosen == free.end()) return nullptr;
  const Ref<NetObject> object = *chosen;
  free.erase(chosen);
  return object;
}

void NetworkPools::OnGivenBack(const NetValues& content, Actor sender) {
  const auto freed = Match<std::int32_t, Actor>(content);
  if (!freed) return;
  const auto substitute = m_substitutes.find(std::get<0>(*freed));
  const int id = substitute == m_substitutes.end() ? std::get<0>(*freed) : substitute->second;
  auto used = m_used.find(id);
  if (used == m_used.end()) return;
  const Ref<RoomPlayer> master = Room::Current().Master();
  const bool mayFree =
      sender == used->second.taker || sender == used->second.owner || (master && sender == master->actor);
  if (!mayFree) return;
  if (substitute != m_substitutes.end()) m_substitutes.erase(substitute);
  const std::string name = used->second.name;
  m_used.erase(used);
  const Ref<NetObject> object = NetObject::Find(id);
  if (!object) return;
  object->SetOwner(Actor(), false);
  Park(*object, name);
}

void NetworkPools::OnPlayerLeft(RoomPlayer& player) {
  for (const auto& [id, use] : std::map(m_used)) {
    if (use.owner != player.actor) continue;
    m_used.erase(id);
    if (Ref<NetObject> object = NetObject::Find(id)) object->DestroyForAll();
  }
}

}  // namespace game

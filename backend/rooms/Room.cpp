#include "backend/rooms/Room.h"

#include <algorithm>
#include <limits>
#include <set>

namespace backend {

using engine::IdsPerActor;
using engine::Op;

namespace {

bool IsOfScene(std::int32_t id) { return id > 0 && id < IdsPerActor; }

}  // namespace

bool Room::HasSeat() const {
  // Behind the last actor its objects would have no ids.
  constexpr std::int32_t LastActor = std::numeric_limits<std::int32_t>::max() / IdsPerActor - 1;
  return (most == 0 || m_peers.size() < most) && m_lastActor < LastActor;
}

std::int32_t Room::Add(int peer) {
  m_peers[++m_lastActor] = peer;
  if (master == 0) master = m_lastActor;
  return m_lastActor;
}

std::vector<std::int32_t> Room::Remove(std::int32_t actor) {
  m_peers.erase(actor);
  if (master == actor && !m_peers.empty()) master = m_peers.begin()->first;
  std::vector<std::int32_t> roots;
  for (const auto& [id, object] : m_objects) {
    if (object.creator == actor && object.root == id) roots.push_back(id);
  }
  for (const auto root : roots) Destroy(root);
  return roots;
}

const Room::Object* Room::Find(std::int32_t id) const {
  static const Object untouched;
  const auto found = m_objects.find(id);
  if (found == m_objects.end()) return IsOfScene(id) ? &untouched : nullptr;
  return found->second.destroyed ? nullptr : &found->second;
}

std::int32_t Room::Controller(std::int32_t id) const {
  const Object* object = Find(id);
  return object && Has(object->owner) ? object->owner : master;
}

bool Room::Create(std::int32_t actor, const std::vector<std::int32_t>& ids, bool ofRoom) {
  const auto isFree = [&](std::int32_t id) {
    return id / IdsPerActor == actor && id % IdsPerActor != 0 && !m_objects.contains(id);
  };
  if (ids.empty() || !std::ranges::all_of(ids, isFree) || std::set(ids.begin(), ids.end()).size() != ids.size())
    return false;
  const std::int32_t creator = ofRoom ? 0 : actor;
  for (const auto id : ids) m_objects[id] = {.root = ids.front(), .creator = creator, .owner = creator};
  return true;
}

void Room::Destroy(std::int32_t id) {
  if (IsOfScene(id)) {
    m_objects[id].destroyed = true;
    std::erase_if(m_kept, [&](const KeptPacket& kept) { return kept.object == id; });
    return;
  }
  const std::int32_t root = m_objects.at(id).root;
  std::erase_if(m_kept, [&](const KeptPacket& kept) {
    const auto object = m_objects.find(kept.object);
    return object != m_objects.end() && object->second.root == root;
  });
  std::erase_if(m_objects, [&](const auto& entry) { return entry.second.root == root; });
}

void Room::SetOwner(std::int32_t id, std::int32_t owner) {
  m_objects[id].owner = owner;
  Forget(Op::Owner, id);
}

void Room::ForgetCalls(std::int32_t object) { Forget(Op::Call, object); }

void Room::Forget(Op op, std::int32_t object) {
  std::erase_if(m_kept, [&](const KeptPacket& kept) { return kept.op == op && kept.object == object; });
}

std::vector<std::string> Room::Kept() const {
  std::vector<std::string> packets;
  for (const KeptPacket& kept : m_kept) packets.push_back(kept.packet);
  return packets;
}

}  // namespace backend

#include "backend/rooms/Room.h"

#include <algorithm>
#include <limits>
#include <set>

namespace backend {

using engine::IdsPerActor;
using engine::Op;
using engine::Owned;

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

bool Room::Create(std::int32_t actor, const std::vector<std::int32_t>& ids, Owned owned) {
  const auto isFree = [&](std::int32_t id) {
    return id / IdsPerActor == actor && id % IdsPerActor != 0 && !m_objects.contains(id);
  };
  if (ids.empty() || !std::ranges::all_of(ids, isFree) || std::set(ids.begin(), ids.end()).size() != ids.size())
    return false;
  const std::int32_t creator = owned == Owned::ByMe ? actor : 0;
  for (const auto id : ids) {
    m_objects[id] = {
        .root = ids.front(), .creator = creator, .owner = creator, .isForAll = owned == Owned::ByWhoNeedsIt};
  }
  return true;
}

void Room::Destroy(std::int32_t id) {
  if (IsOfScene(id)) {
    m_objects[id].destroyed = true;
    Forget([&](const KeptPacket& kept) { return kept.object == id; });
    return;
  }
  const std::int32_t root = m_objects.at(id).root;
  Forget([&](const KeptPacket& kept) {
    const auto object = m_objects.find(kept.object);
    return object != m_objects.end() && object->second.root == root;
  });
  std::erase_if(m_objects, [&](const auto& entry) { return entry.second.root == root; });
}

void Room::SetOwner(std::int32_t id, std::int32_t owner) {
  m_objects[id].owner = owner;
  Forget([&](const KeptPacket& kept) { return kept.op == Op::Owner && kept.object == id; });
}

void Room::ForgetEvents(std::int32_t about, std::int32_t wishing) {
  Forget([&](const KeptPacket& kept) {
    return kept.op == Op::Event && kept.object == about && (kept.actor == wishing || master == wishing);
  });
}

void Room::ForgetScene() {
  std::erase_if(m_objects, [](const auto& entry) { return IsOfScene(entry.first); });
  Forget([](const KeptPacket& kept) { return IsOfScene(kept.object); });
}

void Room::Keep(Op op, std::int32_t actor, std::int32_t object, std::string packet) {
  Share& share = m_shares[actor];
  ++share.packets, share.bytes += packet.size();
  m_kept.push_back({op, actor, object, std::move(packet)});
}

void Room::Forget(const std::function<bool(const KeptPacket&)>& which) {
  std::erase_if(m_kept, [&](const KeptPacket& kept) {
    if (!which(kept)) return false;
    Share& share = m_shares[kept.actor];
    --share.packets, share.bytes -= kept.packet.size();
    return true;
  });
}

bool Room::Bears(std::int32_t actor) const {
  constexpr std::size_t MostPackets = 1000, MostBytes = 1 << 20;
  constexpr std::ptrdiff_t MostObjects = 200;
  const auto share = m_shares.find(actor);
  if (share != m_shares.end() && (share->second.packets > MostPackets || share->second.bytes > MostBytes)) return false;
  const auto first = m_objects.lower_bound(actor * IdsPerActor),
             last = m_objects.lower_bound((actor + 1) * IdsPerActor);
  return std::distance(first, last) <= MostObjects;
}

std::vector<std::string> Room::Kept() const {
  std::vector<std::string> packets;
  for (const KeptPacket& kept : m_kept) packets.push_back(kept.packet);
  return packets;
}

}  // namespace backend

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
  // Each actor has ids for its objects; those of a later actor wouldn't fit into 32 bits.
  constexpr std::int32_t LastActor = std::numeric_limits<std::int32_t>::max() / IdsPerActor - 1;
  return m_peers.size() < most && m_lastActor < LastActor;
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
    if (object.owner == actor && object.root == id) roots.push_back(id);
  }
  for (const auto root : roots) Destroy(root);
  for (KeptPacket& kept : m_kept) {
    if (kept.bearer == actor) kept.bearer = ThoseWhoLeft;
  }
  while (!HasRoomFor(ThoseWhoLeft)) m_kept.erase(std::ranges::find(m_kept, ThoseWhoLeft, &KeptPacket::bearer));
  return roots;
}

const Room::Object* Room::Find(std::int32_t id) const {
  static const Object untouched;
  const auto found = m_objects.find(id);
  if (found != m_objects.end()) return &found->second;
  return IsOfScene(id) ? &untouched : nullptr;
}

std::int32_t Room::Controller(std::int32_t id) const {
  const Object* object = Find(id);
  return object && Has(object->owner) ? object->owner : master;
}

bool Room::HasPlace(std::int32_t actor, Owned owned) const {
  constexpr std::ptrdiff_t MostOfMaster = 200, MostOfGuest = 20;
  const std::int32_t owner = owned == Owned::ByMe ? actor : 0;
  const auto isHis = [&](const auto& entry) { return entry.second.root == entry.first && entry.second.owner == owner; };
  return std::ranges::count_if(m_objects, isHis) < (actor == master ? MostOfMaster : MostOfGuest);
}

bool Room::Create(std::int32_t actor, const std::vector<std::int32_t>& ids, Owned owned) {
  constexpr std::size_t MostParts = 10;
  const auto isFree = [&](std::int32_t id) {
    return id / IdsPerActor == actor && id % IdsPerActor != 0 && !m_objects.contains(id);
  };
  if (ids.empty() || ids.size() > MostParts || !std::ranges::all_of(ids, isFree) ||
      std::set(ids.begin(), ids.end()).size() != ids.size())
    return false;
  const std::int32_t owner = owned == Owned::ByMe ? actor : 0;
  for (const auto id : ids) {
    m_objects[id] = {.root = ids.front(), .owner = owner, .isForWhoNeedsIt = owned == Owned::ByWhoNeedsIt};
  }
  return true;
}

bool Room::HandOn(std::int32_t id, std::int32_t by, std::int32_t to) {
  const auto found = m_objects.find(id);
  if (found == m_objects.end() || !found->second.isForWhoNeedsIt) return false;
  Object& object = found->second;
  // An object in use can only be set free, and only a free one can be taken. So of two players who want it, the slower
  // one doesn't take it away from the other.
  const bool isFree = object.owner == 0;
  const bool isHisToGive = by == (isFree ? to : object.owner) || by == master;
  if (isFree == (to == 0) || !isHisToGive || (to != 0 && !(Has(to) && HasPlace(to, Owned::ByMe)))) return false;
  object.owner = to;
  Forget([&](const KeptPacket& kept) { return kept.op == Op::Owner && kept.object == id; });
  return true;
}

void Room::Destroy(std::int32_t id) {
  if (IsOfScene(id)) return Forget([&](const KeptPacket& kept) { return kept.object == id; });
  const std::int32_t root = m_objects.at(id).root;
  Forget([&](const KeptPacket& kept) {
    const auto object = m_objects.find(kept.object);
    return object != m_objects.end() && object->second.root == root;
  });
  std::erase_if(m_objects, [&](const auto& entry) { return entry.second.root == root; });
}

void Room::ForgetEvents(std::int32_t about, std::int32_t wishing) {
  Forget([&](const KeptPacket& kept) {
    return kept.op == Op::Event && kept.object == about && (kept.actor == wishing || master == wishing);
  });
}

void Room::ForgetScene() {
  Forget([](const KeptPacket& kept) { return IsOfScene(kept.object); });
}

void Room::Keep(Op op, std::int32_t actor, std::int32_t object, std::string packet) {
  m_kept.push_back({op, actor, object, Bearer(actor), std::move(packet)});
}

void Room::Forget(const std::function<bool(const KeptPacket&)>& which) { std::erase_if(m_kept, which); }

bool Room::Bears(std::int32_t actor) const { return HasRoomFor(Bearer(actor)); }

bool Room::HasRoomFor(std::int32_t bearer) const {
  constexpr std::size_t MostPackets = 1000;
  constexpr std::size_t MostOfMaster = 1 << 20, MostOfGuest = 128 << 10;  // bytes
  std::size_t packets = 0, bytes = 0;
  for (const KeptPacket& kept : m_kept) {
    if (kept.bearer == bearer) {
      ++packets;
      bytes += kept.packet.size();
    }
  }
  return packets <= MostPackets && bytes <= (bearer == Masters ? MostOfMaster : MostOfGuest);
}

std::vector<std::string> Room::Kept() const {
  std::vector<std::string> packets;
  for (const KeptPacket& kept : m_kept) packets.push_back(kept.packet);
  return packets;
}

}  // namespace backend

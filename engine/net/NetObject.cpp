#include "engine/net/NetObject.h"

#include "engine/core/Engine.h"
#include "engine/core/Guard.h"
#include "engine/core/Log.h"
#include "engine/net/Network.h"

namespace engine {

namespace {

const Registered<NetObject> registered;

NetObjects& Objects() { return Network::Current().objects; }

}  // namespace

Ref<NetObject> NetObject::Find(int netId) { return Objects().Find(netId); }
int NetObject::NewId() { return Objects().NewId(); }
std::function<Ref<SceneObject>(std::string_view name)>& NetObject::FindTemplate() { return Objects().findTemplate; }

Ref<SceneObject> NetObject::Create(std::string_view name, Vec3 position, Quat rotation, NetValues data, Owned owned) {
  Room& room = Room::Current();
  const bool ofRoom = owned != Owned::ByMe;
  if (room.Now() != Room::State::Inside || (ofRoom && !room.IsMaster())) {
    Log::Error("\"" + std::string(name) + "\" can't be created: " + (ofRoom ? "I'm not the master" : "I'm in no room"));
    return nullptr;
  }
  NetObjects::Spawn spawn{.owned = owned, .owner = ofRoom ? Actor{} : room.Me().actor, .name = std::string(name)};
  const auto original = Objects().FindTemplate(spawn.name);
  if (!original) return nullptr;
  const std::size_t count = original->FindAllInChildren<NetObject>(Which::All).size();
  for (std::size_t i = 0; i < count; ++i) spawn.ids.push_back(NewId());
  spawn.position = position;
  spawn.rotation = rotation;
  spawn.data = std::move(data);
  // Others are told before the object is built here: its hooks may already send calls to its copies.
  room.Say(MakePacket(Op::Spawn, spawn.ids, static_cast<std::uint8_t>(owned), spawn.name, position, rotation,
                      Nest(spawn.data)));
  return Objects().Build(*original, spawn);
}

void NetObject::DestroyForAll() {
  Room& room = Room::Current();
  if (m_rootId != 0 && m_rootId != netId) {
    if (const auto root = Find(m_rootId)) root->DestroyForAll();
    return;
  }
  if (!IsMine() || (m_rootId == 0 && !mayGo)) return;
  room.Say(MakePacket(Op::Destroy, netId));
  Object().Destroy();
}

void NetObject::SetOwner(Actor owner) {
  Room& room = Room::Current();
  const Actor me = room.Me().actor;
  const bool isFree = m_owner == Actor{}, isGivenBack = owner == Actor{};
  const bool isMineToGive = me == (isFree ? owner : m_owner) || room.IsMaster();
  if (!IsForWhoNeedsIt() || isFree == isGivenBack || !isMineToGive) return;
  m_owner = owner;
  room.Say(MakePacket(Op::Owner, netId, owner));
}

Ref<RoomPlayer> NetObject::Controller() const {
  const auto owner = Room::Current().Player(m_owner);
  return owner ? owner : Room::Current().Master();
}

bool NetObject::IsMine() const { return Controller() == Ref<RoomPlayer>(Room::Current().Me()); }

void NetObject::Send(std::string_view name, To to, NetValues arguments) {
  Room& room = Room::Current();
  if (room.Now() != Room::State::Inside) return;
  const bool isOnlyForMe = (to == To::Master && room.IsMaster()) || (to == To::Controller && IsMine());
  if (!isOnlyForMe) {
    room.Say(MakePacket(Op::Call, netId, static_cast<std::uint8_t>(to), Actor{}, std::string(name), Nest(arguments)));
  }
  if (isOnlyForMe || to == To::All || to == To::AllKept) {
    CallHere(name, arguments, {room.Me().actor, room.Time(), IsMine(), room.IsMaster()});
  }
}

void NetObject::Send(std::string_view name, const RoomPlayer& to, NetValues arguments) {
  Room& room = Room::Current();
  if (room.Now() != Room::State::Inside) return;
  if (&to == &room.Me()) return CallHere(name, arguments, {to.actor, room.Time(), IsMine(), room.IsMaster()});
  room.Say(
      MakePacket(Op::Call, netId, static_cast<std::uint8_t>(To::Others), to.actor, std::string(name), Nest(arguments)));
}

// Asks for the whole state: this player has just come, or too many packets were lost.
void NetObject::AskForState() {
  constexpr double Patience = 0.5;  // seconds
  if (Clock::RealNow() < m_nextAsking) return;
  m_nextAsking = Clock::RealNow() + Patience;
  Call<&NetObject::SendWholeState>(To::Controller);
}

// Every component that lists the call gets it. ListCalls is asked each time, so the lists may change.
void NetObject::CallHere(std::string_view name, const NetValues& arguments, const Caller& caller) {
  auto outcome = Calls::Outcome::Unknown;
  for (const auto& component : Object().FindAll<Component>()) {
    auto* receiver = dynamic_cast<NetCalls*>(component.Get());
    if (!receiver) continue;
    Calls calls(*receiver, name, arguments, caller);
    Guarded(*component, name, [&] { receiver->ListCalls(calls); });
    if (calls.Result() != Calls::Outcome::Unknown) outcome = calls.Result();
  }
  Calls::TellIfDropped("Call \"" + std::string(name) + "\"", outcome, caller);
}

void Calls::TellIfDropped(const std::string& what, Outcome outcome, const Caller& sender) {
  if (outcome == Outcome::Made) return;
  const char* why = outcome == Outcome::NoRight          ? "has no right to send it"
                    : outcome == Outcome::OtherArguments ? "sent other arguments"
                                                         : "sent it to something that doesn't know it";
  Log::Dropped(what + " is dropped: player " + std::to_string(sender.player.number) + " " + why);
}

}  // namespace engine

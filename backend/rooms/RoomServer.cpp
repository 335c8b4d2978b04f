#include "backend/rooms/RoomServer.h"

#include <algorithm>

namespace backend {

using engine::Actor;
using engine::Bytes;
using engine::Channel;
using engine::Enter;
using engine::MakePacket;
using engine::Match;
using engine::NetValues;
using engine::Op;
using engine::Owned;
using engine::Packet;
using engine::Properties;
using engine::Stamp;
using engine::To;

namespace {

std::string Introduce(Actor actor, const std::string& userId, const std::string& name, const Properties& properties) {
  return MakePacket(Op::Player, actor, userId, name, engine::NestProperties(properties));
}

std::string MakeDestroy(std::int32_t root, double now) {
  constexpr std::uint8_t everyRight = Stamp::Controller + Stamp::Master;
  return MakePacket(Op::Destroy, Actor{}, now, everyRight, root);
}

bool HasAll(const Properties& properties, const Properties& wanted) {
  return std::ranges::all_of(wanted, [&](const auto& entry) {
    const auto found = properties.find(entry.first);
    return found != properties.end() && found->second == entry.second;
  });
}

// Limits the name and the properties of a room or player: each newcomer is told them all.
bool IsShort(const std::string& name, const Properties& properties) {
  constexpr std::size_t Longest = 16 * 1024;
  return name.size() + engine::NestProperties(properties).size() <= Longest;
}

constexpr double HelloPatience = 5;  // seconds in which a new peer must say who it is

bool IsKept(To to) { return to >= To::OthersKept; }
bool IsInOrder(To to) { return to == To::AllInOrder || to == To::AllInOrderKept; }

}  // namespace

struct RoomServer::Sent {
  int peer;
  Player& player;
  Room& room;
  Op op;
  const NetValues& values;
  std::string_view body;
  double now;

  void Keep(std::int32_t object, std::string packet) const { room.Keep(op, player.actor, object, std::move(packet)); }
  bool FromMaster() const { return room.master == player.actor; }
  bool FromController(std::int32_t object) const { return room.Controller(object) == player.actor; }
  // Counts one more object of the sender. False: it is too many for now.
  bool AdmitSpawn(Owned owned) const {
    constexpr std::size_t MostOfMaster = 100, MostOfGuest = 20, MostOfAll = 200;  // per second
    return player.spawns.Take(now, 1, FromMaster() ? MostOfMaster : MostOfGuest) &&
           room.spawns.Take(now, 1, MostOfAll) && room.HasPlace(player.actor, owned);
  }
  std::string Stamped(std::int32_t object = 0) const {
    const int stamp = (FromController(object) ? Stamp::Controller : 0) + (FromMaster() ? Stamp::Master : 0);
    return MakePacket(op, Actor{player.actor}, now, static_cast<std::uint8_t>(stamp)).append(body);
  }
};

void RoomServer::Opened(int peer) { m_players[peer].cameAt = m_now; }

void RoomServer::Closed(int peer) {
  const auto found = m_players.find(peer);
  if (found == m_players.end()) return;
  LeaveRoom(found->second);
  m_players.erase(found);
}

void RoomServer::Step(double now, double /*utc*/) {
  m_now = now;
  std::vector<int> silent;
  for (const auto& [peer, player] : m_players) {
    if (player.userId.empty() && now - player.cameAt > HelloPatience) silent.push_back(peer);
  }
  for (const int peer : silent) Drop(peer);
  ReplaceSilentMasters();
}

// A master whose game stands still can't run the battle. Another player takes over, and the former master goes on as a
// guest. Masters who are still loading aren't replaced.
void RoomServer::ReplaceSilentMasters() {
  constexpr double Patience = 5;  // seconds
  for (const auto& room : m_rooms) {
    const double playedAt = m_players.at(room->Peers().at(room->master)).playedAt;
    const bool isSilent = playedAt != Never && m_now - std::max(room->masterSince, playedAt) > Patience;
    const std::int32_t next = isSilent ? NextMaster(*room) : room->master;
    if (next != room->master) SetMaster(*room, next);
  }
}

// The first player whose game runs; if there is none, the present master.
std::int32_t RoomServer::NextMaster(const Room& room) const {
  constexpr double Recently = 1;  // seconds
  const auto plays = [&](const auto& entry) { return m_now - m_players.at(entry.second).playedAt < Recently; };
  const auto next = std::ranges::find_if(room.Peers(), plays);
  return next == room.Peers().end() ? room.master : next->first;
}

void RoomServer::SetMaster(Room& room, std::int32_t actor) {
  room.master = actor;
  room.masterSince = m_now;
  SayToAll(room, MakePacket(Op::Master, Actor{actor}));
}

void RoomServer::Drop(int peer) {
  drop(peer);
  Closed(peer);
}

void RoomServer::Received(int peer, const Packet& packet) {
  const auto found = m_players.find(peer);
  if (found == m_players.end()) return;
  Player& player = found->second;
  // The master of a battle sends 50 packets a second, and after a gap in the connection those of four seconds at once.
  constexpr std::size_t MostPackets = 500;
  constexpr std::size_t MostBytes = 256 * 1024 + engine::LargestPacket;  // the largest may come at any time
  const bool isWelcome = player.packets.Take(m_now, 1, MostPackets) &&
                         player.bytes.Take(m_now, packet.bytes.size(), MostBytes) && Take(peer, player, packet) &&
                         (!player.room || player.room->Bears(player.actor));
  if (!isWelcome) Drop(peer);
}

bool RoomServer::Take(int peer, Player& player, const Packet& packet) {
  if (packet.bytes.empty() || packet.bytes.size() > engine::LargestPacket) return false;
  const auto op = static_cast<Op>(packet.bytes.front());
  const auto body = std::string_view(packet.bytes).substr(1);
  if (op == Op::State) {
    if (!player.room) return true;
    player.playedAt = m_now;
    std::string states = MakePacket(op);
    engine::AppendCount(static_cast<std::uint32_t>(player.actor), states);
    states += body;
    for (const auto& [actor, other] : player.room->Peers()) {
      if (other != peer) send(other, {Channel::Newest, states});
    }
    return true;
  }
  const auto values = engine::ReadValues(body);
  if (!values) return false;
  if (op == Op::Clock) {
    if (const auto clock = Match<double>(*values)) Say(peer, MakePacket(op, std::get<0>(*clock), m_now));
  } else if (op == Op::Hello) {
    Greet(peer, player, *values);
  } else if (op == Op::Enter) {
    if (!player.room) EnterRoom(peer, player, *values);
  } else if (op == Op::Leave) {
    LeaveRoom(player);
    Say(peer, MakePacket(op));
  } else if (player.room) {
    Relay({peer, player, *player.room, op, *values, body, m_now});
  }
  return true;
}

void RoomServer::Greet(int peer, Player& player, const NetValues& values) {
  const auto hello = Match<std::string>(values);
  if (!hello || !player.userId.empty() || !IsShort(std::get<0>(*hello), {})) return;
  player.version = std::get<0>(*hello);
  player.userId = "user-" + std::to_string(++m_users);
  Say(peer, MakePacket(Op::Welcome, player.userId, m_now));
}

void RoomServer::EnterRoom(int peer, Player& player, const NetValues& values) {
  const auto wish = Match<std::uint8_t, std::string, std::uint8_t, bool, bool, Bytes, std::string, Bytes>(values);
  if (!wish || player.userId.empty() || std::get<0>(*wish) > static_cast<std::uint8_t>(Enter::Random)) return;
  const auto& [kind, name, most, open, visible, roomProperties, playerName, playerProperties] = *wish;
  const auto properties = engine::UnnestProperties(roomProperties), mine = engine::UnnestProperties(playerProperties);
  if (!properties || !mine || !IsShort(name, *properties) || !IsShort(playerName, *mine)) return;

  const Enter how{kind};
  Room* room = FindRoom(player, how, name, most, *properties);
  const bool mayCreate = how == Enter::Create || how == Enter::JoinOrCreate;
  const char* refusal = room && how == Enter::Create ? "there is one of that name"
                        : !room && !mayCreate        ? "there is none"
                        : room && !room->open        ? "it is closed"
                        : room && !room->HasSeat()   ? "it is full"
                                                     : nullptr;
  if (refusal) return Say(peer, MakePacket(Op::Refused, kind, std::string(refusal)));
  if (!room) {
    room = m_rooms.emplace_back(std::make_unique<Room>()).get();
    room->version = player.version;
    room->name = name.empty() ? "room-" + std::to_string(++m_namelessRooms) : name;
    room->properties = *properties;
    room->open = open;
    room->visible = visible;
    if (most > 0) room->most = std::min(most, room->most);
    room->masterSince = m_now;
  }
  player.name = playerName;
  player.properties = *mine;
  Welcome(peer, player, *room);
}

Room* RoomServer::FindRoom(const Player& player, Enter how, const std::string& name, int most,
                           const Properties& wanted) {
  const auto fits = [&](const Room& room) {
    if (room.version != player.version) return false;
    if (how != Enter::Random) return room.name == name;
    return room.open && room.visible && room.HasSeat() && (most == 0 || room.most == most) &&
           HasAll(room.properties, wanted);
  };
  const auto found = std::ranges::find_if(m_rooms, [&](const auto& room) { return fits(*room); });
  return found == m_rooms.end() ? nullptr : found->get();
}

// Introduces the newcomer to the others, then tells it all about the room. What the others send it can only arrive
// after that, since they didn't know of it before.
void RoomServer::Welcome(int peer, Player& player, Room& room) {
  player.room = &room;
  player.actor = room.Add(peer);
  player.playedAt = Never;
  player.spawns = {};  // what the player has created in other rooms doesn't count here
  const auto introduce = [](const Player& p) { return Introduce({p.actor}, p.userId, p.name, p.properties); };
  SayToAll(room, introduce(player), peer);
  for (const auto& [actor, other] : room.Peers()) Say(peer, introduce(m_players.at(other)));
  Say(peer, MakePacket(Op::Entered, room.name, Actor{player.actor}, Actor{room.master}, room.most, room.open,
                       room.visible, engine::NestProperties(room.properties)));
  for (std::string& packet : room.Kept()) Say(peer, std::move(packet));
}

void RoomServer::LeaveRoom(Player& player) {
  if (!player.room) return;
  Room& room = *std::exchange(player.room, nullptr);
  const std::int32_t master = room.master;
  const auto roots = room.Remove(player.actor);
  if (room.IsEmpty()) {
    std::erase_if(m_rooms, [&](const auto& each) { return each.get() == &room; });
    return;
  }
  if (room.master != master) SetMaster(room, NextMaster(room));
  for (const auto root : roots) SayToAll(room, MakeDestroy(root, m_now));
  SayToAll(room, MakePacket(Op::Gone, Actor{player.actor}));
}

// What the player may not do is ignored; only Spawn and ChangeMaster tell them so.
void RoomServer::Relay(const Sent& sent) {
  switch (sent.op) {
    case Op::Room: return ChangeRoom(sent);
    case Op::Player: return ChangePlayer(sent);
    case Op::Master: return ChangeMaster(sent);
    case Op::Spawn: return Spawn(sent);
    case Op::Destroy: return Destroy(sent);
    case Op::Owner: return HandOn(sent);
    case Op::Forget: return Forget(sent);
    case Op::Event: return Event(sent);
    case Op::Call: return Call(sent);
    default: return;
  }
}

void RoomServer::ChangeRoom(const Sent& sent) {
  const auto change = Match<Bytes, bool, bool>(sent.values);
  const auto properties = change ? engine::UnnestProperties(std::get<0>(*change)) : std::nullopt;
  if (!properties || !sent.FromMaster()) return;
  Properties all = sent.room.properties;
  engine::Change(all, *properties);
  if (!IsShort(sent.room.name, all)) return;
  if (properties->contains(engine::LevelProperty)) sent.room.ForgetScene();
  sent.room.properties = std::move(all);
  const bool wasOpen = sent.room.open;
  std::tie(std::ignore, sent.room.open, sent.room.visible) = *change;
  // A client of another version may have made a second room with the same name. The battle is in the older one, so
  // closing the newer one mustn't hide it.
  const auto first = std::ranges::find_if(m_rooms, [&](const auto& room) { return room->name == sent.room.name; });
  if (closed && wasOpen && !sent.room.open && first->get() == &sent.room) closed(sent.room.name);
  SayToAll(sent.room, sent.Stamped(), sent.peer);
}

void RoomServer::ChangePlayer(const Sent& sent) {
  const auto change = Match<std::string, Bytes>(sent.values);
  const auto properties = change ? engine::UnnestProperties(std::get<1>(*change)) : std::nullopt;
  if (!properties) return;
  Player& player = sent.player;
  Properties all = player.properties;
  engine::Change(all, *properties);
  if (!IsShort(std::get<0>(*change), all)) return;
  player.name = std::get<0>(*change);
  player.properties = std::move(all);
  SayToAll(sent.room, Introduce({player.actor}, player.userId, player.name, *properties), sent.peer);
}

void RoomServer::ChangeMaster(const Sent& sent) {
  const auto change = Match<Actor>(sent.values);
  if (!change) return;
  const std::int32_t next = std::get<0>(*change).number;
  if (sent.FromMaster() && sent.room.Has(next)) return SetMaster(sent.room, next);
  Say(sent.peer, MakePacket(Op::Master, Actor{sent.room.master}));
}

void RoomServer::Spawn(const Sent& sent) {
  const auto spawn =
      Match<std::vector<std::int32_t>, std::uint8_t, std::string, engine::Vec3, engine::Quat, Bytes>(sent.values);
  if (!spawn || std::get<1>(*spawn) > static_cast<std::uint8_t>(Owned::ByWhoNeedsIt)) return;
  const auto& ids = std::get<0>(*spawn);
  const Owned owned{std::get<1>(*spawn)};
  const bool isAdmitted = (owned == Owned::ByMe || sent.FromMaster()) && sent.AdmitSpawn(owned);
  if (!isAdmitted) return Say(sent.peer, MakeDestroy(ids.empty() ? 0 : ids.front(), m_now));
  if (!sent.room.Create(sent.player.actor, ids, owned)) return;
  const std::string packet = sent.Stamped(ids.front());
  sent.Keep(ids.front(), packet);
  SayToAll(sent.room, packet, sent.peer);
}

void RoomServer::Destroy(const Sent& sent) {
  const auto wish = Match<std::int32_t>(sent.values);
  const std::int32_t id = wish ? std::get<0>(*wish) : 0;
  const Room::Object* object = sent.room.Find(id);
  const bool isWhole = object && (object->root == 0 || object->root == id);
  if (!isWhole || !sent.FromController(id)) return;
  const bool ofScene = object->root == 0;
  const std::string packet = sent.Stamped(id);
  sent.room.Destroy(id);
  if (ofScene) sent.Keep(id, packet);
  SayToAll(sent.room, packet, sent.peer);
}

void RoomServer::HandOn(const Sent& sent) {
  const auto change = Match<std::int32_t, Actor>(sent.values);
  if (!change) return;
  const auto [id, owner] = *change;
  if (!sent.room.HandOn(id, sent.player.actor, owner.number)) return;
  const std::string packet = sent.Stamped(id);
  if (owner.number != 0) sent.Keep(id, packet);
  SayToAll(sent.room, packet, sent.peer);
}

void RoomServer::Forget(const Sent& sent) {
  const auto about = Match<std::int32_t>(sent.values);
  if (about) sent.room.ForgetEvents(std::get<0>(*about), sent.player.actor);
}

void RoomServer::Event(const Sent& sent) {
  const auto event = Match<std::int32_t, std::uint8_t, Actor, std::uint8_t, Bytes>(sent.values);
  if (event) Deliver(sent, std::get<0>(*event), To{std::get<1>(*event)}, std::get<2>(*event));
}

void RoomServer::Call(const Sent& sent) {
  const auto call = Match<std::int32_t, std::uint8_t, Actor, std::string, Bytes>(sent.values);
  if (!call || !sent.room.Find(std::get<0>(*call))) return;
  Deliver(sent, std::get<0>(*call), To{std::get<1>(*call)}, std::get<2>(*call));
}

void RoomServer::Deliver(const Sent& sent, std::int32_t object, To to, Actor actor) {
  if (to > To::AllInOrderKept) return;
  const std::string packet = sent.Stamped(object);
  if (actor.number == 0 && to == To::Master) actor.number = sent.room.master;
  if (actor.number == 0 && to == To::Controller) actor.number = sent.room.Controller(object);
  if (actor.number != 0) {
    const auto found = sent.room.Peers().find(actor.number);
    if (found != sent.room.Peers().end()) Say(found->second, packet);
    return;
  }
  if (IsKept(to)) sent.Keep(object, packet);
  SayToAll(sent.room, packet, IsInOrder(to) ? 0 : sent.peer);
}

void RoomServer::SayToAll(const Room& room, const std::string& packet, int except) {
  for (const auto& [actor, peer] : room.Peers()) {
    if (peer != except) Say(peer, packet);
  }
}

}  // namespace backend

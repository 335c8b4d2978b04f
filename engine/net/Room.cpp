#include "engine/net/Room.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/net/Network.h"

// What the game asks of the room service. What comes from there is in RoomMessages.cpp.
namespace engine {

namespace {

constexpr auto ServiceAddress = "server://rooms";
constexpr double ClockInterval = 1;

// Whether something that happens `perSecond` times a second is due. If so, `next` becomes its next time.
bool TakeTurn(double& next, double now, float perSecond) {
  if (now < next) return false;
  const double interval = 1 / static_cast<double>(std::max(perSecond, 0.1f));
  next = std::max(next + interval, now);
  return true;
}

}  // namespace

Room& Room::Current() { return Network::Current().room; }

bool Room::Connect(std::string version) {
  if (m_state != State::Offline) return m_state != State::Connecting;
  m_state = State::Connecting;
  m_link = Link::Open(ServiceAddress);
  Say(MakePacket(Op::Hello, std::move(version)));
  Flush();
  return true;
}

void Room::Disconnect() {
  Flush();
  GoOffline();
}

bool Room::Create(std::string name, RoomSettings settings) {
  return Enter(Enter::Create, std::move(name), std::move(settings));
}
bool Room::Join(std::string name) { return Enter(Enter::Join, std::move(name), {}); }
bool Room::JoinOrCreate(std::string name, RoomSettings settings) {
  return Enter(Enter::JoinOrCreate, std::move(name), std::move(settings));
}
bool Room::JoinRandom(Properties wanted, int most) {
  return Enter(Enter::Random, {}, {.most = most, .properties = std::move(wanted)});
}

bool Room::Enter(engine::Enter how, std::string name, RoomSettings settings) {
  if (m_state != State::Lounge) return false;
  m_state = State::Entering;
  Say(MakePacket(Op::Enter, static_cast<std::uint8_t>(how), std::move(name),
                 static_cast<std::uint8_t>(std::clamp(settings.most, 0, 255)), settings.open, settings.visible,
                 NestProperties(settings.properties), m_me.name, NestProperties(m_me.properties)));
  return true;
}

bool Room::Leave() {
  if (m_state != State::Inside) return false;
  GiveLevelUp();
  Say(MakePacket(Op::Leave));
  m_state = State::Leaving;
  return true;
}

void Room::SetProperties(Properties changed) {
  if (m_state != State::Inside) return;
  Change(m_settings.properties, changed);
  SaySettings(std::move(changed));
}

void Room::SetOpen(bool open) {
  if (m_state != State::Inside) return;
  m_settings.open = open;
  SaySettings({});
}

void Room::SetVisible(bool visible) {
  if (m_state != State::Inside) return;
  m_settings.visible = visible;
  SaySettings({});
}

void Room::SaySettings(Properties changed) {
  Say(MakePacket(Op::Room, NestProperties(changed), m_settings.open, m_settings.visible));
}

void Room::SetMyName(std::string name) {
  m_me.name = std::move(name);
  SayMyChange({});
}

void Room::SetMyProperties(Properties changed) {
  Change(m_me.properties, changed);
  SayMyChange(std::move(changed));
}

void Room::ClearMyProperties() {
  Properties none;
  for (const auto& [key, value] : m_me.properties) none[key] = std::monostate{};
  SetMyProperties(std::move(none));
}

void Room::SayMyChange(Properties changed) {
  if (m_state != State::Inside) return;
  Say(MakePacket(Op::Player, m_me.name, NestProperties(changed)));
  m_haveIChanged = true;
}

std::vector<Ref<RoomPlayer>> Room::Players() {
  std::vector<Ref<RoomPlayer>> players;
  if (m_state != State::Inside) return players;
  for (const auto& [actor, player] : m_others) players.push_back(player.get());
  const auto isBeforeMe = [&](const Ref<RoomPlayer>& player) { return player->actor < m_me.actor; };
  players.insert(std::ranges::find_if_not(players, isBeforeMe), m_me);
  return players;
}

Ref<RoomPlayer> Room::Player(Actor actor) {
  if (m_state != State::Inside) return nullptr;
  if (actor == m_me.actor) return m_me;
  const auto found = m_others.find(actor);
  return found == m_others.end() ? nullptr : found->second.get();
}

void Room::SetMaster(RoomPlayer& player) {
  if (!IsMaster()) return;
  Say(MakePacket(Op::Master, player.actor));
  m_master = player.actor;  // at once: from now on others ignore what I do as the master
}

void Room::Raise(std::uint8_t code, To to, NetValues content, std::int32_t about) {
  if (m_state != State::Inside) return;
  const bool isForMe = to == To::All || to == To::AllKept;
  const bool isOnlyForMe = (to == To::Master || to == To::Controller) && IsMaster();
  if (!isOnlyForMe) {
    Say(MakePacket(Op::Event, about, static_cast<std::uint8_t>(to), Actor{}, code, Nest(content)));
  }
  if (isForMe || isOnlyForMe) Raised.Raise(code, content, {m_me.actor, Time(), IsMaster(), IsMaster()});
}

void Room::ForgetEvents(std::int32_t about) { Say(MakePacket(Op::Forget, about)); }

void Room::Say(std::string packet, Channel channel) {
  if (!m_link) return;
  if (packet.size() > LargestPacket)
    return Log::Error("A packet of " + std::to_string(packet.size()) + " bytes isn't sent");
  m_waiting.push_back({channel, std::move(packet)});
}

void Room::Flush() {
  if (!m_link) return;
  for (Packet& packet : std::exchange(m_waiting, {})) {
    traffic.sent += packet.bytes.size();
    m_link->Send(std::move(packet));
  }
  m_link->Flush();
}

void Room::Send() {
  if (!m_link) return;
  const double now = Clock::RealNow();
  if (m_state > State::Connecting && TakeTurn(m_nextClock, now, 1 / ClockInterval)) {
    Say(MakePacket(Op::Clock, now), Channel::Newest);
  }
  bool isDue = TakeTurn(m_nextPackets, now, packetsPerSecond);
  if (m_state == State::Inside && TakeTurn(m_nextStates, now, statesPerSecond)) {
    const StatePacket states = Network::Current().objects.CollectStates();
    if (!states.objects.empty()) {
      const Bytes bytes = WriteStates(states);
      Say(static_cast<char>(Op::State) + std::string(bytes.begin(), bytes.end()), Channel::Newest);
      isDue = true;
    }
  }
  if (isDue) Flush();
}

}  // namespace engine

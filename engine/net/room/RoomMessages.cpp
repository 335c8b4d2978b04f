#include <utility>

#include "engine/core/Engine.h"
#include "engine/core/Guard.h"
#include "engine/core/Log.h"
#include "engine/net/Network.h"
#include "engine/net/Room.h"

// What comes from the room service.
namespace engine {

namespace {

// Numbers of the game's DisconnectCause, where 1039 is InternalReceiveException, and 1040 DisconnectByClientTimeout.
constexpr int ExceptionOnConnect = 1023, Exception = 1039, TimeoutDisconnect = 1040;

bool IsState(std::string_view packet) { return packet.starts_with(static_cast<char>(Op::State)); }

}  // namespace

void Room::Receive() {
  m_former.clear();
  if (!m_link) return;
  m_clock.Step(Clock::RealNow());
  if (std::exchange(m_haveIChanged, false)) RaiseGuarded(PlayerChanged, m_me);
  Collect();
  const bool hasToStart = std::exchange(m_isLevelNew, IsLevelLoading());
  while (!m_arrived.empty() && !hasToStart && !IsLevelLoading()) {
    const std::string packet = std::move(m_arrived.front());
    m_arrived.pop_front();
    Take(packet);
  }
  CheckLink();
}

// Reads the server's clock at once. All other packets wait their turn in m_arrived, longer while a level loads. States
// that come during a load are dropped: newer ones follow. The order matters: if new health overtook the hit that caused
// it, that hit would count twice.
void Room::Collect() {
  while (m_link) {
    auto packet = m_link->Receive();
    if (!packet) return;
    traffic.received += packet->bytes.size();
    const std::string_view bytes = packet->bytes;
    if (bytes.starts_with(static_cast<char>(Op::Clock))) {
      const auto values = ReadValues(bytes.substr(1));
      const auto clock = values ? Match<double, double>(*values) : std::nullopt;
      if (clock) m_clock.Heard(std::get<0>(*clock), Clock::RealNow(), std::get<1>(*clock));
    } else if (!IsState(bytes) || (m_state == State::Inside && !IsLevelLoading())) {
      m_arrived.push_back(std::move(packet->bytes));
    }
  }
}

void Room::TakeStates(std::string_view body) {
  if (m_state != State::Inside) return;
  ByteReader reader(body);
  const Actor sender{static_cast<std::int32_t>(reader.GetCount())};
  Network::Current().objects.TakeStates(sender, reader.Take(reader.Left()));
}

void Room::CheckLink() {
  if (!m_link || m_link->Now() < Link::State::Ended) return;
  const bool wasConnecting = m_state == State::Connecting;
  const bool isBroken = m_link->Now() == Link::State::Broken;
  GoOffline();
  if (wasConnecting) {
    RaiseGuarded(ConnectFailed, ExceptionOnConnect);
  } else {
    RaiseGuarded(Lost, isBroken ? Exception : TimeoutDisconnect);
  }
}

void Room::GoOffline() {
  m_link.reset();
  m_arrived.clear();
  m_waiting.clear();
  ForgetRoom();
  m_state = State::Offline;
}

void Room::ForgetRoom() {
  GiveLevelUp();
  m_name.clear();
  m_settings = {};
  m_master = {};
  for (auto& [actor, player] : std::exchange(m_others, {})) {
    player->Forget();
    m_former.push_back(std::move(player));
  }
  m_haveIChanged = false;
}

void Room::Take(const std::string& packet) {
  if (IsState(packet)) return TakeStates(std::string_view(packet).substr(1));
  const auto values = packet.empty() ? std::nullopt : ReadValues(std::string_view(packet).substr(1));
  if (!values) {
    Log::Warning("The room service sent a packet that can't be read");
    GoOffline();
    return RaiseGuarded(Lost, Exception);
  }
  const auto op = static_cast<Op>(packet.front());
  switch (op) {
    case Op::Welcome: return TakeWelcome(*values);
    case Op::Refused: return TakeRefusal(*values);
    case Op::Entered: return TakeEntered(*values);
    case Op::Player: return TakePlayer(*values);
    case Op::Leave:
      if (m_state != State::Leaving) return;
      ForgetRoom();
      m_state = State::Lounge;
      return RaiseGuarded(CameToLounge);
    case Op::Master: return TakeMaster(*values);
    case Op::Gone: return TakeGone(*values);
    default:
      if (m_state == State::Inside) TakeFromRoom(op, *values);
  }
}

// Takes packets that players have sent to each other. The server has stamped each: who sent it, when, and whether
// as controller or master.
void Room::TakeFromRoom(Op op, const NetValues& values) {
  const auto stamp =
      values.size() < 3 ? std::nullopt : Match<Actor, double, std::uint8_t>({values.begin(), values.begin() + 3});
  if (!stamp) return Log::Warning("The room service sent a packet without a stamp");
  const auto& [actor, time, rights] = *stamp;
  const Caller sender{actor, time, (rights & Stamp::Controller) != 0, (rights & Stamp::Master) != 0};
  const NetValues content(values.begin() + 3, values.end());
  NetObjects& objects = Network::Current().objects;
  switch (op) {
    case Op::Room: return TakeSettings(content);
    case Op::Event: return TakeEvent(content, sender);
    case Op::Spawn: return objects.TakeSpawn(content, sender);
    case Op::Destroy: return objects.TakeDestroy(content);
    case Op::Owner: return objects.TakeOwner(content);
    case Op::Call: return objects.TakeCall(content, sender);
    default: return;
  }
}

void Room::TakeWelcome(const NetValues& values) {
  const auto welcome = Match<std::string, double>(values);
  if (!welcome || m_state != State::Connecting) return;
  m_me.userId = std::get<0>(*welcome);
  m_clock.Start(Clock::RealNow(), std::get<1>(*welcome));
  m_state = State::Lounge;
  RaiseGuarded(Connected);
  if (m_state == State::Lounge) RaiseGuarded(CameToLounge);
}

void Room::TakeRefusal(const NetValues& values) {
  const auto refusal = Match<std::uint8_t, std::string>(values);
  if (!refusal || m_state != State::Entering) return;
  ForgetRoom();
  m_state = State::Lounge;
  const auto how = static_cast<engine::Enter>(std::get<0>(*refusal));
  Log::Info("The room can't be entered: " + std::get<1>(*refusal));
  RaiseGuarded(how == Enter::Create ? CreateFailed : how == Enter::Random ? RandomJoinFailed : JoinFailed);
}

void Room::TakeEntered(const NetValues& values) {
  const auto entered = Match<std::string, Actor, Actor, std::uint8_t, bool, bool, Bytes>(values);
  const auto properties = entered ? UnnestProperties(std::get<6>(*entered)) : std::nullopt;
  if (!properties || m_state != State::Entering) return;
  std::uint8_t most = 0;
  std::tie(m_name, m_me.actor, m_master, most, m_settings.open, m_settings.visible, std::ignore) = *entered;
  m_settings.most = most;
  m_settings.properties = *properties;
  m_state = State::Inside;
  Network::Current().objects.EnterRoom();
  RaiseGuarded(Entered);
}

void Room::TakePlayer(const NetValues& values) {
  const auto news = Match<Actor, std::string, std::string, Bytes>(values);
  const auto properties = news ? UnnestProperties(std::get<3>(*news)) : std::nullopt;
  if (!properties || (m_state != State::Entering && m_state != State::Inside)) return;
  const auto& [actor, userId, name, packed] = *news;
  if (userId == m_me.userId) return;
  auto& player = m_others[actor];
  const bool isNew = !player;
  if (isNew) player = std::make_unique<RoomPlayer>();
  player->actor = actor;
  player->userId = userId;
  player->name = name;
  Change(player->properties, *properties);
  if (m_state == State::Inside) RaiseGuarded(isNew ? PlayerEntered : PlayerChanged, *player);
}

void Room::TakeMaster(const NetValues& values) {
  const auto master = Match<Actor>(values);
  if (!master || m_state != State::Inside) return;
  m_master = std::get<0>(*master);
  if (const auto player = Master()) RaiseGuarded(MasterSwitched, *player);
}

void Room::TakeGone(const NetValues& values) {
  const auto gone = Match<Actor>(values);
  if (!gone || m_state != State::Inside) return;
  // The player leaves the list before PlayerLeft is raised: so listeners who call Players() get only those who are
  // still here.
  const auto player = m_others.extract(std::get<0>(*gone));
  if (!player.empty()) RaiseGuarded(PlayerLeft, *player.mapped());
}

void Room::TakeSettings(const NetValues& values) {
  const auto change = Match<Bytes, bool, bool>(values);
  const auto properties = change ? UnnestProperties(std::get<0>(*change)) : std::nullopt;
  if (!properties) return;
  std::tie(std::ignore, m_settings.open, m_settings.visible) = *change;
  Change(m_settings.properties, *properties);
}

void Room::TakeEvent(const NetValues& values, const Caller& sender) {
  const auto event = Match<std::int32_t, std::uint8_t, Actor, std::uint8_t, Bytes>(values);
  const auto content = event ? Unnest(std::get<4>(*event)) : std::nullopt;
  if (!content)
    return Log::Warning("Player " + std::to_string(sender.player.number) + " sent an event that can't be read");
  RaiseGuarded(Raised, std::get<3>(*event), *content, sender);
}

std::shared_ptr<SceneLoad> Room::LoadLevel(std::string_view scene) {
  const auto load = Scenes::LoadAsync(std::string(scene));
  m_level = load;
  RaiseGuarded(LevelLoading, load);
  if (load && IsMaster()) SetProperties({{LevelProperty, std::string(scene)}});
  return load;
}

void Room::GiveLevelUp() {
  if (const auto load = m_level.lock()) load->isGivenUp = true;
  m_level.reset();
}

// False also if the load is gone: nobody keeps one that has failed or was given up.
bool Room::IsLevelLoading() const {
  const auto load = m_level.lock();
  return load && !load->done;
}

}  // namespace engine

// ./bench guests [MODE [SECONDS]]: can a stranger harm a player? Strangers come to a player in the lobby or in a
// battle, one after the other. Some are guests, some lead the room, and some already wait in a battle's room when the
// player comes. They say whatever clients can say to each other, in the right form but with absurd content, and repeat
// what they and others have said. Fails if that harms the player or shows something impossible, and tells what it was.
//     ./bench guests               in the lobby, until it is interrupted
//     ./bench guests TeamCAC 60    in battles of that mode, for a minute
#include <chrono>
#include <cstdio>
#include <cstring>
#include <limits>
#include <map>
#include <random>

#include "engine/testing/Fuzz.h"
#include "game/abilities/BuffData.h"
#include "game/abilities/minefield/MinefieldData.h"
#include "game/foundation/events/PhotonEventsManager.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/player/records/PlayerData.h"
#include "game/session/room/NetworkObjectPool.h"
#include "tests/Harm.h"
#include "tests/OtherContent.h"
#include "tests/TestGame.h"
#include "tests/TestRoom.h"

namespace game {

namespace {

constexpr const char* Templates[] = {"PlayerRepresent",
                                     "BotRepresent",
                                     "BattleModeController",
                                     "LobbyPlayer",
                                     "Abilities/Objects/Grenade",
                                     "Abilities/Objects/Dome",
                                     "Abilities/Objects/Minefield",
                                     "Abilities/Objects/Pistol",
                                     "Abilities/Objects/Shell",
                                     "Abilities/Objects/Radar",
                                     "Abilities/Objects/Marker"};
constexpr const char* Pooled[] = {"Hit", "Pickup", "BattleCharacter", "Explosion"};

// Values of all kinds, as far from what the game expects as they may be.
class Words {
 public:
  Words(FuzzInput& input, int actor) : m_input(input), m_actor(actor) {}

  template <class T, std::size_t Count> const T& OneOf(const T (&choice)[Count]) const {
    return choice[m_input.Below(static_cast<int>(Count))];
  }
  float Number() const {
    constexpr float Numbers[] = {0, 1, -1, 0.5f, 90, 1000, 1e5f, -1e9f, 1e19f, 3e38f, -3e38f, 1e-40f};
    return OneOf(Numbers);
  }
  Vec3 Place() const {
    const auto hub = FindController<IBattleSceneController>();
    if (hub && hub->MyPlayer() && m_input.Below(2) == 0) return hub->MyPlayer()->PlayerTransform->Position();
    const float x = Number(), y = Number();
    return {x, y, Number()};
  }
  std::int32_t Id() const {
    std::vector<std::int32_t> ids;
    for (const auto& object : Scenes::FindAll<NetObject>(Which::All)) ids.push_back(object->netId);
    for (const auto& pickup : Scenes::FindAll<StuffController>())
      ids.push_back(NetworkObjectPool::Instance()->GetData(pickup->Object())->Id);
    return ids.empty() ? 0 : ids[static_cast<std::size_t>(m_input.Below(256)) % ids.size()];
  }
  std::int32_t OwnId() const { return m_actor * IdsPerActor + 1 + m_input.Below(99); }
  Bytes SomeBytes() const {
    const std::string bytes = m_input.Text(static_cast<std::size_t>(m_input.Below(64)));
    return {bytes.begin(), bytes.end()};
  }

  // What InitRPC tells of a new player: the data of the local player, but with empty hands.
  Bytes Beginning() const {
    const auto hub = FindController<IBattleSceneController>();
    const Ref<PlayerModel> me = hub ? hub->MyPlayer() : nullptr;
    if (!me || !me->Controller) return SomeBytes();
    PlayerInitializationData data = me->Controller->PlayerInitializationData();
    data.UserId = data.sUserId = "10002";
    data.Team = m_input.Below(2) == 1 ? "red" : "blue";
    data.Weapons.MainWeapons.clear();
    data.Weapons.MeleeWeapon.ResourceName.clear(), data.Weapons.ActiveAbility.Id.clear();
    return data.Serialize();
  }

  NetValue operator()(std::monostate) const { return {}; }
  NetValue operator()(bool) const { return m_input.Below(2) == 1; }
  NetValue operator()(std::uint8_t) const { return static_cast<std::uint8_t>(m_input.Below(9)); }
  NetValue operator()(std::int16_t) const {
    constexpr std::int16_t Numbers[] = {0, 1, 2, 10, 100, 200, 32767, -1, -32768};
    return OneOf(Numbers);
  }
  NetValue operator()(std::int32_t) const {
    const int kind = m_input.Below(4);
    return kind == 0 ? Id() : kind == 1 ? OwnId() : kind == 2 ? m_actor : m_input.Below(9) - 1;
  }
  NetValue operator()(float) const { return Number(); }
  NetValue operator()(double) const { return double{Number()}; }
  NetValue operator()(const std::string&) const {
    const int kind = m_input.Below(4);
    return kind == 0   ? std::string(static_cast<std::size_t>(m_input.Below(256) * 99), 'W')
           : kind == 1 ? std::string(OneOf(Templates))
                       : std::string(OneOf(Pooled));
  }
  NetValue operator()(const Bytes&) const { return SomeBytes(); }
  NetValue operator()(const std::vector<std::int32_t>&) const {
    if (m_input.Below(3) == 0) return std::vector{Id(), m_input.Below(9), -2147483647};
    std::vector<std::int32_t> ids(std::size_t{1} << m_input.Below(16));
    for (int last = OwnId(); std::int32_t & id : ids) id = last++;
    return ids;
  }
  NetValue operator()(Vec3) const { return Place(); }
  NetValue operator()(Quat) const { return Quat(1, 0, 0, 0); }
  NetValue operator()(const std::vector<Vec3>&) const { return std::vector{Place(), Place()}; }
  NetValue operator()(const std::vector<Quat>&) const { return std::vector{Quat(1, 0, 0, 0)}; }
  NetValue operator()(Actor) const { return Actor{m_input.Below(2) == 0 ? m_actor : m_input.Below(4)}; }

  NetValues Like(const NetValues& kinds) const {
    NetValues values;
    for (const NetValue& kind : kinds) values.push_back(std::visit(*this, kind));
    return values;
  }

  // Arguments of the types that the call takes. Where it takes a record packed into bytes, these hold a whole record.
  NetValues ArgumentsOf(const CallKind& call) const {
    if (call.name == "InitRPC") return {Beginning()};
    if (call.name == "KillPlayerRPC") return {Kill()};
    if (call.name == "InitMinefield") return {Minefield()};
    NetValues arguments = Like(call.arguments);
    if (call.name == "AddBuff")
      arguments.back() =
          BuffData{.IsReplaced = true, .TimeActive = 60, .TickTime = 0.1f, .HealingTickMod = Number()}.Serialize();
    return arguments;
  }

 private:
  Bytes Kill() const {
    const PlayerKilledData kill{.KillerId = Id(),
                                .VictimId = m_input.Below(2) == 0 ? m_actor * IdsPerActor + 1 : Id(),
                                .AttackInfo = static_cast<std::uint8_t>(m_input.Below(256)),
                                .HpFromMax = m_input.Below(256) * 99999,
                                .KillData = {.direction = Place()},
                                .Assistants = {{Id(), static_cast<std::uint8_t>(m_input.Below(256))}}};
    return kill.Serialize();
  }
  Bytes Minefield() const {
    return MinefieldData{.OwnerId = m_actor,
                         .ActivationTime = Number(),
                         .ActivationRadius = Number(),
                         .DestructionTime = 1e9f,
                         .Damage = m_input.Below(256) * 99,
                         .Health = 100,
                         .MinePositions = {Place(), Place()}}
        .Serialize();
  }

  FuzzInput& m_input;
  const int m_actor;
};

// Another player in the room, who says random things.
class Stranger {
 public:
  Stranger(FuzzInput& input, int actor, bool isInLobby, std::string room = Room::Current().Name())
      : m_input(input), m_words(input, actor), m_id(actor * IdsPerActor + 1), m_parts(isInLobby ? 1 : 6) {
    m_peer.Enter(Enter::JoinOrCreate, std::move(room), "Eve");
    Spawn(isInLobby ? "LobbyPlayer" : "PlayerRepresent");
    if (!isInLobby) Call(m_id, To::AllKept, "InitRPC", {m_words.Beginning()});
  }

  void Speak() {
    switch (m_input.Below(10)) {
      case 0:
      case 1:
      case 2: {
        const std::vector<CallKind>& calls = CallKind::Answered();
        const CallKind& call = calls[static_cast<std::size_t>(m_input.Below(256)) % calls.size()];
        const To to{static_cast<std::uint8_t>(m_input.Below(8))};
        return Call(m_input.Below(2) == 0 ? m_id : m_words.Id(), to, call.name, m_words.ArgumentsOf(call));
      }
      case 3:
      case 4: {
        const auto& events = PhotonEventsManager::Known();
        const auto& [code, event] = *std::next(events.begin(), m_input.Below(static_cast<int>(events.size())));
        return Say(MakePacket(Op::Event, 0, std::uint8_t{0}, Actor{}, code, Pack(m_words.Like(event.content))));
      }
      case 5: return m_peer.SayState(m_id, State());
      case 6: return Spawn(m_words.OneOf(Templates));
      case 7: return Repeat();
      case 8: return Rename();
      default: return Rule();
    }
  }

  void Leave() { m_peer.Leave(); }

  std::string said;  // all that the stranger said in this visit, a line each

 private:
  void Say(std::string packet) {
    constexpr std::size_t Longest = 150;
    said += PacketText(packet).substr(0, Longest) + "\n";
    m_spoken.push_back(packet);
    m_peer.SayBytes(std::move(packet));
  }
  // Says once more what the stranger has said, or heard somebody say.
  void Repeat() {
    while (const auto packet = m_peer.Receive()) {
      const auto op = static_cast<Op>(packet->bytes.front());
      if (op != Op::Event && op != Op::Spawn && op != Op::Call && op != Op::Destroy) continue;
      const auto values = ReadValues(std::string_view(packet->bytes).substr(1));
      std::string again = packet->bytes.substr(0, 1);
      Write({values->begin() + 3, values->end()}, again);  // without the server's stamp
      m_spoken.push_back(again);
    }
    Say(m_spoken[static_cast<std::size_t>(m_input.Below(256)) % m_spoken.size()]);
  }
  void Rename() {
    const std::string name(static_cast<std::size_t>(m_input.Below(256) * 60), m_input.Below(2) == 0 ? 'W' : '\n');
    Say(MakePacket(Op::Player, name, NestProperties({{"team", m_words(std::uint8_t())}, {name, true}})));
  }
  // Packs the values. Now and then a NaN overwrites some of the bytes.
  Bytes Pack(const NetValues& values) {
    Bytes bytes = Nest(values);
    constexpr float None = std::numeric_limits<float>::quiet_NaN();
    if (bytes.size() > sizeof None && m_input.Below(16) == 0)
      std::memcpy(&bytes[static_cast<std::size_t>(m_input.Below(256)) % (bytes.size() - sizeof None)], &None,
                  sizeof None);
    return bytes;
  }
  void Call(int id, To to, std::string_view name, const NetValues& arguments) {
    Say(MakePacket(Op::Call, id, static_cast<std::uint8_t>(to), Actor{}, std::string(name), Pack(arguments)));
  }
  void Spawn(const char* name) {
    const PlayerCreationData creation{.IsPlayer = true, .BaseBodyType = BodyType::HumanFemale};
    const NetValues data =
        m_input.Below(2) == 0 ? NetValues{creation.Serialize()} : m_words.Like({0.0f, 0.0f, 0.0f, false});
    const std::vector<std::int32_t> ids{m_id + m_spawned++};
    const auto owned = static_cast<std::uint8_t>(m_spawned > 1 && m_input.Below(4) == 0 ? 1 + m_input.Below(2) : 0);
    Say(MakePacket(Op::Spawn, ids, owned, std::string(name), m_words.Place(), Quat(1, 0, 0, 0), Nest(data)));
  }
  // Destroys objects, takes them over or changes the room's scene, allowed or not.
  void Rule() {
    constexpr const char* Levels[] = {"bootstrap", "Winners_Scene", "LobbyScene_Network_Scene", "NoSuchScene"};
    switch (m_input.Below(4)) {
      case 0: return Say(MakePacket(Op::Destroy, m_words.Id()));
      case 1: return Say(MakePacket(Op::Owner, m_words.Id(), Actor{m_input.Below(2) * m_id / IdsPerActor}));
      case 2: return TakePooled();
      default:
        return Say(MakePacket(Op::Room, NestProperties({{"level", std::string(m_words.OneOf(Levels))}}), true, true));
    }
  }
  // Takes over a pooled object by the rules, and then throws it from anywhere.
  void TakePooled() {
    const std::int32_t id = m_words.Id();
    const Ref<NetObject> object = NetObject::Find(id);
    if (!object || !object->IsForWhoNeedsIt()) return;
    const Actor me{m_id / IdsPerActor};
    const Vec3 from = m_words.Place();
    Say(MakePacket(Op::Owner, id, me));
    Say(MakePacket(Op::Event, id, std::uint8_t{5}, Actor{}, PhotonEventsCode::ReserveNetworkObject::Code,
                   Pack({"Abilities/Objects/" + object->Object().name, id, me, from, Quat(1, 0, 0, 0), me})));
    Call(id, To::All, "Throw", {from.x, from.y, from.z, m_words.Number(), m_words.Number(), m_words.Number()});
  }
  std::vector<Bytes> State() const {
    ByteWriter pose;
    const float none = m_input.Below(8) == 0 ? std::numeric_limits<float>::infinity() : 0;
    pose.Put(true), pose.Put(m_words.Place() + none), pose.Put(m_words.Number());
    for (int i = 0; i < 4; ++i) pose.Put(static_cast<std::int16_t>(m_input.Below(256) * 257));
    pose.Put(m_input.Below(2) == 1);
    std::vector<Bytes> state{pose.Written()};
    for (int i = 1; i < m_parts; ++i) state.push_back(m_words.SomeBytes());
    return state;
  }

  FuzzInput& m_input;
  const Words m_words;
  const int m_id, m_parts;
  int m_spawned = 0;
  std::vector<std::string> m_spoken;  // packets
  TestPeer m_peer;
};

std::string LastLines(const std::string& text) {
  constexpr int Most = 20;
  std::size_t start = text.size();
  for (int line = 0; line <= Most && start != text.npos && start > 0; ++line) start = text.rfind('\n', start - 1);
  return text.substr(start == text.npos ? 0 : start);
}

class Battlefield {
 public:
  explicit Battlefield(std::string mode) : m_mode(std::move(mode)) {
    constexpr int Longest = 3500;  // seconds; clients accept no battle of more than an hour
    m_game.StartWithServers({.content = ShortBattles(m_data.Path(), Longest), .countdown = 0});
    m_game.watcher.Noticed += [this](const std::string& fault) {
      if (fault.find("hangs in the air") == fault.npos) m_seen += fault;  // strangers may hold their things anywhere
    };
  }

  // Returns what the stranger did to the local player; empty: nothing.
  std::string Visit(FuzzInput input, bool asHost) {
    if (std::exchange(m_isSpoilt, false) || !IsThere()) Come();
    Stranger stranger(input, ++m_lastActor, m_mode.empty());
    Harm harm(m_game.scene, stranger.said);
    harm.Frames(20);
    const Ref<RoomPlayer> guest = Room::Current().Player({m_lastActor});
    if (!guest) harm.Tell("nobody came");
    if (asHost && guest) {
      harm.isHosts = true;
      Room::Current().SetMaster(*guest);
    }
    while (!input.IsEmpty()) input.Below(4) == 0 ? harm.Frames(1) : stranger.Speak();
    harm.Frames(30);
    stranger.Leave();
    harm.Frames(10);
    if (Room::Current().Now() != Room::State::Inside) harm.Tell("he was thrown out");
    m_isSpoilt = asHost;
    return Told(harm);
  }

  // Like Visit, but the stranger already waits in a battle's room as the local player comes.
  std::string BeAwaited(FuzzInput input) {
    GoToLobby();
    const GameModeType mode = EnumValue<GameModeType>(m_mode).value();
    const std::string room = "trap " + std::to_string(++m_traps);
    Stranger stranger(input, 1, /*isInLobby=*/false, room);
    Harm harm(m_game.scene, stranger.said);
    while (!input.IsEmpty()) input.Below(16) == 0 ? harm.Frames(1) : stranger.Speak();
    Broadcaster::Raise(MatchInvite{{.RoomID = room,
                                    .GameMode = m_mode,
                                    .SceneName = FindScene(mode),
                                    .UsersTeam = {{Profile().Id(), "red"}},
                                    .GameModeType = mode}});
    harm.Frames(300);
    stranger.Leave();
    harm.Frames(1200);
    if (!IsBattleRunning()) harm.Tell("there is no battle without the one who made the room");
    m_isSpoilt = true;
    return Told(harm);
  }

  std::string said;  // the end of what the last stranger said before doing harm

 private:
  std::string Told(Harm& harm) {
    const std::string errors = m_game.scene.Errors();
    if (const auto thrown = errors.find("Exception: "); thrown != errors.npos)
      harm.Tell(errors.substr(thrown, errors.find('\n', thrown) - thrown));
    if (!m_seen.empty()) harm.Tell(std::exchange(m_seen, {}));
    m_isSpoilt |= !harm.found.empty();
    said = LastLines(harm.toldBefore);
    return harm.found;
  }
  bool IsThere() {
    constexpr float LongestVisit = 300;  // seconds
    if (m_mode.empty()) return m_game.IsIn(RoomType::Lobby);
    return IsBattleRunning() && FindController<IBattleModeController>()->TimeToEnd() > LongestVisit;
  }
  void GoToLobby() {
    const auto isInLobby = [this] { return m_game.IsIn(RoomType::Lobby); };
    if (Room::Current().Now() == Room::State::Inside) m_game.Connection().StartJoinLobbyRoom(), m_game.scene.Frames(2);
    if (!m_game.scene.RunUntil(isInLobby, 60)) throw std::runtime_error("there is no way to the lobby");
  }
  void Come() {
    GoToLobby();
    m_lastActor = Room::Current().Me().actor.number;
    if (m_mode.empty()) return;
    Matches().TryStartCustom(FindScene(EnumValue<GameModeType>(m_mode).value()), m_mode, /*enableBot=*/false);
    if (!m_game.scene.RunUntil(IsBattleRunning, 60)) throw std::runtime_error("there is no battle");
    m_game.scene.Run(5);  // until players can be hurt
    m_lastActor = Room::Current().Me().actor.number;
  }

  const std::string m_mode;  // empty: the lobby
  const TemporaryFolder m_data;
  TestGame m_game;
  int m_lastActor = 0, m_traps = 0;
  bool m_isSpoilt = true;  // the next stranger needs another lobby or battle
  std::string m_seen;      // impossible things that the player saw in this visit
};

}  // namespace
}  // namespace game

int main(int count, char** words) {
  using Clock = std::chrono::steady_clock;
  const double seconds = count > 2 ? std::stod(words[2]) : 1e9;
  const unsigned first = count > 3 ? static_cast<unsigned>(std::stoul(words[3])) : 0;
  // Visits have numbers: the same number brings the same visit on every machine.
  const unsigned last = count > 4 ? static_cast<unsigned>(std::stoul(words[4])) : ~0u;
  const bool isBattle = count > 1 && words[1] != std::string("Lobby");
  game::Battlefield place(isBattle ? words[1] : "");
  std::map<std::string, int> harms;
  unsigned visit = first;
  for (const auto start = Clock::now();
       visit <= last && std::chrono::duration<double>(Clock::now() - start).count() < seconds; ++visit) {
    std::mt19937 random(visit);
    std::vector<std::uint8_t> bytes(50 + random() % 1500);
    std::ranges::generate(bytes, [&] { return static_cast<std::uint8_t>(random()); });
    const bool isAwaited = visit % 8 == 5 && isBattle, asHost = visit % 4 == 3;
    const engine::FuzzInput input(bytes);
    const std::string harm = isAwaited ? place.BeAwaited(input) : place.Visit(input, asHost);
    if (harm.empty() || ++harms[harm] > 1) continue;
    const char* kind = isAwaited ? "who was there before" : asHost ? "a host" : "a guest";
    std::printf("Visit %u, %s: %s\n%s\n", visit, kind, harm.c_str(), place.said.c_str());
    std::fflush(stdout);
  }
  std::printf("%u visits\n", visit - first);
  for (const auto& [harm, times] : harms) std::printf("%5d: %s\n", times, harm.c_str());
  return harms.empty() ? 0 : 1;
}

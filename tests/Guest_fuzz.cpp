// The whole game stands in the lobby or in a battle, and another player comes whose packets the fuzzer writes: in the right
// form, from who may send them, with finite and yet absurd values.
//
//   ./bench guests               in the lobby
//   ./bench guests TeamCAC       in a battle of that mode
#include "engine/testing/Fuzz.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/player/records/PlayerData.h"
#include "tests/ShortBattles.h"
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

float Number(FuzzInput& input) {
  constexpr float Numbers[] = {0, 1, -1, 0.5f, 90, 1e5f, -1e9f, 1e19f, 3e38f, -3e38f, 1e-40f};
  return Numbers[input.Below(std::size(Numbers))];
}
Vec3 Vector(FuzzInput& input) {
  const float x = Number(input), y = Number(input);
  return {x, y, Number(input)};
}
Bytes SomeBytes(FuzzInput& input) {
  const std::string bytes = input.Text(static_cast<std::size_t>(input.Below(64)));
  return {bytes.begin(), bytes.end()};
}
std::int32_t Id(FuzzInput& input) {
  const auto objects = Scenes::FindAll<NetObject>();
  return objects.empty() ? 0 : objects[static_cast<std::size_t>(input.Below(256)) % objects.size()]->netId;
}

// As one's own player has told the others.
Bytes Beginning(FuzzInput& input) {
  const auto hub = FindController<IBattleSceneController>();
  const Ref<PlayerModel> me = hub ? hub->MyPlayer() : nullptr;
  if (!me || !me->Controller) return SomeBytes(input);
  PlayerInitializationData data = me->Controller->PlayerInitializationData();
  data.UserId = data.sUserId = "10002";
  data.Team = input.Below(2) == 1 ? "red" : "blue";
  Bytes bytes = data.Serialize();
  if (input.Below(4) == 0) bytes[static_cast<std::size_t>(input.Below(256)) % bytes.size()] ^= 1 << input.Below(8);
  return bytes;
}

Bytes Kill(FuzzInput& input) {
  const PlayerKilledData kill{.KillerId = Id(input),
                              .VictimId = Id(input),
                              .AttackInfo = static_cast<std::uint8_t>(input.Below(256)),
                              .HpFromMax = input.Below(256) * 99999,
                              .KillData = {.direction = Vector(input)},
                              .Assistants = {{Id(input), static_cast<std::uint8_t>(input.Below(256))}}};
  return kill.Serialize();
}

// Another value of its type.
struct Changed {
  NetValue operator()(std::monostate) const { return {}; }
  NetValue operator()(bool) const { return input.Below(2) == 1; }
  NetValue operator()(std::uint8_t) const { return static_cast<std::uint8_t>(input.Below(9)); }
  NetValue operator()(std::int16_t) const {
    return static_cast<std::int16_t>(input.Below(3) == 0 ? input.Below(256) * 257 : input.Below(9));
  }
  NetValue operator()(std::int32_t) const { return input.Below(2) == 1 ? Id(input) : input.Below(9); }
  NetValue operator()(float) const { return Number(input); }
  NetValue operator()(double) const { return double{Number(input)}; }
  NetValue operator()(const std::string&) const {
    return std::string(static_cast<std::size_t>(input.Below(256) * 99), 'W');
  }
  NetValue operator()(const Bytes&) const { return SomeBytes(input); }
  NetValue operator()(const std::vector<std::int32_t>&) const {
    return std::vector{Id(input), input.Below(9), -2147483647};
  }
  NetValue operator()(Vec3) const { return Vector(input); }
  NetValue operator()(Quat) const { return Quat(1, 0, 0, 0); }
  NetValue operator()(const std::vector<Vec3>&) const { return std::vector{Vector(input), Vector(input)}; }
  NetValue operator()(const std::vector<Quat>&) const { return std::vector{Quat(1, 0, 0, 0)}; }
  NetValue operator()(Actor) const { return Actor{input.Below(4)}; }
  FuzzInput& input;
};

NetValues Values(const NetValues& kinds, FuzzInput& input) {
  NetValues values;
  for (const NetValue& kind : kinds) values.push_back(std::visit(Changed{input}, kind));
  return values;
}
NetValues Arguments(const CallKind& call, FuzzInput& input) {
  if (call.name == "InitRPC") return {Beginning(input)};
  if (call.name == "KillPlayerRPC") return {Kill(input)};
  return Values(call.arguments, input);
}
NetValues AnyValues(FuzzInput& input) {
  const NetValues kinds{std::uint8_t{}, std::int16_t{},     0,       false,           0.0f, 0.0, "", Vec3{},
                        Actor{},        std::vector<int>(), Bytes(), std::monostate()};
  NetValues some;
  for (int count = input.Below(6); count > 0; --count)
    some.push_back(kinds[static_cast<std::size_t>(input.Below(int(kinds.size())))]);
  return Values(some, input);
}

std::vector<Bytes> State(int parts, FuzzInput& input) {
  ByteWriter pose;
  pose.Put(true), pose.Put(Vector(input)), pose.Put(Number(input));
  for (int i = 0; i < 4; ++i) pose.Put(static_cast<std::int16_t>(input.Below(256) * 257));
  pose.Put(input.Below(2) == 1);
  std::vector<Bytes> state{pose.Written()};
  for (int i = 1; i < parts; ++i) state.push_back(SomeBytes(input));
  return state;
}

class Place {
 public:
  explicit Place(std::string mode) : m_mode(std::move(mode)) {
    constexpr int Endless = 1'000'000;  // seconds
    m_game.StartWithServers({.content = ShortBattles(m_data.Path(), Endless)});
    Come();
    m_game.scene.Run(1);
  }

  void Visit(FuzzInput& input) {
    if (!IsThere()) Come();
    const int id = ++m_actor * IdsPerActor + 1;
    TestPeer guest;
    guest.Enter(Enter::Join, Room::Current().Name(), "Eve");
    const char* const figure = m_mode.empty() ? "LobbyPlayer" : "PlayerRepresent";
    Spawn(guest, id, input.Below(4) == 0 ? Templates[input.Below(std::size(Templates))] : figure, input);
    int lastId = id;
    while (!input.IsEmpty()) {
      switch (input.Below(6)) {
        case 0:
        case 1: {
          const std::vector<CallKind>& calls = CallKind::Answered();
          const CallKind& call = calls[static_cast<std::size_t>(input.Below(256)) % calls.size()];
          guest.Call(input.Below(2) == 0 ? id : Id(input), To{static_cast<std::uint8_t>(input.Below(8))},
                     std::string(call.name), Arguments(call, input));
          break;
        }
        case 2: {
          const auto& events = PhotonEventsManager::Known();
          const auto& [code, event] = *std::next(events.begin(), input.Below(int(events.size())));
          guest.Say(Op::Event, 0, std::uint8_t{0}, Actor{}, code,
                    Nest(input.Below(4) == 0 ? AnyValues(input) : Values(event.content, input)));
          break;
        }
        case 3: guest.SayState(id, State(m_mode.empty() ? 1 : 6, input)); break;
        case 4: Spawn(guest, ++lastId, Templates[input.Below(std::size(Templates))], input); break;
        default: m_game.scene.Frames();
      }
    }
    m_game.scene.Frames(3);
    guest.Leave();
    m_game.scene.Frames(3);
    const std::string errors = m_game.scene.Errors();  // that something can't be read is one
    if (errors.find("Exception: ") != errors.npos) {
      std::fputs(errors.c_str(), stderr);
      std::abort();
    }
    if (Room::Current().Now() != Room::State::Inside) std::abort();  // nobody throws others out
  }

 private:
  static void Spawn(TestPeer& guest, int id, const char* name, FuzzInput& input) {
    const PlayerCreationData creation{.IsPlayer = true, .BaseBodyType = BodyType::HumanFemale};
    const NetValues data = input.Below(2) == 0 ? NetValues{creation.Serialize()} : AnyValues(input);
    const Vec3 place = input.Below(2) == 0 ? Vec3(0, 1, 0) : Vector(input);
    guest.Say(Op::Spawn, std::vector<std::int32_t>{id}, std::uint8_t{0}, std::string(name), place, Quat(1, 0, 0, 0),
              Nest(data));
  }

  bool IsThere() {
    if (m_mode.empty()) return m_game.IsIn(RoomType::Lobby);
    const auto battle = FindController<IBattleModeController>();
    return battle && battle->IsStartBattle() && !battle->IsEndBattle();
  }
  void Come() {
    const auto isInLobby = [this] { return m_game.IsIn(RoomType::Lobby); };
    if (Room::Current().Now() == Room::State::Inside && !isInLobby()) m_game.Connection().StartJoinLobbyRoom();
    if (!m_game.scene.RunUntil(isInLobby, 60)) std::abort();
    if (m_mode.empty()) return;
    const bool isOnViaduct = m_mode.starts_with("Team") && m_mode != "TeamDeathmatch";
    Matches().TryStartCustom(isOnViaduct ? "BattleScene_Viaduct" : "BattleScene_Foundry", m_mode, true);
    if (!m_game.scene.RunUntil([this] { return IsThere(); }, 60)) std::abort();
  }

  const std::string m_mode;  // none: the lobby
  const TemporaryFolder m_data;
  TestGame m_game;
  int m_actor = 1;
};

std::string mode;

}  // namespace

}  // namespace game

extern "C" int LLVMFuzzerInitialize(int* count, char*** words) {
  if (*count < 2 || (*words)[1][0] == '-') return 0;
  game::mode = (*words)[1];
  std::copy(*words + 2, *words + *count, *words + 1);
  --*count;
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  static game::Place place(game::mode);
  engine::FuzzInput input({data, size});
  place.Visit(input);
  return 0;
}

// The whole game stands in the lobby, and another player comes whose packets the fuzzer writes: in the right form, from
// who may send them, with finite and yet absurd values.
#include "engine/testing/Fuzz.h"
#include "tests/TestGame.h"
#include "tests/TestRoom.h"

namespace game {

namespace {

float Number(FuzzInput& input) {
  constexpr float Numbers[] = {0, 1, -1, 0.5f, 90, 1e5f, -1e9f, 1e19f, 3e38f, -3e38f, 1e-40f};
  return Numbers[input.Below(std::size(Numbers))];
}
Vec3 Vector(FuzzInput& input) {
  const float x = Number(input), y = Number(input);
  return {x, y, Number(input)};
}

NetValue Value(FuzzInput& input) {
  switch (input.Below(9)) {
    case 0: return std::monostate{};
    case 1: return static_cast<std::uint8_t>(input.Below(256));
    case 2: return static_cast<std::int16_t>(input.Below(256) * 257);
    case 3: return input.Below(2) == 1 ? input.Below(9) : -2147483647;
    case 4: return Number(input);
    case 5: return std::string(static_cast<std::size_t>(input.Below(256) * 99), 'W');
    case 6: return Vector(input);
    case 7: return Actor{input.Below(4)};
    default: {
      const std::string bytes = input.Text(static_cast<std::size_t>(input.Below(64)));
      return Bytes(bytes.begin(), bytes.end());
    }
  }
}
NetValues Values(FuzzInput& input) {
  NetValues values;
  for (int count = input.Below(4); count > 0; --count) values.push_back(Value(input));
  return values;
}

std::string State(std::uint32_t number, int id, FuzzInput& input) {
  ByteWriter pose, packet;
  pose.Put(true), pose.Put(Vector(input)), pose.Put(Number(input));
  for (int i = 0; i < 4; ++i) pose.Put(static_cast<std::int16_t>(input.Below(256) * 257));
  pose.Put(input.Below(2) == 1);
  packet.Put(number), packet.Put(id), packet.Put(std::uint8_t{1});
  packet.Put(static_cast<std::uint8_t>(pose.Written().size()));
  for (const std::uint8_t byte : pose.Written()) packet.Put(byte);
  return static_cast<char>(Op::State) + std::string(packet.Written().begin(), packet.Written().end());
}

class Lobby {
 public:
  Lobby() {
    Servers::Set("meta", std::make_shared<backend::MetaServer>(
                             backend::MetaSettings{.content = "build/content", .data = m_data.Path()}));
    Servers::Set("rooms", std::make_shared<backend::RoomServer>());
    m_game.Start();
    if (!m_game.scene.RunUntil([&] { return m_game.IsIn(RoomType::Lobby); }, 60)) std::abort();
    m_game.scene.Run(1);
  }

  void Visit(FuzzInput& input) {
    constexpr const char* Names[] = {"SendSkinConfigurationRPC", "SetAvatar", "AnimateEmotion", "ChangeState"};
    const int id = ++m_actor * IdsPerActor + 1;
    TestPeer guest;
    guest.Enter(Enter::Join, Room::Current().Name(), "Eve");
    guest.Say(Op::Spawn, std::vector<std::int32_t>{id}, std::uint8_t{0}, std::string("LobbyPlayer"), Vector(input),
              Quat(1, 0, 0, 0), Nest(Values(input)));
    for (std::uint32_t number = 1; !input.IsEmpty(); ++number) {
      switch (input.Below(4)) {
        case 0:
          guest.Call(id, To{static_cast<std::uint8_t>(input.Below(8))}, Names[input.Below(4)], Values(input));
          break;
        case 1:
          guest.Say(Op::Event, 0, std::uint8_t{0}, Actor{}, static_cast<std::uint8_t>(input.Below(9)),
                    Nest(Values(input)));
          break;
        case 2: guest.SayBytes(State(number, id, input), Channel::Newest); break;
        default: m_game.scene.Frames();
      }
    }
    m_game.scene.Frames(3);
    guest.Leave();
    m_game.scene.Frames(3);
    m_game.scene.Log();
    if (!m_game.IsIn(RoomType::Lobby)) std::abort();  // nobody throws others out
  }

 private:
  const TemporaryFolder m_data;
  TestGame m_game;
  int m_actor = 1;
};

}  // namespace

}  // namespace game

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  static game::Lobby lobby;
  engine::FuzzInput input({data, size});
  lobby.Visit(input);
  return 0;
}

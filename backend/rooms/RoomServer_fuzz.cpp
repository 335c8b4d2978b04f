#include "backend/rooms/RoomServer.h"
#include "engine/testing/Fuzz.h"

namespace backend {

namespace {

using namespace engine;

std::string MakePacketOf(FuzzInput& input) {
  const std::string name(1, static_cast<char>('a' + input.Below(2)));
  const std::int32_t id = (1 + input.Below(3)) * IdsPerActor + 1 + input.Below(3);
  const auto to = static_cast<std::uint8_t>(input.Below(9));
  const Actor actor{input.Below(4)};
  const bool flag = input.Below(2) == 1;
  switch (input.Below(14)) {
    case 0: return MakePacket(Op::Hello, name);
    case 1:
    case 2:
      return MakePacket(Op::Enter, static_cast<std::uint8_t>(input.Below(5)), name, std::uint8_t{3}, true, flag,
                        Bytes{}, name, Bytes{});
    case 3: return MakePacket(Op::Leave);
    case 4: return MakePacket(Op::Room, NestProperties({{name, 1}}), flag, true);
    case 5: return MakePacket(Op::Player, name, NestProperties({{name, std::monostate{}}}));
    case 6: return MakePacket(Op::Master, actor);
    case 7: return MakePacket(Op::Event, 0, to, actor, std::uint8_t{1}, Bytes{});
    case 8:
    case 9:
      return MakePacket(Op::Spawn, std::vector<std::int32_t>{id, id + input.Below(3)}, flag, name, Vec3(0),
                        Quat(1, 0, 0, 0), Bytes{});
    case 10: return MakePacket(Op::Destroy, flag ? id : 7);
    case 11: return MakePacket(Op::Call, flag ? id : 7, to, actor, name, Bytes{});
    case 12: return MakePacket(Op::Owner, flag ? id : 7, actor);
    default: return input.Text(static_cast<std::size_t>(input.Below(40)));
  }
}

// Whatever players send and however they come and go, the server goes on.
const FuzzTarget target([](FuzzInput& input) {
  RoomServer server;
  server.send = [](int, const Packet& packet) {
    if (packet.bytes.empty()) std::abort();
  };
  server.drop = [](int) {};
  for (const int peer : {1, 2, 3})
    server.Opened(peer), server.Received(peer, {Channel::Ordered, MakePacket(Op::Hello, std::string("1"))});
  while (!input.IsEmpty()) {
    const int peer = 1 + input.Below(3);
    const int what = input.Below(20);
    if (what == 0) server.Closed(peer);
    if (what == 1) server.Opened(peer);
    server.Received(peer, {Channel::Ordered, MakePacketOf(input)});
  }
});

}  // namespace

}  // namespace backend

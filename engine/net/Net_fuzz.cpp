#include <string>

#include "engine/core/Engine.h"
#include "engine/net/Link.h"
#include "engine/net/Room.h"
#include "engine/net/SocketIo.h"
#include "engine/net/StateStream.h"
#include "engine/net/Url.h"
#include "engine/net/Wire.h"
#include "engine/testing/Fuzz.h"

namespace engine {

namespace {

const FuzzTarget values([](FuzzInput& input) {
  const std::string bytes = input.Rest();
  const auto read = ReadValues(bytes);
  std::string written;
  if (read) Write(*read, written);
  if (read && written != bytes) std::abort();
});

const FuzzTarget states([](FuzzInput& input) { ReadStates(input.Bytes()); });

const FuzzTarget payloads([](FuzzInput& input) {
  const int kinds = input.Below(256);
  ByteReader reader(input.Bytes());
  for (int i = 0; reader.Left() > 0; ++i) {
    switch ((kinds >> (i % 7)) & 3) {
      case 0: reader.Get<std::string>(); break;
      case 1: reader.Get<Vec3>(); break;
      case 2: reader.Get<bool>(); break;
      default: reader.Get<double>(); break;
    }
  }
});

const FuzzTarget urls([](FuzzInput& input) { SplitUrl(input.Rest()); });

// A server that says whatever the fuzzer wants.
struct Babbler : Server {
  void Opened(int peer) override { last = peer; }
  void Received(int, const Packet&) override {}
  void Closed(int) override {}
  void Step(double, double) override {
    for (Packet& packet : waiting) send(last, std::move(packet));
    waiting.clear();
  }
  int last = 0;
  std::vector<Packet> waiting;
};

std::shared_ptr<Babbler> Serve(const char* name) {
  auto server = std::make_shared<Babbler>();
  Servers::Set(name, server);
  return server;
}

NetValue MakeValue(FuzzInput& input) {
  const std::int32_t ids[] = {0, 7, 100001, 200001};
  switch (input.Below(10)) {
    case 0: return static_cast<std::uint8_t>(input.Below(9));
    case 1: return ids[input.Below(4)];
    case 2: return input.Text(3);
    case 3: return input.Below(2) == 1;
    case 4: return Actor{input.Below(4)};
    case 5: return std::vector<std::int32_t>{ids[input.Below(4)]};
    case 6: return NestProperties({{"level", "X"}, {input.Text(1), input.Below(3)}});
    case 7: return static_cast<double>(input.Below(99));
    case 8: return Vec3(static_cast<float>(input.Below(5)));
    default: return Quat(1, 0, 0, 0);
  }
}

// A room service, or another player behind it, that sends nonsense in the right form.
const FuzzTarget room([](FuzzInput& input) {
  static const auto server = Serve("rooms");
  Room& client = Room::Current();
  client.Disconnect(), client.Connect("1");
  Engine::Current().Step(1 / 60.0);
  server->waiting.push_back({Channel::Ordered, MakePacket(Op::Welcome, std::string("me"), 0.0)});
  Engine::Current().Step(1 / 60.0);
  if (input.Below(4) > 0) {
    client.Create("r", {});
    server->waiting.push_back({Channel::Ordered, MakePacket(Op::Entered, std::string("r"), Actor{1}, Actor{1},
                                                            std::uint8_t{8}, true, true, Bytes{})});
  }
  while (!input.IsEmpty()) {
    std::string packet(1, static_cast<char>(input.Below(19)));
    if (input.Below(8) == 0) {
      packet += input.Text(12);
    } else {
      NetValues content;
      if (input.Below(2) == 1) content = {Actor{input.Below(4)}, 0.0, std::uint8_t{3}};
      for (int count = input.Below(8); count > 0; --count) content.push_back(MakeValue(input));
      Write(content, packet);
    }
    server->waiting.push_back({input.Below(4) == 0 ? Channel::Newest : Channel::Ordered, packet});
  }
  Engine::Current().Step(1 / 60.0);
});

const FuzzTarget socketIo([](FuzzInput& input) {
  static const auto server = Serve("babbler");
  SocketIo client;
  client.Open("server://babbler/");
  Engine::Current().Step(1 / 60.0);
  server->waiting.push_back({Channel::Ordered, R"(0{"pingInterval":25000})"});
  while (!input.IsEmpty()) {
    const char* beginnings[] = {"", "0", "40", "42", "42[\"a\",", "2", "41"};
    const std::string beginning = beginnings[input.Below(7)];
    server->waiting.push_back({Channel::Ordered, beginning + input.Text(static_cast<std::size_t>(input.Below(40)))});
  }
  Engine::Current().Step(1 / 60.0);
  client.Dispatch();
});

}  // namespace

}  // namespace engine

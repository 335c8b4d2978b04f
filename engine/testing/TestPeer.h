#pragma once
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/net/Link.h"
#include "engine/net/StateStream.h"
#include "engine/testing/PacketText.h"

namespace engine {

// Another player of the room service, whose packets the test writes itself: also those that no client sends.
class TestPeer {
 public:
  explicit TestPeer(std::string itsVersion = version) : m_link(Link::Open("server://rooms")) {
    Say(Op::Hello, std::move(itsVersion));
  }

  // The version that peers name unless a test says otherwise. Only equal versions meet, so a test that runs the whole
  // game puts the game's version here.
  static inline std::string version = "1";

  template <class... V> void Say(Op op, V... values) { SayBytes(MakePacket(op, std::move(values)...)); }
  void SayBytes(std::string bytes, Channel channel = Channel::Ordered) { m_link->Send({channel, std::move(bytes)}); }

  void Enter(Enter how, std::string room, std::string name) {
    Say(Op::Enter, static_cast<std::uint8_t>(how), std::move(room), std::uint8_t{8}, true, true, Bytes{},
        std::move(name), Bytes{});
  }
  void Spawn(std::vector<std::int32_t> ids, bool ofRoom, std::string name, const NetValues& data = {}) {
    Say(Op::Spawn, std::move(ids), static_cast<std::uint8_t>(ofRoom ? Owned::ByRoom : Owned::ByMe), std::move(name),
        Vec3(0), Quat(1, 0, 0, 0), Nest(data));
  }
  void Call(int id, To to, std::string name, const NetValues& arguments = {}) {
    Say(Op::Call, id, static_cast<std::uint8_t>(to), Actor{}, std::move(name), Nest(arguments));
  }
  // Sends the state of an object with these parts. To play a packet that comes too late, give a `number` that isn't
  // above the last one.
  void SayState(int id, const std::vector<Bytes>& parts, std::uint32_t number = 0) {
    m_number = number ? number : m_number + 1;
    const Bytes states = WriteStates({m_number, {{id, m_written[id].News(parts)}}});
    SayBytes(static_cast<char>(Op::State) + std::string(states.begin(), states.end()), Channel::Newest);
  }

  std::optional<Packet> Receive() { return m_link->Receive(); }
  // What came since the last call, one packet a line.
  std::string Heard() {
    std::string heard;
    while (const auto packet = Receive()) heard += PacketText(packet->bytes) + "\n";
    return heard;
  }
  std::size_t HeardBytes() {  // of all packets since the last call, instead of Heard
    std::size_t bytes = 0;
    while (const auto packet = Receive()) bytes += packet->bytes.size();
    return bytes;
  }
  void Leave() { m_link.reset(); }  // as if its process had ended

 private:
  std::unique_ptr<Link> m_link;
  std::map<int, StateWriter> m_written;
  std::uint32_t m_number = 0;
};

}  // namespace engine

#pragma once
#include <algorithm>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "backend/rooms/RoomServer.h"
#include "engine/core/Engine.h"
#include "engine/net/NetObject.h"
#include "engine/testing/TestPeer.h"
#include "game/player/records/PlayerData.h"

namespace game {

// For tests: the room's server, which remembers what its first client says.
class Recorder final : public Server {
 public:
  struct Said {
    double time = 0;
    std::string packet;
    std::map<int, std::vector<Bytes>> states = {};  // of the client's own objects
  };

  Recorder() {
    m_rules.send = [this](int peer, Packet packet) { send(peer, std::move(packet)); };
    m_rules.drop = [this](int peer) { drop(peer); };
  }
  void Opened(int peer) override {
    if (m_client == 0) m_client = peer;
    m_rules.Opened(peer);
  }
  void Received(int peer, const Packet& packet) override {
    if (peer == m_client) said.push_back({Clock::Now(), packet.bytes, StatesIn(packet.bytes)});
    m_rules.Received(peer, packet);
  }
  void Closed(int peer) override {
    if (peer == m_client) m_client = 0;
    m_rules.Closed(peer);
  }
  void Step(double now, double utc) override { m_rules.Step(now, utc); }

  std::vector<Said> said;

 private:
  std::map<int, std::vector<Bytes>> StatesIn(std::string_view packet) {
    std::map<int, std::vector<Bytes>> states;
    if (Op(packet.front()) != Op::State) return states;
    const auto told = ReadStates(Bytes(packet.begin() + 1, packet.end()));
    for (const auto& [id, news] : told->objects) {
      const Ref<NetObject> object = NetObject::Find(id);
      const auto parts = object ? m_read[id].Read(news, object->observed.size()) : std::nullopt;
      if (parts && object->Owner() == Room::Current().Me().actor) states[id] = *parts;
    }
    return states;
  }

  backend::RoomServer m_rules;
  int m_client = 0;
  std::map<int, StateReader> m_read;
};

// For tests: another player, Eve. She repeats what this client has done before, with the two players exchanged: for a
// hit on Eve she hits this client's player.
class Mimic {
 public:
  Mimic() { m_peer.Enter(Enter::Join, Room::Current().Name(), "Eve"); }

  void Do(const Recorder::Said& said) {
    for (const auto& [id, parts] : said.states) m_peer.SayState(Other(id), parts);
    const Op op = Op(said.packet.front());
    if (op < Op::Event || op > Op::Owner) return;
    NetValues values = *ReadValues(said.packet.substr(1));
    if (op == Op::Spawn && !Spawns(values)) return;
    std::ranges::for_each(values, [this](NetValue& value) { Swap(value); });
    if (op == Op::Call && std::get<std::string>(values[3]) == "KillPlayerRPC") SwapKill(std::get<Bytes>(values[4]));
    std::string hers(1, char(op));
    Write(values, hers);
    m_peer.SayBytes(hers);
  }
  // From now on Eve hits `body` for each hit on herself.
  void Face(const NetObject& body) { m_others[m_body] = body.netId; }

 private:
  static int Number() { return Room::Current().Players().back()->actor.number; }

  bool Spawns(const NetValues& values) {  // false: only the master may spawn such objects
    if (std::get<std::uint8_t>(values[1]) != std::uint8_t(Owned::ByMe)) return false;
    for (const int id : std::get<std::vector<std::int32_t>>(values[0])) {
      m_others[id] = id % IdsPerActor + Number() * IdsPerActor;
      if (std::get<std::string>(values[2]) == "PlayerRepresent") m_body = m_others[id];
    }
    return true;
  }
  int Other(int id) const { return m_others.contains(id) ? m_others.at(id) : id; }
  void Swap(NetValue& value) const {
    if (auto* id = std::get_if<std::int32_t>(&value)) *id = Other(*id);
    if (auto* ids = std::get_if<std::vector<std::int32_t>>(&value))
      std::ranges::transform(*ids, ids->begin(), [this](int id) { return Other(id); });
    if (auto* actor = std::get_if<Actor>(&value); actor && actor->number != 0)
      actor->number = actor->number == Number() ? Room::Current().Me().actor.number : Number();
    auto* bytes = std::get_if<Bytes>(&value);
    if (auto inner = bytes ? Unnest(*bytes) : std::nullopt) {
      std::ranges::for_each(*inner, [this](NetValue& each) { Swap(each); });
      *bytes = Nest(*inner);
    }
  }
  void SwapKill(Bytes& arguments) const {
    NetValues report = *Unnest(arguments);
    PlayerKilledData kill = *PlayerKilledData::Deserialize(std::get<Bytes>(report.front()));
    kill.KillerId = Other(kill.KillerId);
    kill.VictimId = Other(kill.VictimId);
    report.front() = kill.Serialize();
    arguments = Nest(report);
  }

  TestPeer m_peer;
  std::map<int, int> m_others;  // by network id in the repeated packets: the id that Eve says instead
  int m_body = 0;
};

}  // namespace game

#pragma once
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "backend/rooms/Room.h"
#include "engine/net/Link.h"

namespace backend {

// The room service: players of one version meet in rooms, and the server passes on what they say. It never looks into
// calls, events or states; it knows who sent them, and what later players must hear (see engine/net/Wire.h).
class RoomServer final : public engine::Server {
 public:
  void Opened(int peer) override;
  void Received(int peer, const engine::Packet& packet) override;
  void Closed(int peer) override;
  void Step(double now, double utc) override;

  std::function<void(const std::string& room)> closed;  // told when a room's master lets nobody in any more

 private:
  static constexpr double Never = -std::numeric_limits<double>::infinity();
  struct Player {
    double cameAt = 0;
    double playedAt = Never;  // when the player last sent the states of its objects
    engine::Budget packets, bytes, spawns;
    std::string version, userId, name;
    engine::Properties properties;
    Room* room = nullptr;
    std::int32_t actor = 0;
  };
  struct Sent;  // one packet of a player inside a room

  bool Take(int peer, Player& player, const engine::Packet& packet);  // false: the packet can't be read
  void Drop(int peer);
  void Greet(int peer, Player& player, const engine::NetValues& values);
  void EnterRoom(int peer, Player& player, const engine::NetValues& values);
  Room* FindRoom(const Player& player, engine::Enter how, const std::string& name, int most,
                 const engine::Properties& wanted);
  void Welcome(int peer, Player& player, Room& room);
  void LeaveRoom(Player& player);
  void SetMaster(Room& room, std::int32_t actor);
  void ReplaceSilentMasters();
  std::int32_t NextMaster(const Room& room) const;

  void Relay(const Sent& sent);
  void ChangeRoom(const Sent& sent);
  void ChangePlayer(const Sent& sent);
  void ChangeMaster(const Sent& sent);
  void Spawn(const Sent& sent);
  void Destroy(const Sent& sent);
  void HandOn(const Sent& sent);
  void Forget(const Sent& sent);
  void Event(const Sent& sent);
  void Call(const Sent& sent);
  void Deliver(const Sent& sent, std::int32_t object, engine::To to, engine::Actor actor);

  void Say(int peer, std::string packet) { send(peer, {engine::Channel::Ordered, std::move(packet)}); }
  void SayToAll(const Room& room, const std::string& packet, int except = 0);

  double m_now = 0;
  int m_users = 0, m_namelessRooms = 0;
  std::map<int, Player> m_players;  // by peer
  std::vector<std::unique_ptr<Room>> m_rooms;
};

}  // namespace backend

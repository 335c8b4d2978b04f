#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/net/Link.h"
#include "engine/net/Wire.h"

namespace backend {

// What the server knows of one room: who is in it, whose objects there are, and what later players must be told.
class Room {
 public:
  struct Object {
    std::int32_t root = 0;   // the topmost of the objects created together with this one; 0: an object of the scene
    std::int32_t owner = 0;  // an actor; 0: the room
    bool isForWhoNeedsIt = false;
  };

  std::string version, name;
  engine::Properties properties;
  bool open = true, visible = true;
  // Players; a room may be for fewer. What one says goes to all others: a crowd would stop the whole server.
  std::uint8_t most = 8;
  std::int32_t master = 0;
  double masterSince = 0;
  engine::Budget spawns;

  bool HasSeat() const;
  bool IsEmpty() const { return m_peers.empty(); }
  bool Has(std::int32_t actor) const { return m_peers.contains(actor); }
  const std::map<std::int32_t, int>& Peers() const { return m_peers; }  // by actor

  std::int32_t Add(int peer);  // returns the new actor
  // Gives the roots of the objects that vanish with the player.
  std::vector<std::int32_t> Remove(std::int32_t actor);

  // Finds an object that was created here, or one of the scene. None: it is unknown.
  const Object* Find(std::int32_t id) const;
  std::int32_t Controller(std::int32_t id) const;                // the owner if it is still here, else the master
  bool HasPlace(std::int32_t actor, engine::Owned owned) const;  // whether the actor may create one more object
  // False: `ids` aren't free ids of this actor.
  bool Create(std::int32_t actor, const std::vector<std::int32_t>& ids, engine::Owned owned);
  void Destroy(std::int32_t id);  // `id`: the root of what was created, or an object of the scene
  // Makes the actor `to` the owner; 0: frees the object. False: the object never changes its owner, somebody else has
  // it, or `to` has too many already.
  bool HandOn(std::int32_t id, std::int32_t by, std::int32_t to);

  void Keep(engine::Op op, std::int32_t actor, std::int32_t object, std::string packet);
  // Drops kept events about this object: those that `by` has raised or, if `by` is the master, all.
  void ForgetEvents(std::int32_t about, std::int32_t by);
  std::vector<std::string> Kept() const;
  void ForgetScene();                    // called as the scene changes: drops what is kept about its objects
  bool Bears(std::int32_t actor) const;  // false: what the room keeps for the actor exceeds its limit

 private:
  struct KeptPacket {
    engine::Op op;
    std::int32_t actor;
    std::int32_t object;  // the object that the packet is about; 0: an event about none
    std::int32_t bearer;  // whose limit the packet counts towards: that of an actor, of Masters or of ThoseWhoLeft
    std::string packet;
  };

  // The room keeps a limited number of bytes for each player. All masters together have one limit, and so have all
  // guests who have left: else somebody who comes again and again could fill the memory.
  static constexpr std::int32_t Masters = 0, ThoseWhoLeft = -1;
  std::int32_t Bearer(std::int32_t actor) const { return actor == master ? Masters : actor; }
  bool HasRoomFor(std::int32_t bearer) const;

  void Forget(const std::function<bool(const KeptPacket&)>& which);

  std::int32_t m_lastActor = 0;
  std::map<std::int32_t, int> m_peers;
  std::map<std::int32_t, Object> m_objects;
  std::vector<KeptPacket> m_kept;
};

}  // namespace backend

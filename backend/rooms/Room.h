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
    // `root`: the topmost of the objects created together with it; 0: it belongs to the scene. `owner`: an actor; 0:
    // the room.
    std::int32_t root = 0, owner = 0;
    bool isForWhoNeedsIt = false;
  };

  std::string version, name;
  engine::Properties properties;
  bool open = true, visible = true;
  std::uint8_t most = 0;  // 0: any number of players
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
  bool HasPlace(std::int32_t actor, engine::Owned owned) const;  // whether it may create one more object
  bool Create(std::int32_t actor, const std::vector<std::int32_t>& ids, engine::Owned owned);  // false: others' ids
  void Destroy(std::int32_t id);  // `id`: the root of what was created, or an object of the scene
  // False: the object isn't for whoever needs it, somebody else has it, or `to` has too many already.
  bool HandOn(std::int32_t id, std::int32_t by, std::int32_t to);

  void Keep(engine::Op op, std::int32_t actor, std::int32_t object, std::string packet);
  // Drops the kept events about this object that `by` has raised; if that is the master, everybody's.
  void ForgetEvents(std::int32_t about, std::int32_t by);
  std::vector<std::string> Kept() const;
  void ForgetScene();                    // before everybody opens another one
  bool Bears(std::int32_t actor) const;  // false: more is kept for this player than a room has place for

 private:
  struct KeptPacket {
    engine::Op op;
    std::int32_t actor, object;  // of an event: the object that it is about, or 0
    std::int32_t bearer;         // the actor whose share of the memory it takes
    std::string packet;
  };

  // All masters, one after the other, have one share of the room's memory, and so have all guests who have left: else
  // each visit would bring a new share.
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

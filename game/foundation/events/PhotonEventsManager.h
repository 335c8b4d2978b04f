#pragma once
#include <cstdint>
#include <unordered_map>

#include "engine/core/Event.h"
#include "engine/net/Room.h"
#include "game/foundation/Game.h"

namespace game {

// Events that clients of a room raise for each other. Behind each: what it carries.
enum class PhotonEventsCode : std::uint8_t {
  InitializeNetworkObjectPool = 0,  // template name, ids of the new objects
  ReserveNetworkObject = 1,         // template name, id, owner, position, rotation, owner asked for
  StuffInit = 2,                    // ids of pickups, spawner
  FreeNetworkObject = 3,            // id, former owner
  StartOvertime = 4,
  SpawnRemote = 5,          // template name, id, owner, position, rotation
  MultipleSpawnRemote = 6,  // template name, ids, owner, positions, rotations
  RecycleRemote = 7         // id
};

// Brings the room's events to whoever listens for their code.
class PhotonEventsManager : public Tracked {
 public:
  using Handler = Delegate<const NetValues&, Actor>;  // content, sender: check both
  static void Init();                                 // start-up hook
  static PhotonEventsManager& Instance();

  PhotonEventsManager();
  void AddListener(PhotonEventsCode code, Handler handler);
  void RemoveListener(PhotonEventsCode code, const Handler& handler);
  // What is kept for later players can be forgotten once nothing is left of what it is about.
  static void Invoke(PhotonEventsCode code, To to, NetValues content, int about = 0);
  static void TellOthers(PhotonEventsCode code, NetValues content, int about = 0);  // those, too, who come later

 private:
  void OnRaised(std::uint8_t code, const NetValues& content, Actor sender);
  std::unordered_map<PhotonEventsCode, Event<const NetValues&, Actor>> m_handlers;
};

}  // namespace game

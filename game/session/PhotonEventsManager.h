#pragma once
#include <cstdint>
#include "engine/core/Event.h"
#include "engine/net/Room.h"
#include "game/foundation/Game.h"

namespace game {

// Events that clients of a room raise for each other. Behind each: what it carries. Kept by the room for later joiners.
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

class PhotonEventsManager {
 public:
  using Handler = Delegate<const NetValues&, Actor>;  // content, sender: check both
  static void Init();                                 // start-up hook
  static PhotonEventsManager& Instance();
  void AddListener(PhotonEventsCode, Handler);
  void RemoveListener(PhotonEventsCode, const Handler&);
  void Invoke(PhotonEventsCode, To, NetValues content);
};

}  // namespace game

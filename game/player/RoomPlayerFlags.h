#pragma once
#include "game/foundation/Game.h"

namespace engine {
struct RoomPlayer;
}

namespace game {

// Flags that a client shows to its room. Who has neither can become the master.
struct PlayerLoadingExtention {
  static bool IsLoading(const RoomPlayer&);
  static void SetIsLoading(RoomPlayer&, bool);
};
struct PlayerPauseExtention {
  static bool InPause(const RoomPlayer&);
  static void SetInPause(RoomPlayer&, bool);
};

}  // namespace game

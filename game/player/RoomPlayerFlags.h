#pragma once
#include "game/foundation/Game.h"

namespace engine {
struct RoomPlayer;
}

namespace game {

// Flags that a client shows to its room. Who has neither can become the master. Without a connection setting does nothing.
struct PlayerLoadingExtention {
  static bool IsLoading(const RoomPlayer& player);
  static void SetIsLoading(bool isLoading);  // this client's own
};
struct PlayerPauseExtention {
  static bool InPause(const RoomPlayer& player);
  static void SetInPause(bool isInPause);
};

}  // namespace game

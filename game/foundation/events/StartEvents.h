#pragma once

namespace game {

// How far the game's start has come, raised on the broadcaster.
struct LoadingQueueFinished {};  // the client is ready to connect to the meta server
struct PlayerInitedByServer {};  // the meta server has sent the first profile

}  // namespace game

#pragma once

namespace game {

// How far the game's start has come, raised on the broadcaster.
struct LoadingQueueFinished {};  // the server can be asked
struct PlayerInitedByServer {};  // the first profile is there

}  // namespace game

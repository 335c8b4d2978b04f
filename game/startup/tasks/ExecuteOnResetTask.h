#pragma once

namespace game {

// Drops everything that came from a server, so that the game can start again.
struct ExecuteOnResetTask {
  void Start() const;
};

}  // namespace game

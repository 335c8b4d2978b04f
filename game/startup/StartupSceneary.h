#pragma once
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace game {

// Leads the player on once the server has told who it is: a new one to the first screen, everybody else to the lobby.
class StartupSceneary : public Tracked {
 public:
  static void Start();  // from now on, until the game ends; once is enough
  StartupSceneary();

 private:
  void OnPlayerInitedByServer();
};

}  // namespace game

#pragma once
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace game {

// Leads the player on once the server has told who that is: a new one to the first screen, everybody else to the lobby.
class StartupSceneary : public Tracked {
 public:
  static void Start();  // call it once: it works until the game ends
  StartupSceneary();

 private:
  void OnPlayerInitedByServer();
};

}  // namespace game

#pragma once
#include <vector>

#include "game/foundation/Game.h"

namespace game {

// Rooms keep these numbers; messages have the names in lower case. The catalogue says what a mode is: see ModeData.
enum class GameModeType : int {
  BuildingPath = -5,
  Art = -4,
  Random = -3,
  None = -2,
  Test = -1,  // for developers
  Deathmatch = 0,
  TeamDeathmatch = 1,
  TeamDeathmatchTakePoint = 2,
  TeamCAC = 3,
  TeamWagonCapture = 4
};
std::vector<GameModeType> BattleModes();  // those that players play: from Deathmatch on

enum class RoomType : int { None = -1, Lobby = 0, Game = 1 };

}  // namespace game

#pragma once
#include <vector>

#include "game/foundation/Game.h"

namespace game {

// Numbers are kept in rooms and sent by name, in lower case. What a mode is stands in the catalogue: see ModeData.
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

#pragma once
#include "game/foundation/Game.h"

namespace game {

// Numbers are kept in rooms and sent by name, in lower case.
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
// Those that players play.
inline constexpr GameModeType BattleModes[] = {GameModeType::Deathmatch, GameModeType::TeamDeathmatch,
                                               GameModeType::TeamDeathmatchTakePoint, GameModeType::TeamCAC,
                                               GameModeType::TeamWagonCapture};
enum class RoomType : int { None = -1, Lobby = 0, Game = 1 };

}  // namespace game

#pragma once
#include <string>

#include "game/session/match/MatchRecords.h"

namespace game {

// Developers play these modes alone, without the meta server: StartJoinMatch(LocalMatch(mode, scene)).
constexpr bool IsLocal(GameModeType mode) { return mode == GameModeType::Art || mode == GameModeType::BuildingPath; }
MatchStartData LocalMatch(GameModeType mode, std::string scene);

}  // namespace game

#pragma once
#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "game/meta/GameModeType.h"

namespace game {

struct GameModeParameters {  // seconds where a time
  int MatchDuration = 0, MaxScore = 0;
  float BlueRespawnTime = 0, RedRespawnTime = 0;
  int MinPlayersCount = 0, ClosingTime = 0;
  float OvertimeBlueRespawn = 0, OvertimeRedRespawn = -1;  // red absent: as blue
  float OvertimeTimer = 0, MaxOvertime = 0, MinOvertime = 0;
  int BotsCount = 0;
  int Timer = 30;  // how long a team must lead with enough

  static void Fields(auto&& field) {
    using T = GameModeParameters;
    field(SnakeCase<&T::MatchDuration, &T::MaxScore, &T::BlueRespawnTime, &T::RedRespawnTime, &T::ClosingTime,
                    &T::OvertimeBlueRespawn, &T::OvertimeRedRespawn, &T::OvertimeTimer, &T::BotsCount, &T::Timer>);
    field("min_player_count", &T::MinPlayersCount);
    field("max_over_time", &T::MaxOvertime);
    field("min_over_time", &T::MinOvertime);
  }
};

// A mode's row in the catalogue.
struct GameMode {
  GameModeType type = GameModeType::None;
  std::string title;  // key
  bool teams = false;
  GameModeParameters parameters;  // for matches without a server; it sends them with its own

  static const std::vector<GameMode>& All();
  static const GameMode& Of(GameModeType);  // unknown: one with nothing
};
inline bool HasTeams(GameModeType mode) { return GameMode::Of(mode).teams; }

// The scene of a map that has the mode: each number another one, as far as there are more.
std::string FindScene(GameModeType, int number = 0);

}  // namespace game

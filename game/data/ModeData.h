#pragma once
#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "game/meta/GameModeType.h"

namespace game {

struct GameModeParameters {  // times are seconds
  int MatchDuration = 0, MaxScore = 0;
  float BlueRespawnTime = 0, RedRespawnTime = 0;
  int MinPlayersCount = 0, ClosingTime = 0;
  float OvertimeBlueRespawn = 0, OvertimeRedRespawn = -1;  // OvertimeRedRespawn below 0: the same as for blue
  float OvertimeTimer = 0, MaxOvertime = 0, MinOvertime = 0;
  int BotsCount = 0;
  int Timer = 30;  // how long a team must lead with MaxScore or more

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
struct ModeData {
  GameModeType type = GameModeType::None;
  std::string title;  // key of its text
  bool teams = false;
  bool forDevelopers = true;
  GameModeParameters parameters;  // for matches without a server; otherwise the server sends them

  static const std::vector<ModeData>& All();
  static const ModeData& Of(GameModeType);  // unknown: an empty one
};
inline bool HasTeams(GameModeType mode) { return ModeData::Of(mode).teams; }
inline bool IsForDevelopers(GameModeType mode) { return ModeData::Of(mode).forDevelopers; }

// A scene in which the mode can be played; `number` goes through all of them in turn.
std::string FindScene(GameModeType, int number = 0);

}  // namespace game

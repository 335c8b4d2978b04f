#include "game/session/match/MatchRecords.h"

#include "engine/core/PlainText.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

GameModeType ToGameMode(std::string_view name) {
  const std::optional<GameModeType> mode = EnumValue<GameModeType>(name, true);
  if (!mode) CinderLog::LogError("Unable to parse game mode type {0}", name);
  return mode.value_or(GameModeType::Deathmatch);
}

}  // namespace

std::optional<CurrentMatchInfo> CurrentMatchInfo::FromJson(std::string_view json) {
  CurrentMatchInfo info;
  if (!ReadJson(json, info)) return std::nullopt;
  if (const std::optional<MatchStates> state = EnumValue<MatchStates>(info.s)) {
    info.State = *state;
  } else {
    CinderLog::LogError("Unable to parse match state: {0}", info.s);
  }
  return info;
}

bool MatchStartData::IsValid() const { return !IsBlank(RoomID); }

std::optional<MatchStartData> MatchStartData::FromJson(std::string_view json) {
  constexpr float absent = -1;
  MatchStartData data;
  GameModeParameters& parameters = data.Configuration.Parameters;
  parameters.OvertimeRedRespawn = absent;
  if (!ReadJson(json, data)) return std::nullopt;
  if (parameters.OvertimeRedRespawn == absent) parameters.OvertimeRedRespawn = parameters.OvertimeBlueRespawn;
  data.GameModeType = ToGameMode(data.GameMode);
  return data;
}

std::optional<MatchNewUser> MatchNewUser::FromJson(std::string_view json) {
  MatchNewUser user;
  if (!ReadJson(json, user)) return std::nullopt;
  user.GameModeType = ToGameMode(user.gameMode);
  return user;
}

PhotonError::PhotonError(PhotonErrorCode code, std::string text) : i(static_cast<int>(code)), s(std::move(text)) {
  if (s.empty()) s = EnumName(code);
}

}  // namespace game

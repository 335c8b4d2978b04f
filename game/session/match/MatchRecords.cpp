#include "game/session/match/MatchRecords.h"

#include "engine/core/PlainText.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/Format.h"
#include "game/meta/server/Pushed.h"

namespace game {
namespace {

GameModeType ToGameMode(std::string_view name) {
  const std::optional<GameModeType> mode = EnumValue<GameModeType>(name, true);
  if (!mode) CinderLog::LogError("Unable to parse game mode type {0}", name);
  return mode.value_or(GameModeType::Deathmatch);
}

const Pushed<CurrentMatchInfo> state{"match_wait"};
const Pushed<MatchCreate> created{"match_create"};
const Pushed<MatchInvite> invited{"match_invite"};
const Pushed<MatchNewUser> user{"match_newuser"};
const Pushed<MatchLeaved> left{"battle_leaveMatch"};
const Pushed<BotPackage> bot{"match_newbot"};
const Pushed<MatchDelBot> noBot{"match_delbot"};

}  // namespace

bool CurrentMatchInfo::Settle() {
  const std::optional<MatchStates> state = EnumValue<MatchStates>(s);
  if (!state) CinderLog::LogError("Unable to parse match state: {0}", s);
  State = state.value_or(MatchStates::Unknown);
  return !GUID.empty();
}

bool MatchStartData::IsValid() const { return !IsBlank(RoomID); }

bool MatchStartData::Settle() {
  GameModeParameters& parameters = Configuration.Parameters;
  if (parameters.OvertimeRedRespawn < 0) parameters.OvertimeRedRespawn = parameters.OvertimeBlueRespawn;
  GameModeType = ToGameMode(GameMode);
  return true;
}

std::string BattleRoomInfo::ToString() const {
  return Format("[[ room={0}, started={1}, time_left={2}, lead={3}, red={4}, blue={5}, wagon={6} ]]", room, started,
                time_left, lead.value_or("none"), red, blue, wagon);
}

std::string PhotonError::ToString() const { return Format("[[ Error code: {0}, Value: {1} ]]", i, s); }

PhotonError::PhotonError(PhotonErrorCode code, std::string text) : i(static_cast<int>(code)), s(std::move(text)) {
  if (s.empty()) s = EnumName(code);
}

}  // namespace game

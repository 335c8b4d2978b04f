#include "game/session/match/BattleMatchMaker.h"

#include "engine/net/Room.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/server/Request.h"
#include "game/services/StatisticSystem.h"
#include "game/session/IClientStatusController.h"

namespace game {
namespace {

using MatchStates = CurrentMatchInfo::MatchStates;

Request& Server() { return ClientServerController::Request(); }

}  // namespace

BattleMatchMaker::BattleMatchMaker() {
  Broadcaster::On<game::CurrentMatchInfo>() += {this, &BattleMatchMaker::OnStateUpdate};
  Broadcaster::On<MatchCreate>() += {this, [this](const MatchCreate& match) { Follow(match, StartRequest); }};
  Broadcaster::On<MatchInvite>() += {this, [this](const MatchInvite& match) { Follow(match, InviteRequest); }};
  Broadcaster::On<MatchNewUser>() += {this, [this](const MatchNewUser& match) { m_usersTeam = match.UsersTeam; }};
  Broadcaster::On<MatchLeaved>() += {this, &BattleMatchMaker::OnLeft};
  // Guests report their presence already here, two seconds before PlayerCreated: until then a bot plays in their place.
  Broadcaster::On<LocalPlayerArrived>() += By(this, [this] {
    if (!Room::Current().IsMaster()) ReportPresence();
  });
  Broadcaster::On<PlayerCreated>() += {this, &BattleMatchMaker::OnPlayerCreated};
}

void BattleMatchMaker::TryStart() {
  Ask([] { Server().Command(ClientServerCommands::battle_trystart); });
}

void BattleMatchMaker::TryStartCustom(std::string_view sceneName, std::string_view matchType, bool enableBot) {
  Ask([scene = std::string(sceneName), type = std::string(matchType), enableBot] {
    Server().Battle_TryStartCustom(scene, type, enableBot);
  });
}

void BattleMatchMaker::Ask(std::function<void()> request) {
  if (Matching()) return CinderLog::LogError("Already pending match with GUID {0}", m_info->GUID);
  m_request = std::move(request);
  m_request();
}

void BattleMatchMaker::TryAgain() {
  if (m_request && !Matching()) m_request();
}

void BattleMatchMaker::TryLeaveCurrentMatch() {
  if (!Matching()) return CinderLog::LogWarning("No pending matches, nothing to stop");
  m_isLeaving = true;
  Server().Player_Update(ClientServerCommands::battle_leaveMatch, m_info->GUID);
}

bool BattleMatchMaker::Matching() const { return m_info && m_info->State < MatchStates::End; }

void BattleMatchMaker::OnStateUpdate(const game::CurrentMatchInfo& info) {
  if (info.GUID == m_lastFinished) return;
  if (info.State >= MatchStates::End) m_lastFinished = info.GUID;
  const bool isNew = !m_info || m_info->GUID != info.GUID;
  m_info = info;
  if (isNew) MatchPendingStarted.Raise(info);
  MatchInfoChanged.Raise(info);
  const auto mode = FindController<IBattleModeController>();
  const bool isMine = m_startData && m_startData->RoomID == info.GUID && !(mode && mode->IsStartBattle());
  if (info.State == MatchStates::Destroy && isMine) MatchDestroyed.Raise();
}

void BattleMatchMaker::Follow(const MatchStartData& data, const Event<const MatchStartData&>& request) {
  if (m_isLeaving) return;  // the server sent this before it heard that the player leaves
  m_startData = data;
  m_usersTeam = data.UsersTeam;
  request.Raise(data);
}

void BattleMatchMaker::OnLeft() {
  ReportQuit();
  m_isLeaving = false;
  m_info.reset();
  m_startData.reset();
  MatchStopped.Raise();
}

void BattleMatchMaker::ReportQuit() const {
  if (!m_info || !m_startData || !FindController<IBattleSceneController>()) return;
  std::optional<MatchQuitEvent> quit = StatisticSystem::CreateEvent<MatchQuitEvent>();
  if (!quit) return;
  // FillMatchData reads the scene, of which half may be gone already. Then it throws, and the event isn't sent.
  try {
    quit->FillMatchData();
    StatisticSystem::SendEvent(*quit);
  } catch (const std::exception& fault) {
    CinderLog::LogError("Exception while fillind match close data: {0}", fault.what());
  }
}

void BattleMatchMaker::OnPlayerCreated(const PlayerCreated& created) {
  if (created.player.IsCurrentPlayer()) ReportPresence();
}

// Tells the server that this client's player stands in the battle. After the host's report the server invites the
// others, after a guest's it takes out the bot that has played instead.
void BattleMatchMaker::ReportPresence() const {
  if (!m_info || m_info->State > MatchStates::Game) return;
  const Room& room = Room::Current();
  if (!room.IsReady()) return;
  const std::string status = TheGame::ioc().getClass<IClientStatusController>()->GetCurrentStatus();
  Server().Command(room.IsMaster() ? ClientServerCommands::battle_ready : ClientServerCommands::battle_join, status);
}

}  // namespace game

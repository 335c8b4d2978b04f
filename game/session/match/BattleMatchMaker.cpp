#include "game/session/match/BattleMatchMaker.h"

#include "engine/net/Room.h"
#include "game/battle/IBattleSceneController.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/server/Request.h"
#include "game/player/PlayerEvents.h"
#include "game/services/StatisticSystem.h"
#include "game/session/IClientStatusController.h"

namespace game {
namespace {

using enum BroadcasterEventCodes;
using MatchStates = CurrentMatchInfo::MatchStates;

// "match_delbot".
struct RemovedBot {
  std::optional<int> i;
  static void Fields(auto&& field) { field("i", &RemovedBot::i); }
};

Request& Server() { return ClientServerController::Request(); }

}  // namespace

BattleMatchMaker::BattleMatchMaker() {
  IBroadcaster& bus = Bus();
  bus.AddListener(MatchStateUpdate, {this, &BattleMatchMaker::OnStateUpdate});
  bus.AddListener(MatchCreate, {this, &BattleMatchMaker::OnCreateRoom});
  bus.AddListener(MatchInvite, {this, &BattleMatchMaker::OnInvite});
  bus.AddListener(MatchLeaved, {this, &BattleMatchMaker::OnLeft});
  bus.AddListener(PlayerCreated, {this, &BattleMatchMaker::OnPlayerCreated});
  bus.AddListener(BroadcasterEventCodes::MatchNewUser, {this, &BattleMatchMaker::OnNewUser});
  bus.AddListener(BroadcasterEventCodes::MatchNewBot, {this, &BattleMatchMaker::OnNewBot});
  bus.AddListener(BroadcasterEventCodes::MatchDelBot, {this, &BattleMatchMaker::OnDelBot});
}

void BattleMatchMaker::TryStart() {
  if (MayStart()) Server().Command(ClientServerCommands::battle_trystart);
}

void BattleMatchMaker::TryStartCustom(std::string_view sceneName, std::string_view matchType, bool enableBot) {
  if (MayStart()) Server().Battle_TryStartCustom(sceneName, matchType, enableBot);
}

bool BattleMatchMaker::MayStart() const {
  if (Matching()) CinderLog::LogError("Already pending match with GUID {0}", m_info->GUID);
  return !Matching();
}

void BattleMatchMaker::TryLeaveCurrentMatch() {
  if (!Matching()) return CinderLog::LogWarning("No pending matches, nothing to stop");
  Server().Player_Update(ClientServerCommands::battle_leaveMatch, m_info->GUID);
}

bool BattleMatchMaker::Matching() const { return m_info && m_info->State < MatchStates::End; }

void BattleMatchMaker::OnStateUpdate(EventParams push) {
  const std::optional<game::CurrentMatchInfo> info = CurrentMatchInfo::FromJson(push.Next<std::string>());
  if (!info || info->GUID.empty() || info->GUID == m_lastFinished) return;
  if (info->State >= MatchStates::End) m_lastFinished = info->GUID;
  const bool isNew = !m_info || m_info->GUID != info->GUID;
  m_info = info;
  if (isNew) MatchPendingStarted.Raise(*info);
  MatchInfoChanged.Raise(*info);
}

void BattleMatchMaker::Follow(EventParams push, const Event<const MatchStartData&>& request) {
  const std::optional<MatchStartData> data = MatchStartData::FromJson(push.Next<std::string>());
  if (!data) return;
  m_startData = data;
  m_usersTeam = data->UsersTeam;
  request.Raise(*data);
}

void BattleMatchMaker::OnNewUser(EventParams push) {
  const std::optional<game::MatchNewUser> user = MatchNewUser::FromJson(push.Next<std::string>());
  if (!user) return;
  m_usersTeam = user->UsersTeam;
  MatchNewUser.Raise(*user);
}

void BattleMatchMaker::OnNewBot(EventParams push) {
  BotPackage bot;
  if (ReadJson(push.Next<std::string>(), bot)) MatchNewBot.Raise(bot);
}

void BattleMatchMaker::OnDelBot(EventParams push) {
  RemovedBot bot;
  if (ReadJson(push.Next<std::string>(), bot) && bot.i) MatchDelBot.Raise(std::to_string(*bot.i));
}

void BattleMatchMaker::OnLeft(EventParams) {
  ReportQuit();
  m_info.reset();
  m_startData.reset();
  MatchStopped.Raise();
}

void BattleMatchMaker::ReportQuit() const {
  if (!m_info || !m_startData || !FindController<IBattleSceneController>()) return;
  std::optional<MatchQuitEvent> quit = StatisticSystem::CreateEvent<MatchQuitEvent>();
  if (!quit) return;
  // Half a scene may be gone already; leaving goes on whatever comes of it.
  try {
    quit->FillMatchData();
    StatisticSystem::SendEvent(*quit);
  } catch (const std::exception& fault) {
    CinderLog::LogError("Exception while fillind match close data: {0}", fault.what());
  }
}

// One's own player stands in the battle: the server may invite the others, or count this one in.
void BattleMatchMaker::OnPlayerCreated(EventParams event) {
  const Ref<IGamePlayerController> player = event.Next<PlayerCreationEventData>().Controller;
  if (!player || !player->IsCurrentPlayer() || !m_info || m_info->State > MatchStates::Game) return;
  const Room& room = Room::Current();
  if (!room.IsReady()) return;
  const std::string status = TheGame::ioc().getClass<IClientStatusController>()->GetCurrentStatus();
  Server().Command(room.IsMaster() ? ClientServerCommands::battle_ready : ClientServerCommands::battle_join, status);
}

}  // namespace game

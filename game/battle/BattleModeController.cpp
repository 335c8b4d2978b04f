#include "game/battle/BattleModeController.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Engine.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/EndBattleScene.h"
#include "game/battle/Objectives.h"
#include "game/battle/RespawnController.h"
#include "game/battle/score/PointsController.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/input/IInputController.h"
#include "game/meta/server/Request.h"
#include "game/player/Claims.h"
#include "game/player/records/RoomPlayerFlags.h"
#include "game/services/StatisticSystem.h"
#include "game/session/IConnectionController.h"
#include "game/session/match/IMatchController.h"

namespace game {
namespace {

constexpr double Countdown = 3;  // seconds

void TellStart() {
  auto started = StatisticSystem::CreateEvent<MatchStartedEvent>();
  if (!started) return;
  started->FillMatchData();
  StatisticSystem::SendEvent(*started);
}

void TellEnd(const BattleFinishedData& result, const MatchStatistics& statistics, int frameRate) {
  auto finished = StatisticSystem::CreateEvent<MatchFinishedEvent>();
  if (!finished) return;
  constexpr std::string_view results[] = {"VICTORY", "DEFEAT", "DRAW"};
  finished->FillMatchData();
  finished->MatchResult = results[static_cast<std::size_t>(result.Result)];
  finished->MatchScore = result.FriendScore;
  finished->MatchFpsAvg = frameRate;
  finished->MatchAction = statistics.Actions();
  finished->MatchKDA = statistics.KillsPerDeath();
  StatisticSystem::SendEvent(*finished);
}

// The parameters that the server has sent with the match, else the mode's own. Developers may tune the duration.
GameModeParameters FindParameters(GameModeType mode) {
  const auto& match = Matches().CurrentMatchStartData();
  const bool isSent = match && match->Configuration.Parameters.MatchDuration > 0;
  GameModeParameters parameters = isSent ? match->Configuration.Parameters : ModeData::Of(mode).parameters;
  const int tuned = SettingsModel::Instance().CurrentConfig().MatchDuration;
  if (tuned > 0) parameters.MatchDuration = tuned;
  return parameters;
}

}  // namespace

void BattleModeController::OnCreate() {
  m_view = Object().Find<NetObject>();
  const bool isInBattle = CurrentMode() != GameModeType::None;  // a cheating host may create this object in the lobby
  if (m_view->Owner() != Actor() || !isInBattle || FindController<IBattleModeController>())
    return Object().DestroyNow();
  CreateRules();
  ControllersManager::Instance().AddController(this);
}

void BattleModeController::OnStart() { StartRoutine(Begin()); }

GameModeType BattleModeController::CurrentMode() const {
  const auto connection = FindController<IConnectionController>();
  return connection ? connection->RoomGameMode() : GameModeType::Test;
}

void BattleModeController::CreateRules() {
  m_rules = ModeController::Create(CurrentMode(), FindParameters(CurrentMode()));
  m_rules->StartedTimer +=
      {this, [this](float seconds) { MoveEnd(std::min(m_match.end, Room::Current().Time() + seconds)); }};
  m_rules->ResetedTimer += {this, [this] { MoveEnd(m_match.usualEnd); }};
}

Routine BattleModeController::Begin() {
  co_await until([] { return bool(FindController<IBattleSceneController>()); });
  m_scene = FindController<IBattleSceneController>();
  m_waitingSince = Clock::Now();
  if (m_view->IsMine() && IsForDevelopers()) StartBattle();
}

float BattleModeController::TimeToEnd() const {
  if (m_match.end == Never) return static_cast<float>(m_rules->Parameters().MatchDuration);
  return static_cast<float>(std::max(std::floor(m_match.end - Room::Current().Time()), 0.0));
}

void BattleModeController::OnFrame() {
  if (!m_scene || IsForDevelopers()) return;
  CountDown();
  if (!m_view->IsMine()) return EndWithoutMaster();
  SendRoomInfo();
  if (m_match.isEnded) return TryEnd();
  m_match.isStarted ? TryStop() : TryStart();
}

// Counts the seconds down to 1, until the battle begins.
void BattleModeController::CountDown() {
  const bool isOn = !m_match.isStarted && m_match.start != Never;
  const double left = std::ceil(m_match.start - Room::Current().Time());
  const int seconds = isOn ? static_cast<int>(std::clamp(left, 1.0, Countdown)) : 0;
  if (std::exchange(m_match.secondsToStart, seconds) != seconds) SecondsToStartChanged.Raise(seconds);
}

// Guests don't rely on the master, which may hang or cheat: by their own clocks they end a battle that is over, and
// leave one that never begins.
void BattleModeController::EndWithoutMaster() {
  constexpr double PatienceToStart = 15, PatienceToEnd = 10;  // seconds
  if (m_match.isStarted && !IsOver()) m_waitingSince = Clock::Now();
  const double waited = Clock::Now() - m_waitingSince;
  if (m_match.hasResult || waited < (m_match.isStarted ? PatienceToEnd : PatienceToStart)) return;
  m_waitingSince = Clock::Now();  // ask only once: leaving takes a while
  if (!m_match.isStarted) return FindController<IConnectionController>()->LeaveFailedMatch();
  EndBattle(static_cast<std::int16_t>(m_scene->TeamScore(Team::blue)),
            static_cast<std::int16_t>(m_scene->TeamScore(Team::red)));
}

bool BattleModeController::IsOver() const {
  const auto overtime = FindController<IOvertimeController>();
  const auto wagon = FindController<IWagonController>();
  const bool isHeld = overtime && overtime->IsOvertime() && wagon && wagon->Contact().blue > 0;
  return m_match.isEnded || (TimeToEnd() <= 0 && !isHeld);
}

// Begins the battle after the countdown, in which others have time to come. Players who are still loading then get a
// few seconds more. If there are too few players, the battle begins once nobody else has come for a while.
void BattleModeController::TryStart() {
  constexpr double Courtesy = 3, Patience = 5;  // seconds
  const std::size_t present = m_scene->AllPlayerModels().size();
  if (std::exchange(m_present, present) != present) m_waitingSince = Clock::Now();
  Room& room = Room::Current();
  if (PlayerLoadingExtention::IsLoading(room.Me())) return;
  if (m_match.start == Never) m_match.start = room.Time() + Countdown;
  if (room.Time() < m_match.start) return;
  const auto isLoading = [](const Ref<RoomPlayer>& player) { return PlayerLoadingExtention::IsLoading(*player); };
  const bool isAnyoneComing = std::ranges::any_of(room.Players(), isLoading) && room.Time() < m_match.start + Courtesy;
  const bool isFull = static_cast<int>(present) >= m_rules->Parameters().MinPlayersCount;
  if ((isFull && !isAnyoneComing) || Clock::Now() > m_waitingSince + Patience) StartBattle();
}

void BattleModeController::StartBattle() {
  SendToSpawns();
  m_view->Call<&BattleModeController::BattleStartActive>(To::All,
                                                         Room::Current().Time() + m_rules->Parameters().MatchDuration);
}

// Players begin at the places where they have waited. Those who are still loading find places by themselves.
void BattleModeController::SendToSpawns() {
  const auto spawns = FindController<RespawnsCollection>();
  if (!spawns) return;
  const RespawnsCollection::Places& all = spawns->All();
  for (const Ref<PlayerModel>& player : m_scene->AllPlayerModels()) {
    const Ref<RoomPlayer> owner = player->IsPlayer ? player->PhotonView->Controller() : nullptr;
    const auto here =
        std::ranges::find_if(all, [&](const auto& place) { return place->Has(*player->PlayerTransform); });
    if (!owner || here == all.end()) continue;
    m_view->Call<&BattleModeController::EndTickToStart>(*owner, player->PhotonView->netId,
                                                        static_cast<std::int32_t>(here - all.begin()));
  }
}

void BattleModeController::TryStop() {
  m_rules->Update(*m_scene);
  if (TimeToEnd() <= 0) m_rules->TimeIsUp();
  m_rules->MatchFinished() ? m_view->Call<&BattleModeController::StopBattle>(To::All) : TryCloseRoom();
}

// Waits before it sends the result: kills from before the stop, and what they bring to the teams, are still under way.
// Over a slow connection that takes longer.
void BattleModeController::TryEnd() {
  constexpr double Least = 1, Most = 3, RoundTrips = 6;  // seconds; seconds; of the slowest player
  double ping = 0;
  for (const Ref<StatPlayer>& row : m_scene->PlayersStats()) ping = std::max(ping, row->ping / 1000.0);
  if (m_match.hasResult || Clock::Now() < m_match.stopped + std::clamp(RoundTrips * ping, Least, Most)) return;
  m_match.stopped = Never;
  SendResult();
}

// Gives everybody the master's table, since the clients' own tables may differ. If the master leaves meanwhile, the
// next one sends its table, too: with AllInOrder all clients end up with the same one.
void BattleModeController::SendResult() {
  for (const Ref<StatPlayer>& row : m_scene->PlayersStats()) {
    const Ref<NetObject> player = row->PlayerModel ? row->PlayerModel->PhotonView : nullptr;
    if (!player) continue;  // the player has just left
    player->Call<&PointsController::SetStats>(To::AllInOrder, row->deaths, row->kills, row->assists);
    player->Call<&PointsController::SetPoints>(To::AllInOrder, row->points);
  }
  m_view->Call<&BattleModeController::EndBattle>(To::AllInOrder,
                                                 static_cast<std::int16_t>(m_scene->TeamScore(Team::blue)),
                                                 static_cast<std::int16_t>(m_scene->TeamScore(Team::red)));
}

void BattleModeController::MoveEnd(double to) {
  if (to != m_match.end) m_view->Call<&BattleModeController::BattleStartActive>(To::All, to);
}

void BattleModeController::TryCloseRoom() {
  const RoomSettings& room = Room::Current().Settings();
  const double left = m_match.usualEnd - Room::Current().Time();  // not `end`: that is put off again if a lead is lost
  if (left > m_rules->Parameters().ClosingTime || (!room.open && !room.visible)) return;
  const auto connection = FindController<IConnectionController>();
  connection->CloseRoom();
  ClientServerController::Request().HideBattleRoom(connection->CurrentRoomID());
}

void BattleModeController::SendRoomInfo() {
  constexpr double Interval = 5;  // seconds
  if (Clock::Now() < m_nextInfo) return;
  m_nextInfo = Clock::Now() + Interval;
  const auto wagon = FindController<IWagonController>();
  BattleRoomInfo info{.room = FindController<IConnectionController>()->CurrentRoomID(),
                      .started = m_match.isStarted,
                      .time_left = TimeToEnd(),
                      .lead = "none",
                      .wagon = wagon ? wagon->DistanceRatio() : 0};
  if (HasTeams()) {
    info.red = m_scene->TeamScore(Team::red);
    info.blue = m_scene->TeamScore(Team::blue);
  } else {
    const std::vector<Ref<StatPlayer>> stats = m_scene->PlayersStats();
    info.lead = stats.empty() ? std::nullopt : std::optional(stats.front()->PlayerName());
  }
  ClientServerController::Request().SendBattleRoomInfo(info);
}

void BattleModeController::ListCalls(Calls& calls) {
  using T = BattleModeController;
  calls.On<From::Master, &T::EndTickToStart, &T::BattleStartActive, &T::TimeReset, &T::StopBattle, &T::EndBattle>();
}

// What newcomers and the next master get to know of the match.
void BattleModeController::WriteState(ByteWriter& to) {
  to.Put(m_match.isFirstKill, m_match.isBotsSpawned, m_match.start, m_match.end, m_match.usualEnd);
}

void BattleModeController::ReadState(ByteReader& from) {
  const bool isFirstKill = from.Get<bool>(), isBotsSpawned = from.Get<bool>();
  const auto start = from.Get<double>(), end = from.Get<double>(), usualEnd = from.Get<double>();
  if (!from.Ok()) return;
  m_match.isBotsSpawned = isBotsSpawned;
  m_match.start = start;
  if (end == Never) return;
  m_match.isFirstKill |= isFirstKill;
  SetClock(end, usualEnd);
}

void BattleModeController::EndTickToStart(std::int32_t player, std::int32_t spawnIndex) {
  constexpr double Slack = 5;                        // seconds by which this call may be late
  if (Clock::Now() > m_match.begun + Slack) return;  // too late: the battle is on
  const Ref<IGamePlayerController> me = PlayerWith(player);
  if (!me || !me->IsCurrentPlayer()) return;
  me->OnPlayerControllerInitialized([me, spawnIndex] { me->ResetPlayerOnStartMatch(spawnIndex); });
}

// The master calls it as the battle begins, and again when it moves the battle's end.
void BattleModeController::BattleStartActive(double end) { SetClock(end, m_match.isStarted ? m_match.usualEnd : end); }

void BattleModeController::SetClock(double end, double usualEnd) {
  constexpr double Longest = 3600;  // seconds; generous, since developers may tune the duration
  const double latest = m_match.isStarted ? m_match.usualEnd : Room::Current().Time() + Longest;
  if (!IsForDevelopers() && std::max(end, usualEnd) > latest) return;  // a cheating master can't make a battle endless
  m_match.end = end;
  m_match.usualEnd = usualEnd;
  if (std::exchange(m_match.isStarted, true)) return;
  m_match.begun = Clock::Now();
  Broadcaster::Raise(BattleStarted{CurrentMode()});
  if (IsReported()) TellStart();
}

// Whether analytics hear of this battle: not in developers' modes, nor once the player has left the match.
bool BattleModeController::IsReported() const { return !IsForDevelopers() && Matches().CurrentMatchInfo(); }

void BattleModeController::OnTimeReset() { m_view->Call<&BattleModeController::TimeReset>(To::All); }

void BattleModeController::TimeReset() {
  if (m_match.isStarted) m_match.end = Room::Current().Time();
}

void BattleModeController::StopBattle() {
  if (std::exchange(m_match.isEnded, true)) return;
  m_match.stopped = Clock::Now();
  if (const auto input = FindController<IInputController>()) input->ChangeStateControls(false);
}

// If the master leaves, the next one may call this again: the second call changes nothing. A player who is still
// loading has missed the battle, and leaves without a result.
void BattleModeController::EndBattle(std::int16_t blue, std::int16_t red) {
  StopBattle();
  if (std::exchange(m_match.hasResult, true)) return;
  if (PlayerLoadingExtention::IsLoading(Room::Current().Me())) {
    return FindController<IConnectionController>()->LeaveFailedMatch();
  }
  EndBattleScene::SetData(BattleFinishedData::Of(blue, red, *m_scene, *this));
  const Ref<BattleFinishedData> result = EndBattleScene::LastBattleFinishedData();
  if (IsReported()) TellEnd(*result, m_statistics, m_scene->BattleFrameRateMean());
  Broadcaster::Raise(BattleFinished{result});
}

static const Registered<BattleModeController> registered;

}  // namespace game

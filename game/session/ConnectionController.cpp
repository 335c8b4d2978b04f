#include "game/session/ConnectionController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/net/NetObject.h"
#include "game/battle/BattleEvents.h"
#include "game/data/Config.h"
#include "game/data/ModeData.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/frames/OnMainThread.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/Collections.h"
#include "game/gui/dialogs/BusyToken.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/server/Request.h"
#include "game/meta/server/ServerEvents.h"
#include "game/meta/server/ServerManager.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/records/LocalPlayerData.h"
#include "game/player/records/RoomPlayerFlags.h"
#include "game/session/IClientStatusController.h"
#include "game/session/match/IMatchController.h"
#include "game/session/room/RoomEvents.h"
#include "game/startup/LoadingScene.h"
#include "game/startup/tasks/LoadRoomTask.h"

namespace game {
namespace {

// Goes with the command "room_enter_error".
struct RoomEnterError {
  std::string r;  // the room's name
};

constexpr double PAUSE_DISCONNECT_THRESHOLD = 20;  // seconds

Request& Server() { return ClientServerController::Request(); }

Ref<SceneObject> FindTemplate(std::string_view name) {
  return TheGame::ioc().getClass<IResourceManager>()->GetResource<SceneObject>(name);
}

// Makes another player the master, preferably one who is ready; with `mustBeReady` only such a player. False: the
// master stays the same.
bool HandMasterOn(bool mustBeReady) {
  Room& room = Room::Current();
  std::vector<Ref<RoomPlayer>> others = room.Players();
  std::erase(others, Ref(room.Me()));
  const auto isReady = [](const Ref<RoomPlayer>& player) {
    return !PlayerPauseExtention::InPause(*player) && !PlayerLoadingExtention::IsLoading(*player);
  };
  const Ref<RoomPlayer>* next = FirstOrAny(others, isReady);
  if (!room.IsMaster() || !next || (mustBeReady && !isReady(*next))) return false;
  room.SetMaster(**next);
  room.Flush();
  return true;
}

}  // namespace

ConnectionController::ConnectionController() : m_awakeAt(Clock::Uptime()) {}
ConnectionController::~ConnectionController() = default;

void ConnectionController::OnCreate() {
  NetObject::FindTemplate() = FindTemplate;
  Engine::Current().At(Phase::Input) += {this, &ConnectionController::EndLongPause};
  Engine::Current().At(Phase::Input) += {this, &ConnectionController::NoticeSleep};
  ListenToRoom();
  ListenToBus();
  m_reconnection.Restarting += {this, &ConnectionController::LeaveMatch};
  m_reconnection.Failed +=
      {this, [this] { OnDisconnected.Raise(DisconnectCause::ExceptionOnConnect, nullptr, /*showError=*/true); }};
  ControllersManager::Instance().AddController(this);
}

void ConnectionController::OnDestroy() { Room::Current().Leave(); }

void ConnectionController::ListenToRoom() {
  Room& room = Room::Current();
  room.ClearMyProperties();
  room.Connected += {this, [this] { OnConnectionSuccess.Raise(); }};
  room.CameToLounge += {this, &ConnectionController::OnLounge};
  room.Entered += {this, &ConnectionController::OnEntered};
  // A refusal no longer matters once the player is on the way to another room.
  const auto ifWanted = [this](auto answer) {
    return [this, answer] {
      if (!WantsToBeElsewhere()) answer();
    };
  };
  room.CreateFailed += {this, ifWanted([this] { FailEntry(PhotonErrorCode::RoomCreationFailed); })};
  room.JoinFailed += {this, ifWanted([this] { OnJoinFailed(); })};
  room.RandomJoinFailed += {this, ifWanted([this] { m_plan.EnterOwn(); })};
  room.ConnectFailed += {this, [this](int cause) { Disconnection(DisconnectCause{cause}, {}, /*showError=*/false); }};
  room.Lost += {this, [this](int cause) { OnRoomServiceLost(DisconnectCause{cause}); }};
  room.PlayerEntered += {this, [this](RoomPlayer& player) { OnNewUserJoinRoom.Raise(player); }};
  room.PlayerLeft += {this, [this](RoomPlayer& player) { OnUserLeftRoom.Raise(player); }};
  room.MasterSwitched += {this, &ConnectionController::OnMasterSwitched};
  room.LevelLoading += {this, &ConnectionController::OnLevelLoading};
}

void ConnectionController::ListenToBus() {
  Broadcaster::On<PlayerCreated>() += {this, &ConnectionController::OnPlayerCreated};
  Broadcaster::On<LobbyPlayerInstantiated>() += {this, [] { PlayerLoadingExtention::SetIsLoading(false); }};
  Broadcaster::On<MetaServerDisconnect>() += {this, &ConnectionController::OnServerLost};
  Broadcaster::On<BattleStarted>() += {this, [this] { m_hasSearchedAgain = false; }};
  Broadcaster::On<BattleFinished>() += {this, &ConnectionController::OnBattleFinished};
  Broadcaster::On<BattleMatchMakerCreated>() += {this, &ConnectionController::OnMatchController};
  Broadcaster::On<ConnectToLobby>() += {this, &ConnectionController::OnConnectToLobby};
}

void ConnectionController::OnMatchController(const BattleMatchMakerCreated& created) {
  m_match = created.matches;
  m_match->Battle().StartRequest += {this, &ConnectionController::OnStartRequest};
  m_match->Battle().InviteRequest += {this, &ConnectionController::StartJoinMatch};
  m_match->Battle().MatchDestroyed += {this, &ConnectionController::LeaveFailedMatch};
}

// Tells the server that the player couldn't enter: it takes them out of the match, and sends nobody else there for now.
void ConnectionController::ReportFailedMatch() const {
  if (m_plan.type != game::RoomType::Game) return;  // the match ended before this client went to its room
  if (m_plan.name.empty()) return CinderLog::LogError("Invalid match request");
  Server().Command(ClientServerCommands::room_enter_error, WriteJson(RoomEnterError{m_plan.name}));
}

void ConnectionController::LeaveFailedMatch() {
  ReportFailedMatch();
  m_plan = {};
  m_lastMatchRoom.clear();
  const bool isFirst = !std::exchange(m_hasSearchedAgain, true);
  if (!isFirst) OnEnterRoomFailed.Raise();
  StartJoinLobbyRoom();
  m_isToSearch = isFirst;
}

void ConnectionController::StartJoinLobbyRoom() {
  LeaveMatch();
  m_isToSearch = false;
  m_isLobbyAwaited = true;
  Server().JoinLobby();
  StartRoutine(ShowLongWait());
}

// Tells the player to wait, but not at once: most answers come before that could be read.
Routine ConnectionController::ShowLongWait() {
  co_await seconds(1);
  if (!m_isLobbyAwaited) co_return;
  const BusyToken busy("WAITING FOR SERVER");
  co_await until([this] { return !m_isLobbyAwaited; });
}

void ConnectionController::OnConnectToLobby(const ConnectToLobby& lobby) {
  if (std::exchange(m_isLobbyAwaited, false)) GoTo(RoomPlan::Lobby(lobby.room));
}

void ConnectionController::GoTo(const RoomPlan& plan) {
  LoadingScene::LoadIfNeed([self = Ref(this), plan] {
    if (!self) return;
    self->m_way.Stop();
    self->EndLoadingTask();
    self->OnRoomConnectionStarted.Raise();
    self->m_way = self->StartRoutine(self->EnterRoom(plan));
  });
}

// A room can be entered only from the lounge, so this waits until the client is there.
Routine ConnectionController::EnterRoom(RoomPlan plan) {
  constexpr double Patience = 3;  // seconds that a battle's room may take to open
  Room& room = Room::Current();
  LeaveRoom();
  for (; room.Now() != Room::State::Lounge; co_await nextFrame()) {
    if (room.Now() == Room::State::Offline && !room.Connect(Config::Instance().PhotonRoom)) {
      co_return Disconnection(DisconnectCause::ExceptionOnConnect, {}, /*showError=*/false);
    }
  }
  m_plan = std::move(plan);
  m_latestEntry = Clock::Now() + Patience;
  StartLoadingTask();
  if (!m_plan.Enter()) FailEntry(PhotonErrorCode::RoomJoinFailed);
}

// Tries again, since a guest may be invited before the room service has heard from the host that the room is open.
Routine ConnectionController::EnterAgain() {
  co_await seconds(0.5f);
  if (!m_plan.Enter()) FailEntry(PhotonErrorCode::RoomJoinFailed);
}

void ConnectionController::LeaveRoom() {
  Room& room = Room::Current();
  if (room.Leave()) OnLeaveRoom.Raise();
  m_wasRejoined = false;
  room.ClearMyProperties();
}

bool ConnectionController::WantsToBeElsewhere() const { return m_way.IsRunning() || m_isLobbyAwaited; }

void ConnectionController::OnLounge() {
  m_isConnected = true;
  Room::Current().SetMyName(NickName());
}

void ConnectionController::OnEntered() {
  if (WantsToBeElsewhere()) return LeaveRoom();
  m_hasTriedSilently = false;
  if (m_plan.type == game::RoomType::Game) {
    m_wasRejoined = CurrentRoomID() == m_lastMatchRoom;
    if (!m_wasRejoined) LocalPlayerData::DeleteSnapshot();  // the snapshot is of another match
    m_lastMatchRoom = CurrentRoomID();
  }
  OnEnterRoom.Raise();
  PlayerLoadingExtention::SetIsLoading(true);
  Room::Current().LoadLevel(m_plan.map);  // not the scene that the master names: that may be none, or a wrong one
}

bool ConnectionController::JoinRandomRoom(game::RoomType type, GameModeType mode, std::string_view sceneName) {
  m_plan = {.type = type, .mode = mode, .map = std::string(sceneName)};
  return m_plan.Enter();
}

bool ConnectionController::JoinGameRoom(std::string_view roomId) {
  m_plan.type = game::RoomType::Game;
  m_plan.name = roomId;
  return Room::Current().Join(m_plan.name);
}

// A battle's room may not be open yet, so this tries again for a while. If a lobby is full, the player gets a new one.
void ConnectionController::OnJoinFailed() {
  if (m_plan.type == game::RoomType::Game && Clock::Now() < m_latestEntry) {
    m_way = StartRoutine(EnterAgain());
    return;
  }
  const bool isInstead =
      m_plan.type == game::RoomType::Lobby && !std::exchange(m_plan.name, {}).empty() && m_plan.EnterOwn();
  if (!isInstead) FailEntry(PhotonErrorCode::RoomJoinFailed);
}

void ConnectionController::FailEntry(PhotonErrorCode code) {
  EndLoadingTask();
  LeaveRoom();
  if (m_plan.type == game::RoomType::Game) {
    LeaveFailedMatch();
  } else {
    m_plan = {};
    OnEnterRoomFailed.Raise();
  }
  Server().PhotonError(PhotonError(code));
}

void ConnectionController::OnLevelLoading(std::shared_ptr<SceneLoad> load) {
  if (load) return;
  CinderLog::LogError("The room's scene {0} can't be loaded", m_plan.map);
  FailEntry(PhotonErrorCode::RoomJoinFailed);
}

void ConnectionController::StartLoadingTask() {
  m_loading = std::make_unique<LoadRoomTask>();
  const auto tell = [this](std::string_view end) {
    return [this, end](ILoadingTask& task) {
      CinderLog::Log("Match bundle loading {0}", end);
      OnRoomLoaded(task);
    };
  };
  m_loading->Complete += {this, tell("finished")};
  m_loading->Error += {this, tell("error")};
  m_loading->Start();
}

void ConnectionController::OnRoomLoaded(ILoadingTask&) {
  OnRoomLoadedAndInitialized.Raise();
  EndLoadingTask();
  if (m_plan.type == game::RoomType::Lobby && std::exchange(m_isToSearch, false)) m_match->Battle().TryAgain();
}

void ConnectionController::EndLoadingTask() {
  if (const std::unique_ptr<LoadRoomTask> task = std::move(m_loading)) task->Stop();
}

float ConnectionController::CurrentConnectionProgress() const { return m_loading ? m_loading->Progress() : 0; }

void ConnectionController::OnPlayerCreated(const PlayerCreated& created) {
  if (created.player.IsCurrentPlayer()) PlayerLoadingExtention::SetIsLoading(false);
  if (!created.player.IsBotControl()) TrySetCurrentRoomVisibleAndOpen(true);
}

void ConnectionController::OnBattleFinished() { CloseRoom(); }

void ConnectionController::CloseRoom() {
  Room::Current().SetProperties({{std::string(RoomPropertyKeys::EndMatch), true}});
  TrySetCurrentRoomVisibleAndOpen(false);
}

void ConnectionController::TrySetCurrentRoomVisibleAndOpen(bool on) {
  Room& room = Room::Current();
  const RoomSettings& settings = room.Settings();
  if (!room.IsMaster() || (settings.open == on && settings.visible == on)) return;
  if (on && settings.properties.Get<bool>(RoomPropertyKeys::EndMatch)) return;
  room.SetOpen(on);
  room.SetVisible(on);
  room.Flush();  // else those whom the meta server invites now would find it closed
}

void ConnectionController::OnMasterSwitched(RoomPlayer& master) {
  OnMasterClientWasSwitched.Raise(master.userId);
  if (!Room::Current().IsMaster()) return;
  if (PlayerLoadingExtention::IsLoading(master) && HandMasterOn(/*mustBeReady=*/true)) return;
  if (m_plan.type != game::RoomType::Game) return;
  const std::string status = TheGame::ioc().getClass<IClientStatusController>()->GetCurrentStatus();
  Server().Command(ClientServerCommands::battle_master_chng, status);
}

GameModeType ConnectionController::RoomGameMode() const {
  const Room& room = Room::Current();
  if (room.Now() != Room::State::Inside) return GameModeType::Test;
  constexpr auto none = static_cast<std::int32_t>(GameModeType::None);
  return GameModeType{room.Settings().properties.Get<std::int32_t>(RoomPropertyKeys::Mode, none)};
}

std::string ConnectionController::NickName() const { return Profile().Name(); }

void ConnectionController::SetNickName(std::string_view name) {
  if (name.empty()) return;
  Room::Current().SetMyName(std::string(name));
  Profile().SetName(std::string(name));
}

void ConnectionController::OnServerLost(const MetaServerDisconnect& loss) {
  // A silent server may speak again. Without this it might lead the player into a battle while the screen says that it
  // is gone.
  ServerManager::Instance()->StopMainServer();
  constexpr double TimeToHear = 5;  // seconds; a loss so soon after a pause is due to the pause, and isn't shown
  const bool wasGivenUp = !loss.error && m_resumedAt && Clock::RealNow() - *m_resumedAt < TimeToHear;
  Disconnection(loss.cause, loss.error ? std::optional(*loss.error) : std::nullopt, /*showError=*/!wasGivenUp);
}

void ConnectionController::OnRoomServiceLost(DisconnectCause cause) {
  Disconnection(cause, {}, /*showError=*/false);
  Server().PhotonError(PhotonError(PhotonErrorCode::DisconnectedFromPhoton));
}

// Calls Disconnect later, since whoever reports the loss may be in the midst of its work. If the game restarts before
// that, Disconnect isn't called.
void ConnectionController::Disconnection(DisconnectCause cause, std::optional<CS_ServerError> error, bool showError) {
  m_way.Stop();
  OnMainThread::Call(
      [self = Ref(this), restarts = m_reconnection.Restarts(), cause, error = std::move(error), showError] {
        if (!self || self->m_reconnection.Restarts() != restarts || self->m_reconnection.IsRestarting()) return;
        if (!showError && self->m_reconnection.IsUnderWay()) return;  // that reconnection covers this loss, too
        self->Disconnect(cause, error ? &*error : nullptr, showError);
      });
}

void ConnectionController::Disconnect(DisconnectCause cause, const CS_ServerError* error, bool showError) {
  LeaveMatch();
  m_way.Stop();
  EndLoadingTask();
  Room::Current().Disconnect();
  m_isConnected = m_isLobbyAwaited = false;
  m_plan = {};
  LeaveRoom();
  LoadingScene::LoadIfNeed({});
  // The player is told of a second loss on the way back: else losses and retries could go on for ever without a word.
  const bool isAgain = !showError && std::exchange(m_hasTriedSilently, true);
  OnDisconnected.Raise(cause, error, showError || isAgain);
}

void ConnectionController::LeaveMatch() {
  if (m_match && m_match->Battle().Matching()) m_match->Battle().TryLeaveCurrentMatch();
}

void ConnectionController::OnPause(bool isPaused) {
  PlayerPauseExtention::SetInPause(isPaused);
  if (isPaused) {
    Server().Command(ClientServerCommands::player_pause);
    m_pausedAt = Clock::Uptime();
    HandMasterOn(/*mustBeReady=*/false);
    Room::Current().Flush();
    return;
  }
  m_resumedAt = Clock::RealNow();
  EndLongPause();  // a phone stops the whole program, so nothing called this during the pause
  m_pausedAt = {};
}

// Leaves the room as soon as a pause is too long, not only at its end: else others would see this player stand there,
// and nobody could defeat them.
void ConnectionController::EndLongPause() {
  if (!m_pausedAt || Clock::Uptime() - *m_pausedAt <= PAUSE_DISCONNECT_THRESHOLD) return;
  m_pausedAt = {};
  Room::Current().Disconnect();
  Disconnection(DisconnectCause::DisconnectByClientTimeout, {}, /*showError=*/false);  // acts in the next frame
}

// A machine that sleeps stops the whole program, and tells it of no pause. Waking up counts like the end of one.
void ConnectionController::NoticeSleep() {
  const double last = std::exchange(m_awakeAt, Clock::Uptime());
  if (m_awakeAt - last > PAUSE_DISCONNECT_THRESHOLD) m_resumedAt = Clock::RealNow();
}

bool HasTeams() {
  const auto connection = FindController<IConnectionController>();
  return connection && HasTeams(connection->RoomGameMode());
}

void ReturnToLobby() {
  const auto connection = FindController<IConnectionController>();
  if (connection->CurrentRoomType() != RoomType::Lobby) connection->StartJoinLobbyRoom();
}

static const Registered<ConnectionController> registered;

}  // namespace game

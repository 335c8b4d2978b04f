#include "engine/core/Engine.h"
#include "game/data/Config.h"
#include "game/data/Locale.h"
#include "game/foundation/Broadcaster.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/OnMainThread.h"
#include "game/foundation/TheGame.h"
#include "game/gui/IGuiManager.h"
#include "game/meta/IGameModel.h"
#include "game/meta/server/ErrorData.h"
#include "game/meta/server/Request.h"
#include "game/meta/server/ServerManager.h"
#include "game/player/RoomPlayerFlags.h"
#include "game/services/StatisticSystem.h"
#include "game/session/ConnectionController.h"
#include "game/session/IMatchController.h"
#include "game/startup/IGameInitializer.h"
#include "game/startup/LoadingScene.h"
#include "game/startup/tasks/ExecuteOnResetTask.h"
#include "game/startup/tasks/LoadRoomTask.h"

// Every loss ends in Disconnect; from there the way leads through the server's status to a new start of the game.
namespace game {
namespace {

constexpr double PAUSE_DISCONNECT_THRESHOLD = 20;  // seconds

Ref<IGameModel> GameModel() { return TheGame::ioc().getClass<IGameModel>(); }

void StartTheGame() { GameModel()->StartTheGame(); }

void ReportSessionEnd() {
  std::optional<SessionEndEvent> end = StatisticSystem::CreateEvent<SessionEndEvent>();
  if (!end) return;
  end->ClientVersion = Config::Instance().Version;
  StatisticSystem::SendEvent(*end);
}

}  // namespace

void ConnectionController::OnMetaServerDisconnect(EventParams event) {
  const auto cause = event.Next<DisconnectCause>();
  Disconnection(cause, event.Next<std::optional<CS_ServerError>>(), /*showError=*/true);
}

void ConnectionController::OnSocketError(EventParams event) {
  Disconnection(event.Next<DisconnectCause>(), {}, /*showError=*/true);
}

void ConnectionController::OnRoomServiceLost(DisconnectCause cause) {
  Disconnection(cause, {}, /*showError=*/false);
  ClientServerController::Request().PhotonError(PhotonError(PhotonErrorCode::DisconnectedFromPhoton));
}

// Whoever reports a loss may be in the midst of its own work: the step comes later.
void ConnectionController::Disconnection(DisconnectCause cause, std::optional<CS_ServerError> error, bool showError) {
  m_way.Stop();
  OnMainThread::Call([self = Ref(this), resets = m_resets, cause, error = std::move(error), showError] {
    if (self && self->m_resets == resets) self->Disconnect(cause, error ? &*error : nullptr, showError);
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
  // A second loss on the way back would go round for ever without the player knowing why.
  const bool isAgain = !showError && std::exchange(m_hasTriedSilently, true);
  OnDisconnected.Raise(cause, error, showError || isAgain);
}

void ConnectionController::LeaveMatch() {
  if (m_match && m_match->Battle().Matching()) m_match->Battle().TryLeaveCurrentMatch();
}

void ConnectionController::OnPause(bool isPaused) {
  PlayerPauseExtention::SetInPause(isPaused);
  const double now = Clock::Utc();
  if (isPaused) {
    ClientServerController::Request().Command(ClientServerCommands::player_pause);
    m_pausedAt = now;
    HandMasterOn();
    Room::Current().Flush();
  } else if (now - m_pausedAt > PAUSE_DISCONNECT_THRESHOLD) {
    Disconnection(DisconnectCause::DisconnectByClientTimeout, {}, /*showError=*/false);
  }
}

void ConnectionController::TryReconnectToMeta() {
  if (std::exchange(m_isReconnecting, true)) return;
  GameModel()->GameInitializer().StopQueue();
  ServerManager::Instance()->StartCheckServerStatus({this, &ConnectionController::OnServerStatus},
                                                    {this, &ConnectionController::OnNoServerStatus});
}

void ConnectionController::OnServerStatus(const ServerStatus& status) {
  if (status.serverStatus == "ok") return HardReconnect(/*withDelay=*/false);
  m_isReconnecting = false;
  SetServerMaintenance(status.maintenanceTime);
}

void ConnectionController::OnNoServerStatus(const std::string&) {
  m_isReconnecting = false;
  OnDisconnected.Raise(DisconnectCause::ExceptionOnConnect, nullptr, /*showError=*/true);
}

void ConnectionController::HardReconnect(bool withDelay) {
  // What closes now must not ask for the same again.
  m_isReconnecting = true;
  LeaveMatch();
  if (const auto gui = TheGame::ioc().getClass<IGuiManager>()) gui->ImmediatelyCloseAllExcept({});
  ReportSessionEnd();
  if (withDelay) {
    Call(1, [this] { CleanUp(); });
  } else {
    CleanUp();
  }
}

void ConnectionController::CleanUp() {
  ExecuteOnResetTask().Start();
  ++m_resets;
  m_isReconnecting = false;
  LoadingScene::LoadIfNeed(StartTheGame);
}

void ConnectionController::SetServerMaintenance(double untilUnixSeconds) {
  const int left = ToInt(untilUnixSeconds - Clock::Utc());
  // While it lasts, the dialog puts the time left into the text.
  const std::string title = left > 0 ? Locale::TryGet("server_is_on_maintenance")
                                     : Locale::TryGet("server_is_on_maintenance", Locale::TryGet("comeback_later"));
  ControllersManager::Instance().Broadcaster().Invoke(
      BroadcasterEventCodes::ShowError, ErrorData{.Title = title, .Seconds = left, .Handler = [self = Ref(this)] {
                                                    if (self) self->TryReconnectToMeta();
                                                  }});
}

}  // namespace game

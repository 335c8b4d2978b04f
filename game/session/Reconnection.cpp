#include "game/session/Reconnection.h"

#include "engine/core/Engine.h"
#include "game/data/Config.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/frames/OnMainThread.h"
#include "game/gui/IGuiManager.h"
#include "game/meta/IGameModel.h"
#include "game/meta/server/ErrorData.h"
#include "game/meta/server/ServerManager.h"
#include "game/services/StatisticSystem.h"
#include "game/startup/IGameInitializer.h"
#include "game/startup/LoadingScene.h"
#include "game/startup/tasks/InitTasks.h"

namespace game {
namespace {

void StartTheGame() { Model().StartTheGame(); }

void ReportSessionEnd() {
  std::optional<SessionEndEvent> end = StatisticSystem::CreateEvent<SessionEndEvent>();
  if (!end) return;
  end->ClientVersion = Config::Instance().Version;
  StatisticSystem::SendEvent(*end);
}

Routine After(float delaySeconds, Delegate<> then) {
  co_await seconds(delaySeconds);
  then();
}

}  // namespace

void Reconnection::Try() {
  if (std::exchange(m_isUnderWay, true)) return;
  Model().GameInitializer().StopQueue();
  ServerManager::Instance()->StartCheckServerStatus({this, &Reconnection::OnServerStatus},
                                                    {this, &Reconnection::OnNoServerStatus});
}

void Reconnection::OnServerStatus(const ServerStatus& status) {
  if (status.serverStatus == "ok") return Restart(/*withDelay=*/false);
  m_isUnderWay = false;
  ShowMaintenance(status.maintenanceTime);
}

void Reconnection::OnNoServerStatus(const std::string&) {
  m_isUnderWay = false;
  Failed.Raise();
}

void Reconnection::Restart(bool withDelay) {
  m_isUnderWay = m_isRestarting = true;  // a dialog may call Try as it closes below; then Try does nothing
  Restarting.Raise();
  if (const auto gui = TheGame::ioc().getClass<IGuiManager>()) gui->CloseAll({}, false);
  ReportSessionEnd();
  if (withDelay) {
    CoroutineExtention::Run(After(1, {this, &Reconnection::StartAnew}));
  } else {
    StartAnew();
  }
}

// Ends the scene first, then the packages and services that its objects use, and starts the game again.
void Reconnection::StartAnew() {
  LoadingScene::LoadIfNeed([self = Ref(this)] {
    if (!self) return;
    ServerManager::Instance()->StopMainServer();  // else its end, if that is noticed only now, would be another loss
    ExecuteOnResetTask().Start();
    ++self->m_restarts;
    self->m_isUnderWay = self->m_isRestarting = false;
    StartTheGame();
  });
}

void Reconnection::ShowMaintenance(double untilUnixSeconds) {
  const int left = ToInt(untilUnixSeconds - Clock::Utc());
  // During the maintenance the dialog puts the time left into the text. If it lasts longer than announced, the text
  // asks to come back later.
  const std::string title = left > 0 ? Locale::TryGet("server_is_on_maintenance")
                                     : Locale::TryGet("server_is_on_maintenance", Locale::TryGet("comeback_later"));
  const auto tryAgain = [self = Ref(this)] {
    if (self) self->Try();
  };
  Broadcaster::Raise(ErrorData{.Title = title, .Seconds = left, .Handler = tryAgain});
}

}  // namespace game

#include "game/meta/server/ServerManager.h"

#include <limits>

#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "engine/core/Random.h"
#include "engine/net/Http.h"
#include "game/data/Config.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/IGameModel.h"
#include "game/meta/server/Pushed.h"
#include "game/meta/server/Request.h"
#include "game/meta/server/ServerEvents.h"
#include "game/meta/server/UpdateDialogs.h"
#include "game/services/ISocialManager.h"
#include "game/session/IClientStatusController.h"

namespace game {
namespace {

Ref<ServerManager> instance;

// None: the page isn't the server's but, for example, a hotel network's.
std::optional<ServerStatus> ReadStatus(const std::string& page) {
  ServerStatus status;
  if (!ReadJson(page, status)) return std::nullopt;
  const bool mayConnect = status.serverStatus == "ok" && status.versionStatus != "mustUpdate";
  const bool isValid = !status.serverStatus.empty() && (!mayConnect || !status.url.empty());
  return isValid ? std::optional(std::move(status)) : std::nullopt;
}

}  // namespace

Ref<ServerManager> ServerManager::Instance() { return instance; }
bool ServerManager::isConnectMainServer() { return instance && instance->m_mainServer.IsConnected(); }

void ServerManager::OnCreate() {
  instance = this;
  m_mainServer.Opened += {this, [this] { m_isCanLoginToMainServer = true; }};
  m_mainServer.Received += ServerHandlers::OnEvent;
  m_mainServer.Lost += {this, &ServerManager::OnLost};
}

void ServerManager::OnStart() {
  Broadcaster::On<LoadingQueueFinished>() += {this, &ServerManager::OnLoadingQueueFinished};
  Model().StartTheGame();
}

// Pushes are applied once a frame, in its first step.
void ServerManager::OnStep() {
  if (m_dispatchedIn == Clock::Frame()) return;
  m_dispatchedIn = Clock::Frame();
  m_mainServer.Dispatch();
}

void ServerManager::OnDestroy() { m_mainServer.Close(); }

void ServerManager::OnFrame() {
  if (std::exchange(m_isCanLoginToMainServer, false)) SignIn();
}

void ServerManager::StartCheckServerStatus(OnStatus onComplete, OnError onError) {
  if (!onComplete) onComplete = {this, &ServerManager::ServerStatusRequestOnComplete};
  if (!onError) onError = {this, &ServerManager::ServerStatusRequestOnError};
  StartRoutine(AskStatus(std::move(onComplete), std::move(onError)));
}

Routine ServerManager::AskStatus(OnStatus onComplete, OnError onError) {
  const Config& config = Config::Instance();
  const std::string url = Format(config.ServerStatusUrl, config.ServerType(), config.Version);
  CinderLog::Log("CheckServerStatus url = {0}", url);
  const HttpRequest request(url);
  co_await until([&] { return request.IsDone(); });

  const std::optional<ServerStatus> status = request.Error().empty() ? ReadStatus(request.Body()) : std::nullopt;
  if (status) {
    m_host = status->url;
    co_return onComplete(*status);
  }
  const std::string error = request.Error().empty() ? "this is no server status" : request.Error();
  CinderLog::Log("Error: {0}", error);
  onError(error);
}

void ServerManager::ServerStatusRequestOnComplete(const ServerStatus& status) {
  if (status.serverStatus != "ok") {
    return TheGame::ioc().getClass<IClientStatusController>()->SetServerMaintenance(status.maintenanceTime);
  }
  if (status.versionStatus == "actual") RunMainServer();
  if (status.versionStatus == "needUpdate") OfferUpdate({this, &ServerManager::RunMainServer});
  if (status.versionStatus == "mustUpdate") DemandUpdate();
}

void ServerManager::ServerStatusRequestOnError(const std::string&) {
  TheGame::ioc().getClass<IClientStatusController>()->Disconnect(DisconnectCause::MetaServerStatusExceptionOnConnect);
}

void ServerManager::RunMainServer() {
  const std::string address = m_host + "/socket.io/?EIO=4&transport=websocket";
  CinderLog::Log("Connect to {0}", address);
  m_mainServer.Open(address);
}

void ServerManager::TestChatMessage() {
  struct ChatMessage {
    std::string ch, msg;  // ch: the channel
  };
  const int number = Random::Shared().Below(std::numeric_limits<int>::max());
  ClientServerController::Request().Command(ClientServerCommands::chat,
                                            WriteJson(ChatMessage{"w", "Bla bla bla " + std::to_string(number)}));
}

void ServerManager::Send(std::string_view command, std::string_view json) { m_mainServer.Emit(command, json); }

void ServerManager::OnLost(bool isError) {
  Broadcaster::Raise(
      MetaServerDisconnect{isError ? DisconnectCause::ClientSocketError : DisconnectCause::ClientSocketClose});
}

// Starts the social manager, which signs in to the server once its own log-in has ended, whatever came of it.
void ServerManager::SignIn() {
  const Ref<ISocialManager> social = TheGame::ioc().getClass<ISocialManager>();
  social->Initialized -= {this, &ServerManager::OnSocialInitialized};
  social->Initialized += {this, &ServerManager::OnSocialInitialized};
  social->Init();
}

void ServerManager::OnSocialInitialized() {
  const Ref<ISocialManager> social = TheGame::ioc().getClass<ISocialManager>();
  social->Initialized -= {this, &ServerManager::OnSocialInitialized};
  social->Login(SocialPlatform::Google);
}

static const Registered<ServerManager> registered;

}  // namespace game

#pragma once
#include <string>
#include <string_view>

#include "engine/net/SocketIo.h"
#include "game/foundation/BaseGameObject.h"
#include "game/meta/server/ServerStatus.h"

namespace game {

// The channel to the meta server: asks whether it is up, then connects and signs in. Kept through all scenes.
class ServerManager final : public BaseGameObject {
 public:
  using OnStatus = Delegate<const ServerStatus&>;
  using OnError = Delegate<const std::string&>;  // what went wrong

  static Ref<ServerManager> Instance();
  static bool isConnectMainServer();

  // Calls either `onComplete` or `onError`. Without them the manager connects, or shows why it can't.
  void StartCheckServerStatus(OnStatus onComplete = {}, OnError onError = {});
  void RunMainServer();
  void StopMainServer() { m_mainServer.Close(); }
  void TestChatMessage();                                      // for developers: sends a text to the chat
  void Send(std::string_view command, std::string_view json);  // does nothing without a connection

  void OnCreate() override;
  void OnStart() override;
  void OnStep() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  void OnLoadingQueueFinished() { StartCheckServerStatus(); }
  Routine AskStatus(OnStatus onComplete, OnError onError);
  void ServerStatusRequestOnComplete(const ServerStatus& status);
  void ServerStatusRequestOnError(const std::string& error);
  void OnLost(bool isError);
  void SignIn();
  void OnSocialInitialized();

  SocketIo m_mainServer;
  std::string m_host;
  bool m_isCanLoginToMainServer = false;
  std::uint64_t m_dispatchedIn = 0;  // the frame in which pushes were applied last
};

}  // namespace game

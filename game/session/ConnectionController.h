#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Scene.h"
#include "engine/net/Room.h"
#include "game/foundation/BaseGameObject.h"
#include "game/meta/server/ServerError.h"
#include "game/session/IConnectionController.h"
#include "game/session/Reconnection.h"
#include "game/session/RoomPlan.h"

namespace game {

struct ILoadingTask;
struct IMatchController;
class LoadRoomTask;
struct ConnectToLobby;
struct BattleMatchMakerCreated;
struct PlayerCreated;
struct MetaServerDisconnect;

// Lives as long as the process.
class ConnectionController final : public BaseGameObject, public IConnectionController {
 public:
  ConnectionController();
  ~ConnectionController() override;

  void StartJoinLobbyRoom() override;
  void LeaveFailedMatch() override;
  void StartJoinMatch(const MatchStartData& match) override { GoTo(RoomPlan::Match(match, /*isHost=*/false)); }
  void TryReconnectToMeta() override { m_reconnection.Try(); }
  void HardReconnect(bool withDelay) override { m_reconnection.Restart(withDelay); }
  void SetServerMaintenance(double untilUnixSeconds) override { m_reconnection.ShowMaintenance(untilUnixSeconds); }

  bool IsConnected() const override { return m_isConnected; }
  game::RoomType CurrentRoomType() const override { return m_plan.type; }
  GameModeType RoomGameMode() const override;
  std::string CurrentRoomID() const override { return Room::Current().Name(); }
  float CurrentConnectionProgress() const override;
  bool WasRejoinedToPreviousMatch() const override { return m_wasRejoined; }
  std::string NickName() const override;
  void SetNickName(std::string_view name) override;

  void TrySetCurrentRoomVisibleAndOpen(bool on) override;
  void CloseRoom() override;

  // False: the room service takes no request now.
  bool JoinRandomRoom(game::RoomType type, GameModeType mode, std::string_view sceneName);
  bool JoinGameRoom(std::string_view roomId);

  // Call it when the connection to the room service is lost. Reconnects without a word; the player is told only if it
  // is lost once more before the client is in a room again.
  void OnRoomServiceLost(DisconnectCause cause);

  void OnCreate() override;
  void OnPause(bool isPaused) override;
  void OnDestroy() override;

 private:
  void ListenToRoom();
  void ListenToBus();

  // From room to room, always by way of the loading scene.
  void GoTo(const RoomPlan& plan);
  Routine EnterRoom(RoomPlan plan);
  Routine EnterAgain();
  void LeaveRoom();
  void OnEntered();
  void OnJoinFailed();
  void FailEntry(PhotonErrorCode code);

  // Loading the room's scene.
  void OnLevelLoading(std::shared_ptr<SceneLoad> load);
  void StartLoadingTask();
  void OnRoomLoaded(ILoadingTask& task);
  void EndLoadingTask();

  void ReportFailedMatch() const;
  bool WantsToBeElsewhere() const;  // true: already on the way to another room
  void OnLounge();
  void OnMasterSwitched(RoomPlayer& master);

  void OnMatchController(const BattleMatchMakerCreated& created);
  void OnStartRequest(const MatchStartData& match) { GoTo(RoomPlan::Match(match, /*isHost=*/true)); }
  Routine ShowLongWait();  // runs until the meta server names a lobby
  void OnConnectToLobby(const ConnectToLobby& lobby);
  void OnPlayerCreated(const PlayerCreated& created);
  void OnBattleFinished();

  // Disconnection is told of each lost connection, and calls Disconnect a little later.
  void Disconnection(DisconnectCause cause, std::optional<CS_ServerError> error, bool showError);
  void Disconnect(DisconnectCause cause, const CS_ServerError* error, bool showError);
  void OnServerLost(const MetaServerDisconnect& loss);
  void EndLongPause();
  void NoticeSleep();
  void LeaveMatch();

  Ref<IMatchController> m_match;
  RoomPlan m_plan;
  RoutineHandle m_way;       // the way to the room that was asked for last
  double m_latestEntry = 0;  // time until which this client tries to enter a battle's room
  std::unique_ptr<LoadRoomTask> m_loading;
  std::string m_lastMatchRoom;  // the battle's room that was entered last
  bool m_wasRejoined = false;
  bool m_isConnected = false, m_isLobbyAwaited = false;
  bool m_isToSearch = false;        // true: looks for another battle once the lobby is there
  bool m_hasSearchedAgain = false;  // true: a match has failed since a battle last began

  Reconnection m_reconnection;
  bool m_hasTriedSilently = false;    // true: has reconnected silently since a room was last entered
  std::optional<double> m_pausedAt;   // uptime when the pause began; none: not paused, or the room was left
  std::optional<double> m_resumedAt;  // real time when the last pause or sleep ended; none: there was none
  double m_awakeAt;                   // uptime in the last frame
};

}  // namespace game

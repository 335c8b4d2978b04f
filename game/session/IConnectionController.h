#pragma once
#include <string>
#include <string_view>

#include "engine/core/Event.h"
#include "game/meta/GameModeType.h"
#include "game/session/DisconnectCause.h"

namespace engine {
struct RoomPlayer;
}

namespace game {

struct CS_ServerError;
struct MatchStartData;

// Properties of every room. The first three can be searched for.
struct RoomPropertyKeys {
  static constexpr std::string_view Mode = "mode", Map = "mapScene", RoomType = "roomType", EndMatch = "EndMatchProp";
};

// Leads from room to room, and back after a lost connection. FindController finds it.
struct IConnectionController {
  virtual ~IConnectionController() = default;

  virtual void StartJoinLobbyRoom() = 0;  // asks the meta server for the lobby's name
  virtual void LeaveFailedMatch() = 0;    // leads to the lobby and, after a first failure, on to another match
  virtual void StartJoinMatch(const MatchStartData&) = 0;
  virtual void TryReconnectToMeta() = 0;
  virtual void HardReconnect(bool withDelay) = 0;  // starts the whole game again
  virtual void SetServerMaintenance(double untilUnixSeconds) = 0;

  virtual bool IsConnected() const = 0;
  virtual game::RoomType CurrentRoomType() const = 0;  // None: in no room
  virtual GameModeType RoomGameMode() const = 0;       // in no room: Test
  virtual std::string CurrentRoomID() const = 0;
  virtual float CurrentConnectionProgress() const = 0;  // 0..1, how much of the room's scene is loaded
  virtual bool WasRejoinedToPreviousMatch() const = 0;
  virtual std::string NickName() const = 0;
  virtual void SetNickName(std::string_view) = 0;

  virtual void TrySetCurrentRoomVisibleAndOpen(bool) = 0;  // master only
  virtual void CloseRoom() = 0;                            // nobody comes in any more

  Event<> OnConnectionSuccess, OnRoomConnectionStarted;
  Event<> OnEnterRoom, OnEnterRoomFailed, OnLeaveRoom;
  Event<> OnRoomLoadedAndInitialized;  // the scene is loaded, and this client's player is in it
  Event<RoomPlayer&> OnNewUserJoinRoom, OnUserLeftRoom;
  Event<const std::string&> OnMasterClientWasSwitched;                 // the new master's user id
  Event<DisconnectCause, const CS_ServerError*, bool> OnDisconnected;  // true: tell the player; false: retry silently
};

bool HasTeams();       // whether the present battle has teams
void ReturnToLobby();  // from whatever room; does nothing in the lobby

}  // namespace game

#pragma once
#include "game/foundation/Game.h"

namespace game {

// What the event bus carries. Behind each code: its arguments in order. Numbers are never reused.
enum class BroadcasterEventCodes : int {
  LoadingQueueFinished = -1,

  // Players and weapons
  LobbyPlayerInstantiated = 0,    // Ref<LobbyPlayerController>, bool controllable here
  LocalPlayerJumped = 1,          // bool: true at take-off, false on landing after a real fall; Ref<IWeaponController>
  PlayerCreated = 3,              // PlayerCreationEventData
  SetPlayerInFocus = 4,           // bool: came under the crosshair, or left it; Ref<IGamePlayerController>
  SetPlayerAsTarget = 5,          // raised on the target's scene object
  KillLocalEnemy = 6,             // bool: the killer is this client's own player; PlayerKilledData
  Shooted = 7,                    // Ref<WeaponController>
  Hited = 8,                      // raised on the object hit: Vec3 direction, RagdollForces
  DealDamageToSomebody = 9,       // nothing, or Ref<IGamePlayerController>: ask Count() first
  LocalPlayerBecomesDead = 10,    // PlayerWasKilledEventData; for every player who dies
  LocalDamageMessageSended = 11,  // int damage, bool critical, WeaponSlotType
  LocalPlayerAssistsSomebody = 12,  // PlayerKilledData
  LocalPlayerMoved = 13,            // Vec3: the way of this frame, in metres
  ActiveAbilityUsed = 14,           // std::string preset id
  LocalPlayerComboMade = 15,        // std::vector<ComboInfo>
  LocalPlayerAimed = 16,            // std::string weapon preset id
  CurrentPlayerBecomesDead = 17,    // PlayerWasKilledEventData

  // Interface
  UIPageStateChanged = 1000,  // PageViewStateChangeData
  WeaponSlotPressed = 1001,
  WeaponUgradeScreenInited = 1002,
  EnableMainRenderer = 1003,      // bool: false while a 3D preview covers the scene
  ControllSettingsOpened = 1004,  // bool: opened, or closed

  // Battle
  BattleStarted = 2000,                // GameModeType
  BattleFinished = 2001,               // Ref<BattleFinishedData>
  ScannableObjectStateChanged = 2002,  // Ref<RadarInstance>

  // Settings
  SettingsChanged = 3000,
  ButtonsConfigurationChanged = 3001,

  // Meta server
  PlayerInitedByServer = 4000,   // the first profile after the sign-in
  PlayerUpdatedByServer = 4001,  // every profile, the first included, before 4000
  MetaServerDisconnect = 4002,   // DisconnectCause, std::optional<CS_ServerError>
  GameConfigUpdatedByServer = 4003,
  Maintenance = 4004,       // std::int64_t: its start, unix seconds
  MatchReward = 4005,       // std::string: the push as JSON, here and below
  MatchStateUpdate = 4006,  // std::string
  MatchLeaved = 4007,       // std::string
  MatchCreate = 4008,       // std::string
  MatchInvite = 4009,       // std::string
  MatchNewUser = 4010,      // std::string
  ConnectToLobby = 4011,    // std::string: name of the lobby room
  MatchNewBot = 4012,       // std::string
  MatchDelBot = 4013,       // std::string
  DailyTasksUpdate = 4100,
  Error = 4102,        // CS_ServerError
  SocketError = 4103,  // DisconnectCause
  PurchaseSuccess = 4202,
  WeaponPurchaseSuccess = 4300,        // int weapon id
  WeaponUpgadePurchaseSuccess = 4301,  // int progression node id
  BattleMatchMakerCreated = 4302,      // Ref<IMatchController>
  ServerStatusOk = 4400,

  ShowError = 5000,  // ErrorData
  AllWeapons = 6000,
};

}  // namespace game

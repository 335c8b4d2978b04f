#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace engine {
class NetObject;
}

namespace game {

struct BattleFinishedData;
struct ComboInfo;
struct IGamePlayerController;
struct IRadarInstance;
struct IWeaponController;
struct PlayerKilledData;
struct PlayerWasKilledEventData;
struct RagdollForces;
enum class GameModeType : int;
enum class WeaponSlotType : std::uint8_t;

// What a battle raises on the broadcaster.

struct BattleStarted {
  const GameModeType& mode;
};
struct BattleFinished {
  const Ref<BattleFinishedData>& result;
};
struct PlayerCreated {  // anybody
  IGamePlayerController& player;
};
struct LocalPlayerBecomesDead {  // anybody, on every client
  const PlayerWasKilledEventData& kill;
};
struct ScannableObjectStateChanged {  // a scanner or a radar shows an opponent, or no longer
  IRadarInstance& target;
};
struct Hited {  // by a bullet, whatever it is; raised on its object
  const Vec3& direction;
  const RagdollForces& forces;
};
struct SetPlayerAsTarget {};  // by the aim assist, each frame; raised on the target's object

// This client's own player.

struct LocalPlayerArrived {};  // others see him stand there, two seconds before PlayerCreated
struct LocalPlayerJumped {
  const bool& isTakeOff;  // false: landed after a real fall
};
struct LocalPlayerMoved {
  const Vec3& way;  // of this frame, in metres
};
struct CurrentPlayerBecomesDead {
  const PlayerWasKilledEventData& kill;
};
struct LocalPlayerAimed {};
struct ActiveAbilityUsed {};
struct Shooted {
  IWeaponController& weapon;
};
struct DealDamageToSomebody {                // for the crosshair
  const Ref<IGamePlayerController>& victim;  // none: it isn't known who
};
struct SetPlayerInFocus {
  const Ref<IGamePlayerController>& enemy;  // under the crosshair; none: it has left
};
struct LocalDamageMessageSended {
  const int& damage;
  const bool& isCritical;
  const WeaponSlotType& slot;
  Ref<NetObject> victim = nullptr;  // somebody, or a thing like a dome
};
struct KillLocalEnemy {
  const bool& isMine;  // false: a bot of this client has done it
  const PlayerKilledData& report;
};
struct LocalPlayerAssistsSomebody {
  const PlayerKilledData& report;
};
struct LocalPlayerComboMade {
  const std::vector<ComboInfo>& combos;
};

}  // namespace game

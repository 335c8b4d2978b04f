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

// Events that a battle raises on the broadcaster.

struct BattleStarted {
  const GameModeType& mode;
};
struct BattleFinished {
  const Ref<BattleFinishedData>& result;
};
struct PlayerCreated {  // raised for every player, also for bots
  IGamePlayerController& player;
};
struct LocalPlayerBecomesDead {  // despite its name raised on every client, whoever has died
  const PlayerWasKilledEventData& kill;
};
struct ScannableObjectStateChanged {  // a scanner or a radar begins or stops showing an opponent
  IRadarInstance& target;
};
struct Hited {  // raised on the object that a bullet has hit
  const Vec3& direction;
  const RagdollForces& forces;
};
struct SetPlayerAsTarget {};  // raised by the aim assist in each frame, on its target's object

// Events of this client's own player.

struct LocalPlayerArrived {};  // other clients can see the player now; PlayerCreated comes two seconds later
struct LocalPlayerJumped {
  const bool& isTakeOff;  // false: the player has landed after a fall
};
struct LocalPlayerMoved {
  const Vec3& way;  // how far the player has moved in this frame, in metres
};
struct CurrentPlayerBecomesDead {
  const PlayerWasKilledEventData& kill;
};
struct LocalPlayerAimed {};
struct ActiveAbilityUsed {};
struct Shooted {
  IWeaponController& weapon;
};
struct DealDamageToSomebody {                // tells the crosshair to show a hit
  const Ref<IGamePlayerController>& victim;  // null: it isn't known who was hit
};
struct SetPlayerInFocus {
  const Ref<IGamePlayerController>& enemy;  // who is under the crosshair; null: nobody any more
};
struct LocalDamageMessageSended {
  const int& damage;
  const bool& isCritical;
  const WeaponSlotType& slot;
  Ref<NetObject> victim = nullptr;  // who was hit: a player, or a thing like a dome
};
struct KillLocalEnemy {  // raised for kills by this client's player and by any bot
  const bool& isMine;    // false: a bot's kill
  const PlayerKilledData& report;
};
struct LocalPlayerAssistsSomebody {
  const PlayerKilledData& report;
};
struct LocalPlayerComboMade {
  const std::vector<ComboInfo>& combos;
};

}  // namespace game

#pragma once
#include <span>
#include <string>

#include "game/player/IPlayerController.h"
#include "game/player/PlayerEvents.h"

namespace game {

enum class OutlineStates { None = -1, Default, NoDamage };

class PlayerControllersManager;
struct IPlayerMoveController;
struct IPlayerWeaponController;
struct IPlayerAbilityController;
struct IKillsController;
struct IPointsController;
struct IComboController;
struct IPlayerCameraController;
struct IAutoAimController;
class RuntimePlayerSkinController;
class PlayerEffectController;
class PlayerStateController;
class CharacterInfoModel;
class CameraInfoModel;

// A player or a bot in a battle. Every client has a copy of each; one of them is controllable and decides.
struct IGamePlayerController : IPlayerController {
  virtual Ref<game::PlayerControllersManager> PlayerControllersManager() const = 0;
  virtual Ref<IPlayerMoveController> PlayerMoveController() const = 0;
  virtual Ref<IPlayerWeaponController> PlayerWeaponController() const = 0;
  virtual Ref<IPlayerAbilityController> PlayerAbilityController() const = 0;
  virtual Ref<IPlayerCameraController> PlayerCameraController() const = 0;
  virtual Ref<IKillsController> KillsController() const = 0;
  virtual Ref<IPointsController> PointsController() const = 0;
  virtual Ref<IComboController> ComboController() const = 0;
  virtual Ref<IAutoAimController> AutoAimController() const = 0;
  virtual Ref<RuntimePlayerSkinController> SkinController() const = 0;
  virtual Ref<game::PlayerEffectController> PlayerEffectController() const = 0;
  virtual Ref<PlayerStateController> StateController() const = 0;
  virtual Ref<CharacterInfoModel> CharacterInfo() const = 0;
  virtual Ref<CameraInfoModel> CameraInfo() const = 0;  // none but for the local player
  virtual const game::PlayerInitializationData& PlayerInitializationData() const = 0;

  virtual const std::string& NickName() const = 0;
  virtual int CurrentAvatarIndex() const = 0;
  virtual int CurrentHp() const = 0;
  virtual int MaxHp() const = 0;
  virtual int DesiredHealth() const = 0;  // where a running heal will end
  virtual int CurrentArmor() const = 0;
  virtual int MaxArmor() const = 0;
  virtual bool IsDead() const = 0;
  virtual bool IsStunned() const = 0;
  virtual bool IsEnemy() const = 0;  // of this client's player

  virtual bool IsVisible() const = 0;  // from this client's camera
  virtual bool IsVisible(Vec3 from) const = 0;
  virtual bool IsVisible(Vec3 from, float distance, LayerMask) const = 0;
  virtual std::span<const Vec3> FindAimPoints() = 0;  // from feet to head

  virtual void AddHealthAndArmor(int hp, int armor) = 0;
  virtual void SetHealthAndArmor(int hp, int armor) = 0;  // 0 health: dead by its own hand
  virtual void ActivateImmortal(float absorbedShare, float seconds, bool showEffect) = 0;
  virtual void ActivateInvisibility(float seconds) = 0;
  virtual void StopInvisibility() = 0;
  virtual void TryStun() = 0;
  virtual void TryRespawnLocalPlayer() = 0;
  virtual void ResetPlayerOnStartMatch(int spawnIndex) = 0;

  // On the local player's copy.
  Event<const PlayerDamageEventData&> LocalPlayerGetsDamage;
  Event<const PlayerDeathEventData&> LocalPlayerStartDying, LocalPlayerBecomesDead;
  Event<IGamePlayerController&> LocalPlayerRespawned;
  Event<bool> LocalPlayerNearDeathStateChanged;

  // On the copies of others.
  Event<IGamePlayerController&> RemotePlayerRespawned, RemotePlayerDeathStateChanged;
  Event<const PlayerWasKilledEventData&> LocalPlayerKilledSomebody;  // on the victim
  Event<const RemotePlayerDamageDealEventData&> DamageDealedToRemotePlayer;
  Event<> SelectedAsTarget, TPSStartReloading;

  // On every copy.
  Event<const PlayerWasKilledEventData&> PlayerWasKilled;
  Event<bool> PlayerHealthUpdated;  // by damage; false: by anything else
  Event<bool> IsStunnedChanged, FocusedOnPlayer;
  Event<bool> eChangeTagPlayer;  // is an enemy
  Event<OutlineStates> eChangeOutline;
  Event<> AvatarUpdated;
};

}  // namespace game

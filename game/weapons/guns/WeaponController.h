#pragma once
#include <vector>

#include "engine/animation/Animator.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/TheGame.h"
#include "game/presentation/skin/ISkinAnimation.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/guns/AutoShoot.h"
#include "game/weapons/guns/Magazine.h"
#include "game/weapons/guns/WeaponModel.h"
#include "game/weapons/perks/WeaponAbility.h"

namespace game {

class BarrelSmokeNew_FX;
struct KillLocalEnemy;
class AnimationSyncController;
struct IAutoAimController;
struct IClientSettings;
class RendererManager;
void ColorNoDamage(RendererManager& renderer, bool isActive, Color color);
// Makes what a player holds look invisible, or usual again. Only the player itself and its opponents see a difference.
void ShowInvisibility(const IGamePlayerController& holder, const SceneObject& held, bool isInvisible);

// A gun: when it fires, how it is loaded, drawn, aimed with and put away. Its subclasses know what a shot does.
class WeaponController : public BaseGameObject, public IWeaponController {
 public:
  static LayerMask ShootableLayers();     // what a person's bullets can hit, and the crosshair can be on
  static LayerMask BotShootableLayers();  // what a bot's bullets can hit

  Event<> ShootedRemotely;   // another client has told of a shot of this gun
  Event<bool, bool> Updaed;  // raised each 1/60 s and at clicks: is somebody near the crosshair; is the trigger held
  const WeaponModel& Info() const { return m_info; }

  void Init(IPlayerWeaponController& owner, WeaponSlotType slot, const MainWeaponModel& equipped) override;
  SceneObject& Object() const override { return Component::Object(); }
  const WeaponContainer& Preset() const override { return *m_preset; }
  const MainWeaponModel& EquippedWeaponData() const override { return m_equipped; }
  WeaponSlotType SlotType() const override { return m_slotType; }
  Vec3 TracerPoint() const override;
  Ref<SceneObject> AimPivot() const override { return m_info.aimPivot; }

  int CurrentClipAmmo() const override { return m_magazine.clip; }
  int CurrentAmmo() const override { return m_magazine.reserve; }
  void EmulateHitToAwodSpikes() override;
  void ResetAmmo() override;
  void TryChangeAmmo(int rounds) override;
  void RestoreFormSnapshot(const LocalPlayerSnapshot::PlayerWeaponInfo& info) override;

  bool IsReloading() const override { return m_reloading.isOn; }
  float CurrentRechargeRate() const override { return m_rechargeRate; }
  float ReloadingProgress() const override;
  void Reload() override;
  void ReloadingProcess() override;

  bool IsActiveAim() const override { return m_isAimActive; }
  void ChangeStateAim(bool aim, bool force) override;
  float MoveSpeedModifier() const override;
  void ChangeMeshView(bool visible) override;
  void ChangeStateViewNoDamage(bool isActive, Color color) override;
  void SetRenderTexture(Ref<Texture> picture);  // a picture of the gun, for menus; destroys the previous one

  void ActivateWeapon() override;
  RoutineHandle DeactivateWeapon(bool force) override;

  bool UpdateCycle(const ShootQuestion& question) final;
  bool IsClickFire(const Ray& ray) override;
  void IsPressFire(bool isPress) override { m_isPressFire = isPress; }
  void OnUpdateInBackground() override;
  bool WasShoot() const override;

  void IsClickFire() override { ShootedRemotely.Raise(); }
  void DisableFire() override;
  void OnDamageTo(IGamePlayerController& victim, const DamageMessage& hit) override;

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

  static void Fields(auto&& field) {
    field(Names<&WeaponController::m_info>);
    field(Names<&WeaponController::m_animInfo>, Optional);
  }

 protected:
  // Called for each 1/60 s, several times in a long frame, so that no shot is lost. Returns whether it hurt somebody.
  virtual bool Cycle(const ShootQuestion& question);
  // Fires once in the direction of the look. Returns whether that hurt somebody.
  virtual bool Shoot(const Ray& ray) = 0;
  // Begins each shot: takes a round, starts the pause until the next one, shows the fire. False: the gun doesn't fire.
  bool ShootEmulated();
  void StartPause(float seconds);
  Ray GetRayShoot(const Ray& look);  // turns `look` by chance, by at most TotalSpread
  int GetDamage(Ref<IGamePlayerController> victim, Vec3 hit) const;
  void SpendRound();
  void OnEnemyHit();
  void PlayFire();
  virtual void ResetState();  // called when the gun is drawn or put away

  bool IsReady() const;
  bool IsPressed() const { return m_isPressFire; }
  bool HasAutoShoot() const;
  bool FireByItself(const ShootQuestion& question);

  const ServerWeaponContainer& Numbers() const { return m_equipped.ServerContainer; }
  IPlayerWeaponController& Owner() const { return *m_owner; }
  IGamePlayerController& Player() const { return *m_player; }
  Ref<AnimationSyncController> Animation() const { return m_animation; }

  Magazine m_magazine;

 private:
  struct Reloading {
    bool isOn = false, wasAiming = false;
    double doneTime = 0;
  };

  void OnSettingsChanged();
  void OnKill(const KillLocalEnemy& kill);
  // Seconds, with the effect of perks.
  float GetCurrentTimeForShoot() const;
  float GetRechargeTime() const;
  Ref<AnimatorController> CurrentAnimatorController() const;
  bool IsThroughScope() const { return m_isAimActive && m_preset->isSpriteAim; }
  Routine ChangeStateMeshAim(bool visible);
  void AnimateAim(bool aim) const;
  Routine Holster();

  void SpinUp();
  bool FireIfDue(const ShootQuestion& question);
  void OnEmptyClip();
  void OnShoot();
  void TryPerformSmokeFX();

  Routine ReloadCoroutine();
  void OnReloadingStarted(bool inBackground);
  void OnReloadingFinished(bool aborted);

  WeaponModel m_info;
  std::vector<SkinAnimInfo> m_animInfo;
  std::vector<Ref<RendererManager>> m_renderers;
  LazyInjection<IClientSettings> m_settings;

  // Set by Init.
  Ref<IPlayerWeaponController> m_owner;
  Ref<IGamePlayerController> m_player;
  Ref<AnimationSyncController> m_animation;
  Ref<IAutoAimController> m_autoAim;
  Ref<Camera> m_camera;  // null unless the local player holds the gun
  WeaponSlotType m_slotType{};
  MainWeaponModel m_equipped;
  Ref<WeaponContainer> m_preset;
  std::vector<std::unique_ptr<WeaponAbility>> m_abilities;

  bool m_isAimActive = false, m_isPressFire = false, m_isWarm = false;
  bool m_needReloadOnActive = false;  // the gun was drawn with an empty clip
  float m_acceleration = 0;           // seconds that the trigger has been held
  double m_nextShootTime = 0, m_lastShootTime = 0;
  float m_pause = 0;  // seconds from the last shot to the next, with the effect of perks
  AutoShoot m_autoShoot;
  Ref<BarrelSmokeNew_FX> m_currentSmokeFX;
  Ref<Texture> m_renderedWeapon;
  Reloading m_reloading;
  double m_reloadingAvailabilityTime = 0;
  float m_rechargeRate = 0;
  RoutineHandle m_reloadCoroutine, m_removeCoroutine, m_meshCoroutine;
};

}  // namespace game

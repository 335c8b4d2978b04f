#pragma once
#include "game/data/weapons/WeaponContainer.h"
#include "game/player/PlayerData.h"

namespace game {

class WeaponModel;
struct ShootQuestion {
  bool isSeeEnemy = false, isHighlightEnemy = false;
  Ray ray;
  bool isActiveShoot = false;
};
struct IWeaponController {
  virtual ~IWeaponController() = default;
  Event<> Shooted, AmmoChnaged, ReloadingStarted, ChangeWeaponRequest, MomentalHideCooldownShoot, WeaponActivated;
  Event<bool, bool> ReloadingStoped;                                     // aborted, needAim
  Event<float> HideCooldownShoot, CooldownStarted, ShowCooldownToShoot;  // seconds
  virtual SceneObject& Object() const = 0;
  virtual Ref<WeaponModel> Info() const = 0;
  virtual int CurrentClipAmmo() const = 0;
  virtual int CurrentAmmo() const = 0;
  virtual bool IsActiveAim() const = 0;
  virtual bool IsReloading() const = 0;
  virtual bool WasShoot() const = 0;
  virtual WeaponSlotType SlotType() const = 0;
  virtual bool UpdateCycle(const ShootQuestion&) = 0;
  virtual void ActivateWeapon() = 0;
  virtual RoutineHandle DeactivateWeapon(bool force) = 0;
  virtual bool IsClickFire(const Ray&) = 0;
  virtual void IsClickFire() = 0;
  virtual void IsPressFire(bool) = 0;
  virtual void Reload(float delay) = 0;
  virtual void ReloadingProcess(float delay) = 0;
  virtual void ResetState() = 0;
};

}  // namespace game

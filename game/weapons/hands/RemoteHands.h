#pragma once
#include "game/weapons/hands/Arms.h"

namespace engine {
class NetObject;
struct StateInfo;
}  // namespace engine

namespace game {

// The hands of anybody but the local player: they show what the player's own client tells.
class RemoteHands final : public Tracked {
 public:
  RemoteHands(IPlayerWeaponController& owner, Arms& arms, Component& host);  // created once all weapons are made

  // Shows the weapon that the player's client has named as the one in use. isFirst: it has named one for the first
  // time. Then a gun is in the hands at once, without being drawn.
  void TryUpdateRemoteWeaponState(int slot, WeaponInternalType inUse, bool isFirst);
  // Shows a shot that the player's client has reported. `target` is who was hit; null: a wall.
  void ShowShot(ShootInfo shot, Ref<NetObject> target, bool isHead);
  void ShowFire();
  void HoldFire(bool on);  // begins or ends a flamethrower's fire; also shows a bot's miss
  void Load();             // shows how the gun is loaded

 private:
  IGamePlayerController& Player() const { return *m_owner.PlayerController(); }
  bool IsLookingTowards(Vec3 point) const;
  void OnStateEntered(const StateInfo& state);
  void OnStateExited(const StateInfo& state);
  void BeginLife();
  void EndLife();
  Routine ActivateLater();
  Routine LoadOnceSeen(Ref<IWeaponController> gun);
  Routine KeepBurning(Ref<IWeaponController> gun);
  void TakeGun();
  void ActivateRemoteWeapon();
  void TakeInstead(Ref<SceneObject> other);  // takes knife or ability instead of the gun; null: empties the hands
  void TakeKnife();
  void PutKnifeAway();
  void TakeAbility();
  void PutAbilityAway();
  bool HoldsKnife() const { return m_other && m_arms.knife && m_other == Ref(m_arms.knife->Object()); }

  IPlayerWeaponController& m_owner;
  Arms& m_arms;
  Component& m_host;
  Ref<SceneObject> m_other;   // what is in the hands instead of the gun
  bool m_isFireHeld = false;  // also while knife, ability or nothing is seen in the hands
  RoutineHandle m_activation, m_loading, m_burning;
};

}  // namespace game

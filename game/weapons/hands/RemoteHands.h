#pragma once
#include "game/weapons/hands/Arms.h"

namespace engine {
class NetObject;
struct StateInfo;
}  // namespace engine

namespace game {

// Those of anybody else: they show what its own client tells.
class RemoteHands final : public Tracked {
 public:
  RemoteHands(IPlayerWeaponController& owner, Arms& arms, Component& host);  // with all weapons there

  // As its client's state says. isFirst: what was in use before this client came isn't seen being drawn.
  void TryUpdateRemoteWeaponState(int slot, WeaponInternalType inUse, bool isFirst);
  // A shot that its client has told of. target: whom it hit; none: a wall.
  void ShowShot(ShootInfo shot, Ref<NetObject> target, bool isHead);
  void ShowFire();
  void HoldFire(bool on);  // of a weapon that burns as long as it fires

 private:
  IGamePlayerController& Player() const { return *m_owner.PlayerController(); }
  bool IsLookingTowards(Vec3 point) const;
  void OnStateEntered(const StateInfo& state);
  void OnStateExited(const StateInfo& state);
  void BeginLife();
  void EndLife();
  Routine ActivateLater();
  void TakeGun();
  void ActivateRemoteWeapon();
  void TakeInstead(Ref<SceneObject> other);  // knife or ability, in place of what is held; none: empties the hands
  void TakeKnife();
  void PutKnifeAway();
  void TakeAbility();
  void PutAbilityAway();
  bool HoldsKnife() const { return m_other && m_arms.knife && m_other == Ref(m_arms.knife->Object()); }

  IPlayerWeaponController& m_owner;
  Arms& m_arms;
  Component& m_host;
  Ref<SceneObject> m_other;  // in the hands instead of the gun
  RoutineHandle m_activation;
};

}  // namespace game

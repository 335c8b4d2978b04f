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

  // As its client's state says. force: whatever is shown now.
  void TryUpdateRemoteWeaponState(int slot, WeaponInternalType inUse, bool force);
  // A shot that its client has told of. target: whom it hit; none: a wall.
  void ShowShot(ShootInfo shot, Ref<NetObject> target, bool isHead);
  void ShowFire();
  void HoldFire(bool on);  // of a weapon that burns as long as it fires

 private:
  IGamePlayerController& Player() const { return *m_owner.PlayerController(); }
  bool IsLookingTowards(Vec3 point) const;
  void OnStateEntered(const StateInfo& state);
  void OnStateExited(const StateInfo& state);
  void ShowAbility(bool on);
  void ShowKnife(bool on);
  void ActivateRemoteWeapon();
  Routine ActivateLater();
  void Hide();

  IPlayerWeaponController& m_owner;
  Arms& m_arms;
  Component& m_host;
  RoutineHandle m_activation;
};

}  // namespace game

#pragma once
#include <limits>

#include "engine/assets/Record.h"
#include "game/input/aim/IAutoAimController.h"
#include "game/player/PlayerComponent.h"

namespace game {

struct IBattleSceneController;
struct IGamePlayerController;
struct IPlayerWeaponController;
struct IWeaponController;
struct PlayerWeaponState;

// Looks for enemies near the middle of the local player's view.
class TargetFinderController final : public PlayerComponent, public ITargetFinderController {
 public:
  Ref<PlayerModel> Target() const override { return m_target; }
  float RadiusPercent() const override;
  Ref<PlayerModel> AimTarget() const { return m_aimTarget; }  // the visible enemy nearest to the view's middle

  Routine InitializationImpl() override;
  void OnPlayerInitialized() override;
  static void Fields(auto&& field) {
    PlayerComponent::Fields(field);
    using T = TargetFinderController;
    field(Names<&T::m_notTargetLayers, &T::m_autoAimDistance, &T::m_autoAimRadius>);
  }

 private:
  // A cone around the middle of the view: enemies in it count. Its radius is `radius` at `distance`, and
  // `radius * (1 - growth)` at `minDistance`.
  struct Cone {
    float radius, distance, minDistance, growth;
  };
  struct TargetInfo {  // where an enemy is, seen from the eye
    float distance, angle;
  };

  void UpdateNonBeh();
  void OnWeaponUpdated(IWeaponController&, const PlayerWeaponState& state);
  void StopLooking();
  void Search();
  void CheckTargets();
  TargetInfo InfoOf(const PlayerModel& enemy) const;
  bool IsVisible(const PlayerModel& enemy, const TargetInfo& info) const;
  bool FitsWeapon(const TargetInfo& info) const;
  float AimRatio(const TargetInfo& info) const;
  static float RatioIn(const Cone& cone, const TargetInfo& info);  // 0: on the cone's axis; 1: at its edge

  LayerMask m_notTargetLayers;
  float m_autoAimDistance = 1000, m_autoAimRadius = 10;

  Ref<IBattleSceneController> m_battleController;
  Ref<IGamePlayerController> m_playerController;
  Ref<IPlayerWeaponController> m_weaponController;
  Ref<IAutoAimController> m_autoAimController;
  Ref<SceneObject> m_cameraTransform;
  Ref<PlayerModel> m_target, m_aimTarget;
  Ref<IGamePlayerController> m_lastFocusedEnemy;  // the enemy under the crosshair
};

}  // namespace game

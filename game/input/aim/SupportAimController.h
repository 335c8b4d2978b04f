#pragma once
#include "game/data/weapons/SupportAimSettingsContainer.h"
#include "game/input/aim/IAutoAimController.h"
#include "game/player/PlayerComponent.h"

namespace engine {
class Camera;
class Collider;
}  // namespace engine

namespace game {

class TargetFinderController;
struct IGamePlayerController;
struct IInputController;
struct IPlayerMoveController;
struct IPlayerWeaponController;

// Leads the local player's view after an enemy who moves: while a finger turns it, and for a moment longer.
class SupportAimController final : public PlayerComponent, public IAutoAimController {
 public:
  const IAutoAimSettingsContainer& Settings() const override { return *m_settings; }
  Ref<PlayerModel> CurrentTarget() const override { return m_currentTarget; }
  bool InRect() const override { return m_inRect; }
  bool CenterInRect(const IAutoAimRectSettings& ofWeapon) const override;

  Routine InitializationImpl() override;
  void OnPlayerInitialized() override;
  void OnPlayerUnInitialized() override;
  static void Fields(auto&& field) {
    PlayerComponent::Fields(field);
    field(Names<&SupportAimController::m_settings>);
  }

 private:
  void OnLateUpdate();
  Ref<Collider> ChooseCollider() const;  // the target's head or body, whichever is nearer to the middle
  float Strength(bool targetMoves);
  void LeadView(Vec3 way, float strength);

  Ref<SupportAimSettingsContainer> m_settings;
  Ref<IGamePlayerController> m_playerController;
  Ref<IPlayerWeaponController> m_weaponController;
  Ref<IPlayerMoveController> m_playerMoveController;
  Ref<IInputController> m_inputController;
  Ref<TargetFinderController> m_targetController;
  Ref<Camera> m_mainCamera;
  Ref<SceneObject> m_cameraHolder;

  Ref<PlayerModel> m_currentTarget;
  bool m_inRect = false;
  double m_lastAutoAimTime = -1e9;
  Vec3 m_resultVelocitySmoothed{0};
};

}  // namespace game

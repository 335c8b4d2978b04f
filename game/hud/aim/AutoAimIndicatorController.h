#pragma once
#include "game/data/weapons/SupportAimSettingsContainer.h"
#include "game/player/PlayerComponent.h"

namespace engine {
class Camera;
}

namespace game {

struct IBattleSceneController;

// Tells how near an enemy is to the middle of the local player's view, while the gun in hand shows an AutoAimIndicator.
class AutoAimIndicatorController final : public PlayerComponent {
 public:
  // Raised in each frame, and changes gradually. 0: no enemy is near the middle of the view, 1: one is in it.
  Event<float> Updated;
  const game::AutoAimIndicatorData& AutoAimIndicatorData() const;

  void OnPlayerInitialized() override;
  void OnLateFrame() override;
  static void Fields(auto&& field) { PlayerComponent::Fields(field); }

 private:
  float FindCloseness() const;
  float ClosenessAt(float aside, float away) const;
  Vec3 FindClosestPoint(Vec3 body) const;

  Ref<IBattleSceneController> m_battleController;
  Ref<Camera> m_camera;
  bool m_isAskedFor = false;
  float m_lastDist = 0;
};

}  // namespace game

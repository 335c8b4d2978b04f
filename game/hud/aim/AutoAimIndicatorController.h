#pragma once
#include "game/data/weapons/SupportAimSettingsContainer.h"
#include "game/player/PlayerComponent.h"

namespace engine {
class Camera;
}

namespace game {

struct IBattleSceneController;

// How near an enemy is to the middle of the local player's view, as long as a gun is in hand that asks for it.
class AutoAimIndicatorController final : public PlayerComponent {
 public:
  Event<float> Updated;  // each frame; 1: somebody is right there. It takes a moment to follow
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

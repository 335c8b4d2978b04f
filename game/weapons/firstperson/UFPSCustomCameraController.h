#pragma once
#include "engine/animation/Motion.h"
#include "game/data/weapons/WeaponControllerContainers.h"
#include "game/player/IGamePlayerController.h"
#include "game/weapons/firstperson/CurveEvaluator.h"
#include "game/weapons/firstperson/UFPSCustomCharacterBehaviour.h"

namespace game {

// Shakes the local player's camera: it dips on landing, and rolls when hit or hurt by an explosion.
class UFPSCustomCameraController final : public UFPSCustomCharacterBehaviour {
 public:
  void OnGrounded(float) override { m_fall.Restart(); }
  void OnExplosion(float) override;

  void OnCreate() override;
  void OnFrame() override;
  static void Fields(auto&& field) { field(Names<&UFPSCustomCameraController::m_data>); }

 private:
  void OnHit(const PlayerDamageEventData& hit);

  Ref<UFPSCustomCameraControllerContainer> m_data;
  Ref<IGamePlayerController> m_player;
  Vec3 m_defaultPosition{0};
  CurveEvaluator m_fall;
  TurnSpring m_spring;
  double m_lastHitTime = -1e9;
  float m_damageStreak = 0;  // of hits that follow each other
};

}  // namespace game

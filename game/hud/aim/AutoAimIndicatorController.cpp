#include "game/hud/aim/AutoAimIndicatorController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/render/Camera.h"
#include "game/battle/IBattleSceneController.h"
#include "game/foundation/ControllersManager.h"
#include "game/input/aim/IAutoAimController.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {

const game::AutoAimIndicatorData& AutoAimIndicatorController::AutoAimIndicatorData() const {
  return Object().Find<IAutoAimController>()->Settings().IndicatorData();
}

void AutoAimIndicatorController::OnPlayerInitialized() {
  const Ref<IGamePlayerController> player = Object().Find<IGamePlayerController>();
  const Ref<IPlayerWeaponController> weapons = player->PlayerWeaponController();
  m_battleController = FindController<IBattleSceneController>();
  if (!player->IsCurrentPlayer() || !weapons || !m_battleController) return;
  m_camera = player->CameraInfo()->mainCamera;
  weapons->Updated += By(this, [this](IWeaponController&, const PlayerWeaponState& state) {
    m_isAskedFor = state.autoAimIndicatorVisible;
  });
}

void AutoAimIndicatorController::OnLateFrame() {
  if (!std::exchange(m_isAskedFor, false)) return;
  const float most = AutoAimIndicatorData().interpolationSpeed * Clock::FrameTime();
  m_lastDist = MoveTowards(m_lastDist, FindCloseness(), most);
  Updated.Raise(m_lastDist);
}

float AutoAimIndicatorController::FindCloseness() const {
  static const LayerMask Walls{~Layers::GetLayerMasks({"Enemy", "Player", "Ragdoll", "PlayerCollisionLayer"}).bits};
  const Vec3 eye = m_camera->Object().Position();
  float best = 1, closeness = 0;
  for (const Ref<PlayerModel>& enemy : m_battleController->EnemyModels()) {
    if (!enemy || !enemy->PlayerTransform || !enemy->Controller || enemy->Controller->IsDead()) continue;
    const Vec3 seen = m_camera->ToViewport(FindClosestPoint(enemy->PlayerTransform->Position()));
    const float aside = glm::distance(Vec2(seen), Vec2(0.5f));
    const float away = glm::distance(eye, enemy->PlayerTransform->Position());
    if (seen.z <= 0 || aside >= best || !enemy->Controller->IsVisible(eye, away, Walls)) continue;
    best = aside;
    closeness = ClosenessAt(aside, away);
  }
  return closeness;
}

float AutoAimIndicatorController::ClosenessAt(float aside, float away) const {
  const game::AutoAimIndicatorData& data = AutoAimIndicatorData();
  const float scale = data.curve.At(1 - away / data.playersDistanceThreshold);
  const float outer = std::max(data.maxDistance * scale, data.maxDistanceThreshold);
  const float inner = std::max(data.minDistance * scale, data.minDistanceThreshold);
  return std::clamp(InverseLerp(outer, inner, aside), 0.0f, 1.0f);
}

// For a player at `body`: the point of that body that is nearest to the middle of the view.
Vec3 AutoAimIndicatorController::FindClosestPoint(Vec3 body) const {
  constexpr float HalfHeight = 0.9f, Radius = 0.4f;
  const Vec3 eye = m_camera->Object().Position(), ahead = m_camera->Object().Forward();
  const Vec3 aimed = eye + ahead * std::max(glm::dot(body - eye, ahead), 0.0f);
  const Vec3 aside = ClampLength((aimed - body) * Vec3(1, 0, 1), Radius);
  return {body.x + aside.x, std::clamp(aimed.y, body.y - HalfHeight, body.y + HalfHeight), body.z + aside.z};
}

static const Registered<AutoAimIndicatorController> registered;

}  // namespace game

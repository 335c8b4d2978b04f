#include "game/weapons/hands/MeleeController.h"

#include <cmath>

#include "game/data/weapons/MeleeWeaponContainer.h"
#include "game/foundation/log/CinderLog.h"
#include "game/player/IGamePlayerController.h"

namespace game {

MeleeController::Reach MeleeController::Measure(const PlayerModel& model) const {
  const Vec3 way = model.PlayerTransform->Position() - m_camera->Position();
  return {glm::length(way), Angle(m_camera->Forward(), way)};
}

bool MeleeController::IsInVision(const PlayerModel& model, const Reach& reach) const {
  return reach.distance <= m_preset.failDistanceToAttack && reach.angle <= m_preset.failAngleToAttack &&
         !model.Controller->IsDead() && model.Controller->IsVisible();
}

// Whether the other player is nearer than the target, or clearly closer to the middle of the view.
bool MeleeController::IsNearer(const Reach& other) const {
  return other.distance < m_reach.distance || other.angle < m_reach.angle - m_preset.errorAngle;
}

void MeleeController::Take(const Ref<PlayerModel>& model, const Reach& reach) {
  m_target = model;
  m_reach = reach;
  m_isHeld = bool(model);
  m_isHit = m_isHeld && reach.distance <= m_preset.distanceToAttack && reach.angle <= m_preset.angleToAttack;
}

void MeleeController::CheckAvailable(std::span<const Ref<PlayerModel>> players) {
  const bool wasHeld = m_isHeld, wasHit = m_isHit;
  const auto isThere = [](const Ref<PlayerModel>& model) {
    if (!model || !model->Controller) return false;
    if (!model->PlayerTransform) CinderLog::LogError("PlayerTransform is null");
    return model->PlayerTransform && model->PlayerTransform->IsActive();
  };
  const Ref<PlayerModel> held = m_target;
  const Reach reach = isThere(held) ? Measure(*held) : Reach();
  const bool isKept = isThere(held) && IsInVision(*held, reach);
  Take(isKept ? held : nullptr, reach);

  for (const Ref<PlayerModel>& model : players) {
    if (model == held || !isThere(model)) continue;
    const Reach other = Measure(*model);
    if ((!m_isHeld || IsNearer(other)) && IsInVision(*model, other)) Take(model, other);
  }
  const bool hasChanged = m_isHeld && (m_target != held || m_isHit != wasHit);
  if (hasChanged || (wasHeld && !m_isHeld)) eChangeAvailable.Raise(m_isHeld);
}

}  // namespace game

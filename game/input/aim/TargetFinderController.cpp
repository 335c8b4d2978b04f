#include "game/input/aim/TargetFinderController.h"

#include <algorithm>
#include <cmath>

#include "engine/render/Camera.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/weapons/SupportAimSettingsContainer.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

constexpr float FoundWithin = 40, KeptWithin = 60;  // degrees from the view's axis

bool IsThere(const Ref<PlayerModel>& enemy) {
  return enemy && enemy->PlayerTransform && enemy->PlayerTransform->IsActive() && enemy->Controller &&
         !enemy->Controller->IsDead();
}

}  // namespace

Routine TargetFinderController::InitializationImpl() {
  co_await until([this] {
    m_battleController = FindController<IBattleSceneController>();
    return static_cast<bool>(m_battleController);
  });
}

void TargetFinderController::OnPlayerInitialized() {
  if (!Controller()->IsCurrentPlayer()) return;
  m_playerController = Object().Find<IGamePlayerController>();
  m_weaponController = m_playerController->PlayerWeaponController();
  m_autoAimController = Object().Find<IAutoAimController>();
  m_cameraTransform = m_playerController->CameraInfo()->mainCamera->Object();
  if (!m_weaponController) return;
  m_weaponController->Updated += {this, &TargetFinderController::OnWeaponUpdated};
  UpdateManager::Instance().UpdateEvt += {this, &TargetFinderController::UpdateNonBeh};
  Broadcaster::On<BattleFinished>() += {this, &TargetFinderController::StopLooking};
}

void TargetFinderController::StopLooking() {
  UpdateManager::Instance().UpdateEvt -= {this, &TargetFinderController::UpdateNonBeh};
  m_target = m_aimTarget = nullptr;
}

void TargetFinderController::UpdateNonBeh() {
  if (m_playerController->IsDead()) {
    m_target = m_aimTarget = nullptr;
    return;
  }
  if (!m_weaponController->CurrentWeapon() || m_lastFocusedEnemy) return;
  if (!m_target) Search();
  CheckTargets();
}

// Finds m_target, an enemy whom the weapon could hit, and m_aimTarget, the enemy nearest to the middle of the view.
void TargetFinderController::Search() {
  for (const Ref<PlayerModel>& enemy : m_battleController->EnemyModels()) {
    if (!IsThere(enemy)) continue;
    const TargetInfo info = InfoOf(*enemy);
    if (info.angle >= FoundWithin) continue;
    const float ratio = AimRatio(info);
    const bool isNearer = ratio <= 1 && (!m_aimTarget || ratio < AimRatio(InfoOf(*m_aimTarget)));
    const bool fits = FitsWeapon(info);
    if ((!isNearer && !fits) || !IsVisible(*enemy, info)) continue;
    if (fits) m_target = enemy;
    if (isNearer) m_aimTarget = enemy;
  }
}

void TargetFinderController::CheckTargets() {
  const auto stays = [this](const Ref<PlayerModel>& enemy, auto fits) {
    if (!IsThere(enemy)) return false;
    const TargetInfo info = InfoOf(*enemy);
    return info.angle < KeptWithin && fits(info) && IsVisible(*enemy, info);
  };
  if (m_target) {
    Broadcaster::Raise(*m_target->PlayerTransform, SetPlayerAsTarget{});
    if (!stays(m_target, [this](const TargetInfo& info) { return FitsWeapon(info); })) m_target = nullptr;
  }
  if (!stays(m_aimTarget, [this](const TargetInfo& info) { return AimRatio(info) <= 1; })) m_aimTarget = nullptr;
}

TargetFinderController::TargetInfo TargetFinderController::InfoOf(const PlayerModel& enemy) const {
  const Vec3 way = enemy.PlayerTransform->Position() - m_cameraTransform->Position();
  return {glm::length(way), Angle(m_cameraTransform->Forward(), way)};
}

bool TargetFinderController::IsVisible(const PlayerModel& enemy, const TargetInfo& info) const {
  return enemy.Controller->IsVisible(m_cameraTransform->Position(), info.distance, m_notTargetLayers);
}

bool TargetFinderController::FitsWeapon(const TargetInfo& info) const {
  const Ref<IWeaponController> weapon = m_weaponController->CurrentWeapon();
  const WeaponContainer& preset = weapon->Preset();
  const float help = m_autoAimController ? m_autoAimController->Settings().DistanceMultipler() : 1;
  const float reach = preset.distanceAutoAim * (weapon->IsActiveAim() ? help : 1);
  const ServerWeaponContainer& values = weapon->EquippedWeaponData().ServerContainer;
  if (preset.isDistanceBlockOn && info.distance > values.EffectiveDistance()) return false;
  if (info.distance <= preset.minDistanceAutoAim || info.distance > reach) return false;
  return RatioIn({preset.radiusAutoAim, reach, preset.minDistanceAutoAim, help}, info) <= 1;
}

float TargetFinderController::RadiusPercent() const {
  return m_aimTarget ? AimRatio(InfoOf(*m_aimTarget)) : std::numeric_limits<float>::max();
}

float TargetFinderController::AimRatio(const TargetInfo& info) const {
  const float help = m_autoAimController ? m_autoAimController->Settings().DistanceMultipler() : 1;
  return RatioIn({m_autoAimRadius, m_autoAimDistance, 0, help}, info);
}

float TargetFinderController::RatioIn(const Cone& cone, const TargetInfo& info) {
  const float beyond = info.distance - cone.minDistance;
  const float radius = cone.radius * (1 - cone.growth + cone.growth * beyond / (cone.distance - cone.minDistance));
  const float aside = beyond * std::abs(std::tan(glm::radians(info.angle)));
  return radius > 0 ? aside / radius : std::numeric_limits<float>::max();
}

// An enemy under the crosshair becomes the target, unless aim assist has led the view there.
void TargetFinderController::OnWeaponUpdated(IWeaponController&, const PlayerWeaponState& state) {
  if (state.focusedEnemy == m_lastFocusedEnemy) return;
  if (state.focusedEnemy && m_autoAimController && m_autoAimController->InRect()) return;
  m_lastFocusedEnemy = state.focusedEnemy;
  if (m_lastFocusedEnemy) m_target = m_lastFocusedEnemy->CurrentPlayerModel();
}

static const Registered<TargetFinderController> registered;

}  // namespace game

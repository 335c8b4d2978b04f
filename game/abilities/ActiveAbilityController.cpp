#include "game/abilities/ActiveAbilityController.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/audio/SoundController.h"
#include "game/battle/BattleEvents.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/IKAimController.h"

namespace game {

void ActiveAbilityController::Init(IGamePlayerController& owner) {
  m_owner = owner;
  m_cameraTransform = owner.CameraInfo()->cameraTransform;
  Object().SetActive(false);

  Broadcaster::On<KillLocalEnemy>() += {this, &ActiveAbilityController::OnLocalPlayerKillSomebody};
  Broadcaster::On<LocalDamageMessageSended>() += {this, &ActiveAbilityController::OnDamageDealedToRemotePlayer};
  SetCurrentPoints(float(Preset().PointsToUse));
  UpdateManager::Instance().UpdateEvt += {this, &ActiveAbilityController::OnUpdate};
}

float ActiveAbilityController::CurrentNormalizedPointsProgress() const {
  return Preset().PointsToUse > 0 ? m_currentCollectedPoints / float(Preset().PointsToUse) : 1;
}

bool ActiveAbilityController::Available() const { return m_currentCollectedPoints >= float(Preset().PointsToUse); }

void ActiveAbilityController::SetCurrentPoints(float points) {
  m_currentCollectedPoints = points;
  AbilityPointsUpdated.Raise();
}

void ActiveAbilityController::AddPoints(float points) {
  const float sum = m_currentCollectedPoints + points, full = float(Preset().PointsToUse);
  SetCurrentPoints(Preset().clampPoints ? std::min(sum, full) : sum);
}

void ActiveAbilityController::OnUpdate() {
  if (Available() || Owner().IsDead()) return;
  AddPoints(Clock::FrameTime() * Preset().PointsPerSecondPercent * float(Preset().PointsToUse) * 0.01f);
}

void ActiveAbilityController::OnLocalPlayerKillSomebody(const KillLocalEnemy& kill) {
  if (kill.isMine) AddPoints(Preset().PointsForKillPercent * float(Preset().PointsToUse) * 0.01f);
}

void ActiveAbilityController::OnDamageDealedToRemotePlayer(const LocalDamageMessageSended& hit) {
  const PlayerHealth& own = Owner().Health();
  AddPoints(float(hit.damage) / float(own.maxArmor + own.maxHp) * Preset().PointsForFullHealthDamage);
}

void ActiveAbilityController::OnPressAbility(bool isPress) {
  if (lastApplyTime > Clock::Now()) return;
  if (!isPress) {
    if (m_isActiveShoot) EndApply();
    return;
  }
  if (m_isActiveShoot || !StartApply()) return;
  m_isActiveShoot = true;
  AbilityStarted.Raise();
  Broadcaster::Raise(ActiveAbilityUsed{});
}

void ActiveAbilityController::EndApplyHandler() {
  m_isActiveShoot = false;
  SetCurrentPoints(m_currentCollectedPoints - float(Preset().PointsToUse));
  AbilityFinished.Raise();
}

void ActiveAbilityController::Reset() {
  if (IsOut()) EndApplyHandler();
  m_isActiveShoot = false;
  Object().SetActive(false);
}

void ActiveAbilityController::MakeSound(std::string_view soundType) const {
  if (const Ref<SoundController> sounds = Object().Find<SoundController>()) sounds->MakeSound(soundType);
}

void ActiveAbilityController::ShowBurst(const SceneObject& from) const {
  constexpr float Seconds = 1;
  if (!m_effect) return;
  ObjectPool::Recycle(ObjectPool::Spawn(*m_effect, {.position = from.Position(), .rotation = from.Rotation()}),
                      Seconds);
}

namespace {

// Another player's ability. On this client it is only seen and heard.
struct EmptyActiveAbilityController final : ActiveAbilityController {
  void OnStartedRemotely() override {
    MakeSound("Use");
    const auto look = Object().FindInParents<IPlayerController>()->IKAimController();
    ShowBurst(look ? *look->LookTransform() : Object().Root());
  }
};

const Registered<EmptyActiveAbilityController> registered;

}  // namespace
}  // namespace game

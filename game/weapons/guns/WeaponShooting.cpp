// How a gun fires and loads.
#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/render/Camera.h"
#include "game/battle/BattleEvents.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/foundation/tools/Collections.h"
#include "game/input/IInputController.h"
#include "game/input/aim/IAutoAimController.h"
#include "game/input/cameras/ICameraFOVController.h"
#include "game/player/IPlayerMoveController.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/BarrelSmokeNew_FX.h"
#include "game/session/room/PhotonMessages.h"
#include "game/weapons/guns/Ballistics.h"
#include "game/weapons/guns/TracerController.h"
#include "game/weapons/guns/WeaponController.h"

namespace game {

LayerMask WeaponController::ShootableLayers() { return Layers::GetLayerMasks({"Shootable", "Level", "Water"}); }

LayerMask WeaponController::BotShootableLayers() {
  return Layers::GetLayerMasks({"Enemy", "PlayerCollisionLayer", "Player", "Friend", "Shield", "Shootable"});
}

// --- when the gun fires

bool WeaponController::UpdateCycle(const ShootQuestion& question) {
  constexpr float Step = 1 / 60.0f;
  bool hasHurt = false;
  InSteps(Step, [&] { hasHurt |= Cycle(question); });
  return hasHurt;
}

bool WeaponController::Cycle(const ShootQuestion& question) {
  if (!Object().IsSetActive()) return false;
  SpinUp();
  if (IsReloading()) {
    Updaed.Raise(false, false);
    return false;
  }
  const bool hasHurt = !m_player->IsStunned() && FireIfDue(question);
  if (m_magazine.clip == 0) OnEmptyClip();
  Updaed.Raise(m_autoAim && m_autoAim->InRect(), m_isPressFire);
  return hasHurt;
}

void WeaponController::SpinUp() {
  const bool isHeld = m_isPressFire || (m_autoAim && m_autoAim->InRect());
  m_acceleration = MoveTowards(m_acceleration, isHeld ? m_info.accelerationTime : 0, Clock::FrameTime());
}

bool WeaponController::FireIfDue(const ShootQuestion& question) {
  if (m_magazine.clip == 0) return false;
  const bool hasHurt = FireByItself(question);
  const bool isDue = m_isPressFire && IsReady() && m_preset->shots == ShootingMode::Automatic && m_magazine.clip > 0;
  return isDue ? Shoot(question.ray) : hasHurt;
}

// Only fingers can switch it off. So by mouse there is none.
bool WeaponController::HasAutoShoot() const {
  if (m_player->IsBotControl()) return true;
  const Ref<IInputController> input = FindController<IInputController>();
  return m_preset->isAutoShoot && m_settings->Controls().AutoShoot && !(input && input->IsAimedByMouse());
}

bool WeaponController::IsReady() const { return Clock::Now() > m_nextShootTime; }

bool WeaponController::WasShoot() const { return !IsReady(); }

bool WeaponController::FireByItself(const ShootQuestion& question) {
  const bool isInRange = question.isSeeEnemy || (m_preset->autoShootDelay > 0 && question.isHighlightEnemy);
  const AutoShoot::Sight sight{
      .isOnEnemy = question.isHighlightEnemy,
      .isInRange = question.isActiveShoot && isInRange,
      .isInZone = m_autoAim && m_autoAim->CurrentTarget() && m_autoAim->CenterInRect(*m_preset),
      .isAllowed = question.isActiveShoot && HasAutoShoot()};
  const bool isThroughScope = m_isAimActive && m_preset->showSniperAim;
  const AutoShoot::Outcome outcome =
      m_autoShoot.Update(sight,
                         {.now = Clock::Now(),
                          .lastShot = m_lastShootTime,
                          .secondsBetweenShots = m_pause,
                          .isReady = IsReady() && m_preset->shots <= ShootingMode::Automatic,
                          .isThroughScope = isThroughScope,
                          .isPacedByScope = isThroughScope && m_preset->isSniperAutoShoot},
                         *m_preset);
  if (outcome.showCooldown) ShowCooldownToShoot.Raise(*outcome.showCooldown);
  if (outcome.hideCooldown) HideCooldownShoot.Raise(*outcome.hideCooldown);
  return outcome.fires && Shoot(question.ray);
}

bool WeaponController::IsClickFire(const Ray& ray) {
  if (m_player->IsStunned() || IsReloading()) return false;
  Updaed.Raise(m_autoAim && m_autoAim->InRect(), true);
  return m_magazine.clip > 0 && IsReady() && Shoot(ray);
}

void WeaponController::OnEmptyClip() {
  const bool isKept = m_needReloadOnActive || m_player->IsBotControl() || !m_settings->Controls().AutoChangeWeapon;
  if (isKept) {
    Reload();
  } else {
    ChangeWeaponRequest.Raise();
  }
}

// --- a shot

bool WeaponController::ShootEmulated() {
  if (!m_owner || m_acceleration < m_info.accelerationTime) return false;
  if (!IsThroughScope()) {
    PlayFire();
    TryPerformSmokeFX();
    if (const auto view = m_player->Object().Find<ICameraFOVController>()) {
      const Ref<IPlayerMoveController> move = m_player->PlayerMoveController();
      const bool isMoving = move && move->StatePlayerPhysical() == PlayerPhysicalState::Move;
      view->ChangeAdditiveFOV(
          [preset = m_preset, isMoving](float part) {
            return isMoving ? preset->ShootFovMovePattern(part) : preset->ShootFovIdlePattern(part);
          },
          m_preset->shootFovTime);
    }
  }
  const float pause = GetCurrentTimeForShoot();
  StartPause(pause);
  if (m_preset->isOnlyShootDelay) {
    MomentalHideCooldownShoot.Raise();
  } else {
    if (m_animation) m_animation->SetAttackSpeed(pause);
    if (m_preset->isShowCooldown) CooldownStarted.Raise(pause);
  }
  OnShoot();
  return true;
}

// A held trigger fires at the gun's own pace, however long frames are: after a late shot the next one comes sooner.
void WeaponController::StartPause(float seconds) {
  const double now = Clock::Now();
  const bool wasHeld = now - m_nextShootTime < Clock::FrameTime();
  m_nextShootTime = (wasHeld ? m_nextShootTime : now) + seconds;
  m_pause = seconds;
}

void WeaponController::OnShoot() {
  if (m_animation) m_animation->AnimateShooting();
  if (m_info.particlesShell) m_info.particlesShell->Emit(1);
  SpendRound();
  m_reloadingAvailabilityTime = Clock::Now() + m_preset->reloadingDelay;
  Shooted.Raise();
  Broadcaster::Raise(game::Shooted{*this});
}

// Each shot begins new smoke. Only smoke that was still coming out of the barrel stays in the air.
void WeaponController::TryPerformSmokeFX() {
  if (!m_info.smokeFx) return;
  if (m_currentSmokeFX && m_currentSmokeFX->Object().IsActive()) {
    if (!m_currentSmokeFX->Active()) return m_currentSmokeFX->Simulate();
    m_currentSmokeFX->StopSimulation();
  }
  SceneObject& smoke = ObjectPool::Spawn(*m_info.smokeFx, {.parent = m_info.tracerPoint, .position = Vec3(0)});
  smoke.SetPosition(TracerPoint());
  m_currentSmokeFX = smoke.Find<BarrelSmokeNew_FX>();
  m_currentSmokeFX->Simulate();
}

// Shows a tracer and a mark behind the eyes, where nobody sees them, so that they are loaded before the first shot.
void WeaponController::EmulateHitToAwodSpikes() {
  if (!m_camera || std::exchange(m_isWarm, true)) return;
  const SceneObject& eyes = m_camera->Object();
  const Vec3 behind = eyes.Position() - eyes.Forward(), farther = behind - eyes.Forward();
  TracerController::Show(m_preset->tracerPrefab, {.From = behind, .To = farther});
  m_owner->SendShootInfo({.position = farther, .direction = eyes.Forward(), .weapon = m_preset->presetId});
}

void WeaponController::SpendRound() {
  m_magazine.Change(-1);
  AmmoChnaged.Raise();
}

void WeaponController::PlayFire() {
  m_info.particlesFire->Stop();
  m_info.particlesFire->Play();
}

void WeaponController::DisableFire() {
  if (m_info.particlesFire) m_info.particlesFire->Stop();
}

Ray WeaponController::GetRayShoot(const Ray& look) {
  const bool isRested = Clock::Now() - m_lastShootTime >= m_preset->autoShootDelay;
  m_lastShootTime = Clock::Now();
  return m_preset->isPerfectFirstShot && isRested ? look : Scattered(look, m_owner->TotalSpread());
}

int WeaponController::GetDamage(Ref<IGamePlayerController> victim, Vec3 hit) const {
  const float distance = glm::distance(hit, Object().Position());
  if (m_preset->isDistanceBlockOn && HasAutoShoot() && distance > Numbers().MaxDistance()) return 0;
  int damage = DamageAt(distance, Numbers());
  if (victim && distance <= Numbers().EffectiveDistance())
    for (const auto& ability : m_abilities) damage += ability->ModifyDamage(*victim, Numbers().Damage(), distance);
  return damage;
}

// --- what perks change

float WeaponController::GetCurrentTimeForShoot() const {
  float time = Numbers().HitSpeed();
  for (const auto& ability : m_abilities) time += ability->ModifyHitSpeed(Numbers().HitSpeed());
  return time;
}

float WeaponController::GetRechargeTime() const {
  float time = Numbers().RechargeRate();
  for (const auto& ability : m_abilities) time += ability->ModifyReloadSpeed(Numbers().RechargeRate());
  return time;
}

void WeaponController::OnEnemyHit() {
  for (const auto& ability : m_abilities) ability->OnEnemyHit();
}

void WeaponController::OnKill(const KillLocalEnemy& kill) {
  if (!kill.isMine || !m_player->IsCurrentPlayer() || !Object().IsActive()) return;
  for (const auto& ability : m_abilities) ability->OnKill(kill.report.DamageType);
}

void WeaponController::OnDamageTo(IGamePlayerController& victim, const DamageMessage& hit) {
  for (const auto& ability : m_abilities) ability->OnDamageTo(victim, hit);
}

// --- the gun's rounds

void WeaponController::ResetAmmo() {
  m_magazine = Magazine::Full(Numbers());
  AmmoChnaged.Raise();
}

void WeaponController::TryChangeAmmo(int rounds) {
  m_magazine.Change(rounds);
  AmmoChnaged.Raise();
}

void WeaponController::RestoreFormSnapshot(const LocalPlayerSnapshot::PlayerWeaponInfo& info) {
  const Magazine full = Magazine::Full(Numbers());
  m_magazine.clip = std::clamp(info.CurrentClipAmmo, 0, full.clip);
  if (full.reserve != Magazine::Endless) m_magazine.reserve = std::clamp(info.CurrentAmmo, 0, Numbers().MaxAmmo());
  AmmoChnaged.Raise();
}

void WeaponController::Reload() {
  if (IsReloading()) return;
  if (m_magazine.CanLoad()) {
    ReloadingProcess();
    PhotonMessages::SendReloadMessage(*m_player->View(), To::Others);
  } else if (m_magazine.clip == 0) {
    ChangeWeaponRequest.Raise();
  }
}

void WeaponController::ReloadingProcess() {
  m_reloading = {.isOn = true, .wasAiming = m_isAimActive};
  m_reloadCoroutine.Stop();
  m_reloadCoroutine = StartRoutine(ReloadCoroutine());
}

Routine WeaponController::ReloadCoroutine() {
  co_await until([this] { return Clock::Now() >= m_reloadingAvailabilityTime; });
  OnReloadingStarted(/*inBackground=*/false);
  co_await until([this] { return Clock::Now() >= m_reloading.doneTime; });
  OnReloadingFinished(/*aborted=*/false);
}

void WeaponController::OnReloadingStarted(bool inBackground) {
  m_reloading.isOn = true;
  m_needReloadOnActive = false;
  m_rechargeRate = inBackground ? Numbers().RechargeRate() * Numbers().BackReloadModifer() : GetRechargeTime();
  m_reloading.doneTime = Clock::Now() + m_rechargeRate;
  if (!inBackground && m_animation) {
    const auto* chosen = WeighedRandom(m_preset->reloadingAnimations, [](const auto& clip) { return clip.weight; });
    m_animation->AnimateReloading(chosen ? chosen->clipIndex : 0, m_rechargeRate);
  }
  ReloadingStarted.Raise();
}

void WeaponController::OnReloadingFinished(bool aborted) {
  if (!IsReloading()) return;
  if (!aborted) m_magazine.Load();
  const bool wasAiming = m_reloading.wasAiming;
  m_reloading = {};
  m_reloadCoroutine.Stop();
  AmmoChnaged.Raise();
  ReloadingStoped.Raise(aborted, wasAiming);
}

void WeaponController::OnUpdateInBackground() {
  if (!IsReloading()) {
    if (m_magazine.CanLoad()) OnReloadingStarted(/*inBackground=*/true);
  } else if (Clock::Now() >= m_reloading.doneTime) {
    OnReloadingFinished(/*aborted=*/false);
  }
}

float WeaponController::ReloadingProgress() const {
  const double left = m_reloading.doneTime - Clock::Now();
  return m_rechargeRate > 0 ? std::max(0.0f, static_cast<float>(left) / m_rechargeRate) : 0;
}

}  // namespace game

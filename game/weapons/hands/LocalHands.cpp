#include "game/weapons/hands/LocalHands.h"

#include <algorithm>
#include <utility>

#include "engine/core/Engine.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/abilities/WeaponActiveAbility.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/settings/Vibration.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/input/IInputController.h"
#include "game/input/aim/IAutoAimController.h"
#include "game/player/PlayerStateController.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/session/room/PhotonMessages.h"

namespace game {
namespace {

bool HasRounds(const IWeaponController& weapon) { return weapon.CurrentClipAmmo() > 0 || weapon.CurrentAmmo() > 0; }

}  // namespace

LocalHands::LocalHands(IPlayerWeaponController& owner, Arms& arms, Component& host)
    : m_owner(owner), m_arms(arms), m_host(host), m_hub(FindController<IBattleSceneController>()),
      m_input(FindController<IInputController>()), m_crosshair(owner), m_trigger(owner, m_input, m_crosshair),
      m_aim(owner, host) {
  for (int slot = int(std::ssize(arms.mainWeapons)) - 1; slot >= 0; --slot) {
    if (!arms.At(slot)) continue;
    ListenTo(*arms.At(slot));
    arms.selectedSlot = slot;  // the loop runs backwards, and so ends with the first gun
  }
  if (arms.knife) {
    m_melee.emplace(arms.knife->Preset(), CameraTransform());
    m_melee->eChangeAvailable += By(this, [this] { StabByItself(); });
    arms.knife->onEndAttack += {this, &LocalHands::TakeGunBack};
  }
  ListenToFingers();
  Player().LocalPlayerStartDying += {this, [this](const PlayerDeathEventData&) { StartDying(); }};
  Player().LocalPlayerRespawned += {this, [this](IGamePlayerController&) { Respawn(); }};
  SelectMainWeapon(arms.selectedSlot);
}

SceneObject& LocalHands::CameraTransform() const { return *Player().CameraInfo()->cameraTransform; }
Ray LocalHands::CenterScreen() const { return {CameraTransform().Position(), CameraTransform().Forward()}; }

void LocalHands::ListenToFingers() {
  m_input->eFireChangeState +=
      {this, [this](bool isClick, bool isPress) { m_trigger.FiringHandler(isClick, isPress, CenterScreen()); }};
  m_input->eReloading += By(this, [this] {
    if (m_arms.inUse == WeaponInternalType::Main && m_arms.current) m_arms.current->Reload();
  });
  m_input->eAim += By(this, [this] {
    m_wantsAim = true;
    if (!m_input->IsAimHeld()) ToggleAim();
  });
  m_input->eAimEnd += By(this, [this] {
    m_wantsAim = false;
    if (m_arms.current && m_arms.current->IsActiveAim()) m_aim.ChangeAim(false);
  });
  m_input->eMeleeAttack += {this, &LocalHands::OnStartAttackMelee};
  m_input->ToggleWeapon += By(this, [this] {
    // Whoever presses again before any gun is seen still wants the other one.
    const bool isAwaited = m_change.IsRunning() && m_arms.current && !m_arms.current->Object().IsActive();
    if (!isAwaited || !m_settings->Controls().AutoKnife) TrySelectMainWeapon(m_arms.selectedSlot == 0 ? 1 : 0);
  });
  m_input->eAbility += By(this, [this](bool isHeld) {
    if (m_stabsByItself && (isHeld || m_awaitedAbility)) m_awaitedAbility = isHeld;
  });
}

void LocalHands::ListenTo(IWeaponController& weapon) {
  weapon.Shooted += {this, [this, &weapon] { OnShot(weapon); }};
  weapon.ChangeWeaponRequest += {this, &LocalHands::NeedChangeWeaponHandler};
  weapon.CooldownStarted += {this, [this, &weapon](float time) { m_owner.CooldownStarted.Raise(weapon, time); }};
  weapon.MomentalHideCooldownShoot += {this, [this, &weapon] { m_owner.MomentalHideCooldownShoot.Raise(weapon); }};
  // Guns that aren't in the hands may be loaded, too, but the player's events don't tell of that.
  const auto isInHands = [this, &weapon] { return m_arms.current.Get() == &weapon; };
  weapon.AmmoChnaged += By(this, [=, this, &weapon] {
    if (isInHands()) m_owner.MainWeaponAmmoChanged.Raise(weapon);
  });
  weapon.ReloadingStarted += By(this, [=, this, &weapon] {
    if (isInHands()) ReloadingStarted(weapon);
  });
  weapon.ReloadingStoped += By(this, [=, this, &weapon](bool aborted, bool needAim) {
    if (isInHands()) ReloadingStopped(weapon, aborted, needAim);
  });
}

void LocalHands::OnShot(IWeaponController& weapon) {
  m_spread.OnShoot(weapon.EquippedWeaponData().ServerContainer.SpreadData(), weapon.IsActiveAim());
  m_owner.MainWeaponShot.Raise(weapon);
}

void LocalHands::ReloadingStarted(IWeaponController& weapon) {
  m_aim.ChangeAim(false);
  m_owner.MainWeaponReloadStarted.Raise(weapon);
}

void LocalHands::ReloadingStopped(IWeaponController& weapon, bool aborted, bool needAim) {
  m_owner.WeaponReloadStopped.Raise(weapon, aborted);
  if (needAim && !aborted && m_wantsAim && m_trigger.HasGun()) m_aim.ChangeAim(true);
}

void LocalHands::Update() {
  if (!m_mode) m_mode = FindController<IBattleModeController>();
  const Ref<IWeaponController> weapon = m_arms.current;
  if (!weapon || (m_mode && m_mode->IsEndBattle())) return;
  UpdateSpread(*weapon);
  if (Player().IsDead()) return weapon->IsPressFire(false);
  if (m_arms.inUse != WeaponInternalType::Main) return;

  if (m_input->IsAimHeld() && !weapon->IsActiveAim()) ToggleAim();
  const bool mayFight = !IsBattleAwaited();  // knife and gun attack by themselves only once the battle is on
  if (m_melee && mayFight) UpdateMelee();
  const bool isAutoShoot = weapon->Preset().isAutoShoot && m_settings->Controls().AutoShoot;
  const Ray ray = CenterScreen();
  const PlayerWeaponState seen = m_crosshair.Look(ray, *weapon, isAutoShoot);
  // Too far away for auto-fire. By mouse there is none.
  const bool isTooFar = seen.crosshairState == CrosshairState::DistanceBlock && !m_input->IsAimedByMouse();
  m_trigger.SetShootBlocker(ShootBlocker::Distance, isTooFar);
  if (mayFight)
    m_trigger.Update({.isSeeEnemy = HasTarget(), .isHighlightEnemy = m_crosshair.IsHighlighted(), .ray = ray});
  for (const Ref<IWeaponController>& other : m_arms.mainWeapons) {
    if (other && other != m_arms.At(m_arms.selectedSlot) && !other->Object().IsSetActive())
      other->OnUpdateInBackground();
  }
  m_owner.Updated.Raise(*weapon, seen);
}

// A finger's tap is lost if the hands are busy. While the mouse button is held, Update calls this until the gun aims.
void LocalHands::ToggleAim() {
  if (m_trigger.HasGun()) m_aim.AimHandler();
}

void LocalHands::UpdateSpread(const IWeaponController& weapon) {
  const auto movement = Player().PlayerMoveController();
  const float input = std::min(glm::length(m_input->GetMoveAccel()), 1.0f);
  m_spread.Update(
      weapon.EquippedWeaponData().ServerContainer.SpreadData(),
      {movement ? movement->StatePlayerPhysical() : PlayerPhysicalState::Stand, input, weapon.IsActiveAim()},
      Clock::FrameTime());
}

bool LocalHands::HasTarget() const {
  const auto finder = m_host.Object().Find<ITargetFinderController>();
  return finder && finder->Target();
}

// Dead players choose the gun for their next life. After a stab that began by itself the chosen gun is drawn.
void LocalHands::TrySelectMainWeapon(int slot) {
  if (!m_arms.At(slot)) return;
  if (m_arms.inUse == WeaponInternalType::None) m_arms.selectedSlot = slot;
  if (m_arms.inUse == WeaponInternalType::Main || m_stabsByItself) SelectMainWeapon(slot);
}

void LocalHands::SelectMainWeapon(int slot) {
  const Ref<IWeaponController> weapon = m_arms.At(slot);
  if (!weapon) return;
  m_arms.selectedSlot = slot;
  m_change.Stop();
  m_change = m_host.StartRoutine(ChangeWeapon(weapon));
}

Routine LocalHands::ChangeWeapon(Ref<IWeaponController> next) {
  m_trigger.SetShootBlocker(ShootBlocker::ChangingWeapon, true);
  m_owner.MainWeaponSelectionStarted.Raise(*next);
  m_aim.ChangeAim(false);
  if (m_arms.current) co_await m_arms.current->DeactivateWeapon(false);
  co_await until([this] { return m_arms.inUse == WeaponInternalType::Main; });
  FinalizeWeaponChanging(*next);
}

void LocalHands::FinalizeWeaponChanging(IWeaponController& weapon) {
  m_aim.DisableAimImmidiate();
  if (m_arms.current) {
    m_arms.current->DeactivateWeapon(true);
    CinderLog::Log("End listen {0}", m_arms.current->Object().name);
  }
  CinderLog::Log("Begin listen {0}", weapon.Object().name);
  m_arms.current = weapon;
  m_spread.ResetSpread();
  DrawGun();
  m_owner.MainWeaponSelected.Raise(weapon);
  m_trigger.SetShootBlocker(ShootBlocker::ChangingWeapon, false);
  CinderLog::Log("Weapon changed to {0}", weapon.Object().name);
}

void LocalHands::DrawGun() {
  m_arms.current->ActivateWeapon();
  m_aim.ResetFovAndOffset(m_arms.current->Preset().fov, m_arms.current->Preset().offset);
}

// Called when the clip of the gun in the hands is empty.
void LocalHands::NeedChangeWeaponHandler() {
  const auto loaded = std::ranges::find_if(m_arms.mainWeapons, [](const Ref<IWeaponController>& weapon) {
    return weapon && HasRounds(*weapon) && weapon->Preset().isCheckForBackup;
  });
  if (loaded != m_arms.mainWeapons.end() && CheckCanChangeSniper(*m_arms.current) && CanAutoSelectWeapon(**loaded)) {
    SelectMainWeapon(int(loaded - m_arms.mainWeapons.begin()));
  } else if (m_arms.current->CurrentAmmo() != 0) {
    m_arms.current->Reload();
  }
}

bool LocalHands::CheckCanChangeSniper(const IWeaponController& weapon) const {
  return !m_settings->Controls().DoNotAutoChangeToSniper || weapon.Preset().type != WeaponType::Sniper;
}

// Whether the gun could hit somebody right now.
bool LocalHands::CanAutoSelectWeapon(const IWeaponController& weapon) const {
  if (Player().IsDead() || weapon.CurrentClipAmmo() <= 0 || !CheckCanChangeSniper(weapon) || !HasTarget()) return false;
  if (!weapon.Preset().isDistanceBlockOn) return true;
  const Ref<PlayerModel> target = m_host.Object().Find<ITargetFinderController>()->Target();
  const float distance = glm::distance(CameraTransform().Position(), target->PlayerTransform->Position());
  return distance <= weapon.EquippedWeaponData().ServerContainer.MaxDistance() && weapon.Preset().isAutoShoot &&
         m_settings->Controls().AutoShoot;
}

void LocalHands::StartDying() {
  m_change.Stop();
  m_stabsByItself = false;
  m_awaitedAbility.reset();
  m_trigger.Reset();
  OnHealFinished();
  m_aim.DisableAimImmidiate();
  m_crosshair.LoseFocus();  // else a player who was aimed at would stay marked until the next life
  if (m_arms.current) m_arms.current->DeactivateWeapon(true);
  if (m_arms.knife) m_arms.knife->DeactivateAttack();
  m_arms.inUse = WeaponInternalType::None;
  Player().CameraInfo()->fViewHolder->SetActive(false);
}

void LocalHands::Respawn() {
  Player().CameraInfo()->fViewHolder->SetActive(true);
  m_trigger.Reset();
  for (const Ref<IWeaponController>& weapon : m_arms.mainWeapons) {
    if (!weapon) continue;
    weapon->DeactivateWeapon(true);
    weapon->ResetAmmo();
  }
  m_arms.inUse = WeaponInternalType::Main;
  SelectMainWeapon(m_arms.selectedSlot);
}

void LocalHands::TakeInHands(WeaponInternalType what, int fov, Vec3 offset) {
  m_arms.inUse = what;
  m_aim.DisableAimImmidiate();
  if (m_arms.current) m_arms.current->DeactivateWeapon(true);
  m_aim.ResetFovAndOffset(fov, offset);
}

// Draws the gun after a stab or a throw. If that has interrupted a change of guns, ChangeWeapon draws the new one.
void LocalHands::TakeGunBack() {
  if (m_arms.inUse == WeaponInternalType::None) return;
  m_arms.inUse = WeaponInternalType::Main;
  m_stabsByItself = false;
  m_gunTaken = Clock::Now();
  if (m_arms.current && !m_change.IsRunning()) DrawGun();
  const std::optional<bool> awaited = std::exchange(m_awaitedAbility, {});
  if (!awaited || Player().IsDead()) return;
  m_input->eAbility.Raise(true);
  if (!*awaited) m_input->eAbility.Raise(false);
}

void LocalHands::UpdateMelee() {
  using enum PlayerStateController::PlayerState;
  m_melee->CheckAvailable(m_hub->EnemyModels());
  const auto states = Player().StateController();
  const bool isFree = !states || (states->CurrentState() != Tackle && states->CurrentState() != Jumping);
  const bool canStab = m_melee->Target() && isFree;
  if (std::exchange(m_canStab, canStab) != canStab) m_owner.MeleeAvaliableStateChanged.Raise(canStab);
  if (m_melee->isHit()) StabByItself();  // goes on as long as it hits
}

// Between two stabs one can use the ability, or take the other gun. What is pressed during one counts as it ends.
void LocalHands::StabByItself() {
  constexpr double Pause = 0.2;  // seconds
  if (!m_settings->Controls().AutoKnife || Clock::Now() <= m_gunTaken + Pause) return;
  OnStartAttackMelee();
  m_stabsByItself = m_arms.inUse == WeaponInternalType::Melee;
}

void LocalHands::OnStartAttackMelee() {
  constexpr int vibration = 10;  // milliseconds
  if (!m_melee || !m_melee->Target() || m_arms.inUse != WeaponInternalType::Main || Player().IsStunned()) return;
  const PlayerModel& target = *m_melee->Target();
  const MeleeWeaponContainer& knife = m_arms.knife->Preset();
  TakeInHands(WeaponInternalType::Melee, knife.fov, knife.offset);
  if (const auto animation = Player().AnimationSyncController()) {
    animation->SetAnimatorController(knife.animatorController);
    animation->AnimateKnifeAttack();
  }
  m_arms.knife->ActivateAttack(target.PlayerTransform, CameraTransform(), m_melee->isHit());
  if (!m_melee->isHit()) return;
  PhotonMessages::SendDamageMessage(
      *target.PhotonView, To::All,
      {.damage = knife.damage, .from = Player().Object().Position(), .slot = WeaponSlotType::Melee});
  Vibration::Vibrate(vibration);
}

void LocalHands::SetupActiveAbility() {
  const auto slot = Player().PlayerAbilityController();
  const Ref<IActiveAbilityController> ability = slot ? slot->ActiveAbility() : nullptr;
  if (!ability) return;
  if (const auto* held = dynamic_cast<const WeaponActiveAbility*>(&ability->Preset())) {
    ability->AbilityStarted += By(this, [this, held] {
      m_trigger.Release();  // after a throw the fire button must be pressed again
      TakeInHands(WeaponInternalType::Ability, held->fov, held->offset);
    });
    ability->AbilityFinished += {this, &LocalHands::TakeGunBack};
  }
  if (const auto healing = ability->Object().Find<IPlayerHealingController>()) {
    healing->OnHealStateEntered += {this, &LocalHands::OnHealStarted};
    healing->OnHealStateExited += {this, &LocalHands::OnHealFinished};
  }
}

void LocalHands::OnHealStarted() {
  m_trigger.SetShootBlocker(ShootBlocker::HealAnimationRunning, true);
  m_aim.DisableAimImmidiate();
  if (m_arms.current) m_arms.current->ChangeMeshView(false);
  Player().CameraInfo()->healingObject->SetActive(true);
}

void LocalHands::OnHealFinished() {
  m_trigger.SetShootBlocker(ShootBlocker::HealAnimationRunning, false);
  if (m_arms.current) m_arms.current->ChangeMeshView(true);
  Player().CameraInfo()->healingObject->SetActive(false);
}

}  // namespace game

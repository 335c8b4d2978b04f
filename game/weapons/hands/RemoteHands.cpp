#include "game/weapons/hands/RemoteHands.h"

#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/net/NetObject.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/audio/SoundController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/player/IPlayerMoveController.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/presentation/IKAimController.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/rendering/IDecalsController.h"
#include "game/weapons/guns/TracerController.h"

namespace game {
namespace {

// Where a shot at a player is seen to end. A shot at the local player goes past its eyes.
Vec3 HitPoint(const IGamePlayerController& player, bool isHead) {
  if (!player.IsCurrentPlayer()) return (isHead ? player.HeadPoint() : player.CharacterInfo()->bodyPoint)->Position();
  const SceneObject& eyes = *player.CameraInfo()->cameraTransform;
  return eyes.Position() - eyes.Up() * (isHead ? 0.1f : 0.4f);
}

}  // namespace

RemoteHands::RemoteHands(IPlayerWeaponController& owner, Arms& arms, Component& host)
    : m_owner(owner), m_arms(arms), m_host(host) {
  Player().RemotePlayerRespawned += {this, &RemoteHands::BeginLife};
  Player().LocalPlayerRespawned += {this, &RemoteHands::BeginLife};  // for bots that this client controls
  Player().PlayerWasKilled += {this, [this](const PlayerWasKilledEventData&) { EndLife(); }};
  Player().RemotePlayerDeathStateChanged += By(this, [this](const IGamePlayerController& player) {
    if (player.IsDead()) EndLife();
  });
  if (const auto skin = Player().SkinController()) skin->RemoteUpdated += {this, &RemoteHands::TakeGun};
  if (const auto animation = Player().AnimationSyncController()) {
    animation->StateEntered += {this, &RemoteHands::OnStateEntered};
    animation->StateExited += {this, &RemoteHands::OnStateExited};
    // Healing ends the flame, which is told only a moment later.
    animation->HealEntered += {this, [this] { m_isFireHeld = false; }};
    animation->KnifeEntered += {this, &RemoteHands::TakeKnife};
    animation->KnifeExited += {this, &RemoteHands::PutKnifeAway};
    animation->GrenadeEntered += {this, &RemoteHands::TakeAbility};
    animation->GrenadeExited += {this, &RemoteHands::PutAbilityAway};
  }
  BeginLife();
}

void RemoteHands::BeginLife() {
  m_arms.inUse = WeaponInternalType::Main;
  m_loading.Stop();
  m_activation.Stop();
  m_activation = m_host.StartRoutine(ActivateLater());
}

void RemoteHands::EndLife() {
  m_activation.Stop();
  TakeInstead(nullptr);
  Player().CharacterInfo()->healingObject->SetActive(false);
}

Routine RemoteHands::ActivateLater() {
  co_await seconds(0.2);  // until the body stands where its life begins
  TakeGun();
}

// Draws the gun, unless knife or ability are in the hands: their own animations put those away.
void RemoteHands::TakeGun() {
  if (!m_other) ActivateRemoteWeapon();
}

void RemoteHands::ActivateRemoteWeapon() {
  const Ref<IWeaponController> weapon = m_arms.At(m_arms.selectedSlot);
  if (!weapon) return CinderLog::LogError("Unable to activate remote weapon: null reference");
  if (Player().IsDead()) return;
  TakeInstead(nullptr);
  const bool isAnother = std::exchange(m_arms.current, weapon) != weapon;
  weapon->ActivateWeapon();
  if (isAnother) m_owner.RemoteWeaponChanged.Raise(*weapon);
  if (m_isFireHeld && weapon->Preset().timeForDamage > 0) HoldFire(true);
}

void RemoteHands::TakeInstead(Ref<SceneObject> other) {
  m_burning.Stop();
  if (m_arms.current) m_arms.current->DeactivateWeapon(true);
  if (m_other) m_other->SetActive(false);
  m_other = other;
  if (m_other) m_other->SetActive(true);
}

// Puts only guns into the hands. Knife and ability come and go with their own animations.
void RemoteHands::TryUpdateRemoteWeaponState(int slot, WeaponInternalType inUse, bool isFirst) {
  using enum WeaponInternalType;
  const WeaponInternalType before = std::exchange(m_arms.inUse, inUse);
  const auto movement = Player().PlayerMoveController();
  if (Player().IsDead() || (movement && movement->LocallyDead())) return;
  if (inUse == None) return TakeInstead(nullptr);
  const auto animation = Player().AnimationSyncController();
  // This client entered the room during a throw, and so has missed the call that starts its animation.
  if (isFirst && inUse == Ability && animation) animation->AnimateGrenadeStart();
  const bool hasLetGo = before == Ability && inUse != Ability;
  if (hasLetGo && animation && animation->IsAboutToThrow()) animation->AnimateGrenadeAttack();
  if (inUse != Main || !m_arms.At(slot) || (before != None && slot == m_arms.selectedSlot)) return;
  m_arms.selectedSlot = slot;
  if (isFirst) return ActivateRemoteWeapon();
  if (animation) animation->AnimateChangeWeaponRemote();
}

void RemoteHands::OnStateEntered(const StateInfo& state) {
  if (state.nameHash == NameHash("Medic_anim")) ActivateRemoteWeapon();
}

void RemoteHands::OnStateExited(const StateInfo& state) {
  static const int down = NameHash("Change_weapons_Down"), heal = NameHash("Medic_anim");
  if (state.nameHash == heal) Player().CharacterInfo()->healingObject->SetActive(false);
  // Draws the new gun even if a shot or a hit has interrupted the animation that puts the old one away.
  if (state.nameHash == down) TakeGun();
}

void RemoteHands::TakeKnife() {
  if (!m_arms.knife) return;
  TakeInstead(m_arms.knife->Object());
  if (const auto sounds = m_arms.knife->Object().Find<SoundController>()) sounds->MakeSound("Fire");
}

// Does nothing if a throw has cut the stab short: then the hands no longer hold the knife.
void RemoteHands::PutKnifeAway() {
  if (!HoldsKnife()) return;
  TakeInstead(nullptr);
  if (const auto animation = Player().AnimationSyncController()) animation->AnimateChangeWeaponRemote();
}

void RemoteHands::TakeAbility() {
  const auto slot = Player().PlayerAbilityController();
  if (slot && slot->ActiveAbility()) TakeInstead(slot->ActiveAbility()->Object());
}

// If a stab has cut the throw short, the knife stays in the hands.
void RemoteHands::PutAbilityAway() {
  if (!HoldsKnife()) ActivateRemoteWeapon();
}

void RemoteHands::ShowShot(ShootInfo shot, Ref<NetObject> target, bool isHead) {
  if (!m_arms.current) return;
  const Ref<IGamePlayerController> player = target ? target->Object().Find<IGamePlayerController>() : nullptr;
  if (player) shot.position = HitPoint(*player, isHead);
  if (shot.direction == Vec3(0)) shot.direction = Normalized(shot.position - m_arms.current->TracerPoint());
  if (SettingsModel::Instance().CurrentConfig().SyncTracers && IsLookingTowards(shot.position)) {
    if (target) {
      shot.hitTransform = target->Object();
      shot.decalsController = target->Object().FindInChildren<IDecalsController>();
    }
    shot.weapon = m_arms.current->Preset().presetId;
    shot.isEnemy = bool(player);
    TracerController::Show(m_arms.current->Preset().tracerPrefab,
                           {.From = m_arms.current->TracerPoint(), .To = shot.position});
    IPlayerWeaponController::RemotePlayerShot().Raise(shot);
  }
  ShowFire();
}

// No tracer is shown while the body still turns towards the point that was hit: it would begin beside the gun.
bool RemoteHands::IsLookingTowards(Vec3 point) const {
  const auto hub = FindController<IBattleSceneController>();
  const Ref<IKAimController> look = Player().IKAimController();
  if (!hub || !look) return true;
  const Vec3 way = point - m_arms.current->TracerPoint();
  return Angle(look->LookTransform()->Forward(), way) < hub->PlayerPreset().trailAngleThreshold;
}

void RemoteHands::ShowFire() {
  if (m_arms.current) m_arms.current->IsClickFire();
  if (const auto animation = Player().AnimationSyncController()) animation->AnimateShooting();
}

void RemoteHands::Load() {
  m_loading.Stop();
  if (m_arms.current) m_loading = m_host.StartRoutine(LoadOnceSeen(m_arms.current));
}

// Knife, ability or nothing may still be seen in the hands.
Routine RemoteHands::LoadOnceSeen(Ref<IWeaponController> gun) {
  co_await until([this] { return m_arms.current->Object().IsActive(); });
  if (m_arms.current == gun) gun->ReloadingProcess();
}

void RemoteHands::HoldFire(bool on) {
  m_isFireHeld = on && !Player().IsBotControl();  // bots tell each round
  m_burning.Stop();
  if (!m_arms.current) return;
  if (!on) return m_arms.current->DisableFire();
  m_arms.current->IsPressFire(true);
  ShowFire();
  const bool isFlame = m_arms.current->Preset().timeForDamage > 0;
  if (isFlame && m_isFireHeld) m_burning = m_host.StartRoutine(KeepBurning(m_arms.current));
}

// Each round moves the arms, and so is heard. But not over a reload: the last flame's end is told only after its begin,
// and the next flame may be told before it is over here.
Routine RemoteHands::KeepBurning(Ref<IWeaponController> gun) {
  const Ref<AnimationSyncController> animation = Player().AnimationSyncController();
  while (gun && animation) {
    if (!gun->IsReloading()) animation->AnimateShooting();
    co_await seconds(gun->Preset().timeForDamage);
  }
}

}  // namespace game

#include "game/player/LivingPlayer.h"

#include <algorithm>
#include <utility>

#include "engine/core/Engine.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/IKillsController.h"
#include "game/data/abilities/AbilityContainers.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/Broadcaster.h"
#include "game/foundation/CinderLog.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/input/IInputController.h"
#include "game/player/IPlayerMoveController.h"
#include "game/player/PlayerMarks.h"
#include "game/player/PlayerStateController.h"
#include "game/player/PlayerTags.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/IPlayerEffectController.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/session/room/PhotonTransformViewCustom.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

constexpr float ImmortalAfterSpawn = 3;  // seconds
constexpr int SecondsToRespawnByItself = 5;
constexpr int Lethal = 32767;  // whatever the others think of the victim's health

Ref<StunAbilityContainer> StunSettings() {
  const Ref<ActiveAbility> stun =
      TheGame::ioc().getClass<IAbilitiesData>()->GetActiveAbilityByType(ActiveAbilityType::Stun);
  return dynamic_cast<StunAbilityContainer*>(stun.Get());
}

void SwitchControls(bool on) {
  if (const auto input = ControllersManager::Instance().GetController<IInputController>())
    input->ChangeStateControls(on);
}

Ref<IWeaponController> MainWeaponOf(const IGamePlayerController& dealer, WeaponSlotType slot) {
  const Ref<IPlayerWeaponController> owner = dealer.PlayerWeaponController();
  const auto index = static_cast<std::size_t>(slot);
  return owner && index < owner->MainWeapons().size() ? owner->MainWeapons()[index] : nullptr;
}

// Of the weapon that hurt.
float Force(const IGamePlayerController& dealer, bool isCritical) {
  const Ref<IPlayerWeaponController> weapons = dealer.PlayerWeaponController();
  const Ref<IWeaponController> weapon = weapons ? weapons->CurrentWeapon() : nullptr;
  if (!weapon) return 1;
  const RagdollForces& forces = weapon->Preset().forces;
  const float force = isCritical ? forces.headForce : forces.bodyForce;
  return Approximately(force, 0) ? 1 : force;
}

}  // namespace

Ref<IBattleSceneController> LivingPlayer::Hub() {
  return ControllersManager::Instance().GetController<IBattleSceneController>();
}
Ref<IBattleModeController> LivingPlayer::Mode() {
  return ControllersManager::Instance().GetController<IBattleModeController>();
}

// --- What hurts

void LivingPlayer::AddDamageFrom(const DamageMessage& hit) {
  if (m_isDead || m_health.hp <= 0 || !Hub() || (Mode() && Mode()->IsEndBattle())) return;
  const Ref<IGamePlayerController> dealer =
      hit.botId.empty() ? Hub()->GetPlayerByPhoton(hit.sender) : Hub()->GetPlayerByID(hit.botId);
  if (!dealer) return CinderLog::Log("Return by Player killer is none");
  const int damage = m_health.Through(hit.damage);
  if (dealer->IsCurrentPlayer() && !IsCurrentPlayer()) DamageDealedToRemotePlayer.Raise({damage, hit.isCritical});
  if (m_health.immortal <= Epsilon) return;
  const Ref<IPlayerMoveController> move = PlayerMoveController();
  if (PlayerInitializationData().BotSettings[0]) return move ? move->TryAnimateHit() : void();

  m_regeneration = {};
  StopRegeneration();
  if (damage > 0 && !IsCurrentPlayer() && move) move->TryAnimateHit();
  m_health.Take(damage, hit.type);
  TellHit(*dealer, hit, damage);
  if (m_health.hp <= 0) FallDead(*dealer, hit, damage);
  PlayerHealthUpdated.Raise(true);
}

void LivingPlayer::TellHit(IGamePlayerController& dealer, const DamageMessage& hit, int damage) {
  if (!IsControlable()) return;
  const Ref<IKillsController> kills = KillsController();
  if (kills && damage > 0 && Mode() && Mode()->IsStartBattle()) {
    kills->AddDamagePlayer(dealer, static_cast<float>(damage) / static_cast<float>(m_health.maxHp + m_health.maxArmor));
  }
  if (IsCurrentPlayer() && m_health.maxArmor > 0 && m_health.armor <= 0 && std::exchange(m_signs.noArmor, false)) {
    Trigger(TriggerMark::NoArmor);
  }
  if (m_health.hp <= 0) return;
  const Ref<CameraInfoModel> camera = CameraInfo();
  LocalPlayerGetsDamage.Raise({.Delaer = dealer,
                               .Damage = static_cast<float>(damage),
                               .DamageSourcePosition = hit.from,
                               .PlayerReference = camera ? camera->cameraTransform : Object(),
                               .WeaponSlotType = hit.slot,
                               .CurrentHp = m_health.hp,
                               .CurrentArmor = m_health.armor});
  if (const auto weapon = MainWeaponOf(dealer, hit.slot)) weapon->OnDamageTo(*this, hit);
}

// --- Death

void LivingPlayer::FallDead(IGamePlayerController& dealer, const DamageMessage& hit, int damage) {
  if (const auto move = PlayerMoveController()) move->FakeDeath();
  SetPlayerTag(*this, PlayerTags::DEAD);
  const Vec3 push = Normalized(Object().Position() - hit.from) * Force(dealer, hit.isCritical);
  const PlayerWasKilledEventData kill{.Killer = dealer,
                                      .KillerName = dealer.NickName(),
                                      .VictimName = NickName(),
                                      .WeaponSlotType = hit.slot,
                                      .KillData = {push, hit.isCritical},
                                      .DamageType = hit.type};
  if (dealer.IsCurrentPlayer() && !IsCurrentPlayer()) ConfirmKill(kill, hit);
  if (!IsControlable()) return FallRemotely();
  if (const auto kills = KillsController()) kills->AddPlayerKillInfo(dealer, *this);
  Die(kill, damage);
}

void LivingPlayer::FallRemotely() {
  ShowLastHit(*this);
  // Its owner may see it otherwise: it had just become immortal.
  constexpr float SecondsToAgree = 2;
  Call(SecondsToAgree, [this] {
    if (m_isDead || m_health.hp > 0) return;
    RemotePlayerRespawn();
    View()->Call("RequestHealth", To::Controller);
  });
}

void LivingPlayer::ConfirmKill(const PlayerWasKilledEventData& kill, const DamageMessage& hit) {
  DamageMessage lethal = hit;
  lethal.damage = Lethal;
  lethal.silent = true;
  PhotonMessages::SendDamageMessage(*View(), To::Others, lethal);
  LocalPlayerKilledSomebody.Raise(kill);
  if (const auto kills = kill.Killer->KillsController()) kills->AddPlayerKillInfo(*kill.Killer, *this);
}

void LivingPlayer::Die(const PlayerWasKilledEventData& kill, int damage) {
  m_health.hp = m_health.armor = 0;
  m_isDead = true;
  m_regeneration = {};
  PlayerHealthUpdated.Raise(false);
  PlayerWasKilled.Raise(kill);
  ControllersManager::Instance().Broadcaster().Invoke(BroadcasterEventCodes::LocalPlayerBecomesDead, kill);
  const Ref<IKillsController> kills = KillsController();
  if (kills && Mode() && Mode()->IsStartBattle()) kills->SendKill(kill, damage);
  eChangeOutline.Raise(OutlineStates::None);
  if (const auto place = Object().Find<PhotonTransformViewCustom>()) place->SetSyncEnabled(false);
  if (const auto move = PlayerMoveController()) move->OnLocalPlayerDeathStateChanged(true, false);
  if (IsCurrentPlayer()) DieLocally(kill);
}

void LivingPlayer::DieLocally(const PlayerWasKilledEventData& kill) {
  ControllersManager::Instance().Broadcaster().Invoke(BroadcasterEventCodes::CurrentPlayerBecomesDead, kill);
  StopRegeneration();
  StateController()->SetState(PlayerStateController::PlayerState::Dead);
  SwitchControls(false);
  m_dying = StartRoutine(ShowDeath(DeathRecord(kill)));
}

PlayerDeathEventData LivingPlayer::DeathRecord(const PlayerWasKilledEventData& kill) {
  const IGamePlayerController& killer = *kill.Killer;
  const PlayerHealth& health = killer.Health();
  PlayerDeathEventData record{.Killer = kill.Killer,
                              .Victim = *this,
                              .KillerWeapon = killer.CurrentPlayerModel()->Weapons.At(kill.WeaponSlotType),
                              .KillerName = kill.KillerName,
                              .AutoRespawnSeconds = SecondsToRespawnByItself,
                              .KillerArmor = health.armor,
                              .KillerHealth = health.hp,
                              .KillerMaxArmor = health.maxArmor,
                              .KillerMaxHealth = health.maxHp,
                              .Suicide = &killer.Object() == &Object()};
  if (Mode()) record.Seconds = ToInt(Mode()->RespawnTime(CurrentPlayerModel()->Team));
  if (const auto kills = KillsController()) {
    record.KillerScoreVsYou = kills->GetPlayerKills(*this, killer);
    record.YourScoreVsKiller = kills->GetPlayerKills(killer, *this);
  }
  return record;
}

Routine LivingPlayer::ShowDeath(PlayerDeathEventData record) {
  co_await frames(2);
  LocalPlayerStartDying.Raise(record);
  co_await realSeconds(SettingsModel::Instance().CurrentConfig().DeathTime);
  if (!Mode() || !Mode()->IsEndBattle()) LocalPlayerBecomesDead.Raise(record);
}

void LivingPlayer::OnPlayerKilled(const PlayerKilledData& report) {
  if (IsControlable()) return;  // told when it died
  ShowEnemyGlow(*this, false);
  m_health.hp = m_health.armor = 0;
  eChangeOutline.Raise(OutlineStates::None);
  PlayerHealthUpdated.Raise(true);
  const Ref<NetObject> killerObject = NetObject::Find(report.KillerId);
  const auto killer = killerObject ? killerObject->Object().Find<IGamePlayerController>() : nullptr;
  if (!killer) return;
  const PlayerWasKilledEventData kill{.Killer = killer,
                                      .Victim = *this,
                                      .KillerName = killer->NickName(),
                                      .VictimName = NickName(),
                                      .WeaponSlotType = report.WeaponSlot,
                                      .KillData = report.KillData,
                                      .DamageType = report.DamageType};
  PlayerWasKilled.Raise(kill);
  ControllersManager::Instance().Broadcaster().Invoke(BroadcasterEventCodes::LocalPlayerBecomesDead, kill);
}

// --- Back to life

void LivingPlayer::TryRespawnLocalPlayer() {
  if (!IsControlable() || Mode()->IsEndBattle()) return;
  if (Mode()->CurrentMode() != GameModeType::Test) Hub()->RespawnPlayer(*CurrentPlayerModel());
  StartLife();
}

void LivingPlayer::ResetPlayerOnStartMatch(int spawnIndex) {
  if (!IsCurrentPlayer() || Mode()->IsEndBattle()) return;
  Hub()->RespawnPlayer(*CurrentPlayerModel(), spawnIndex);
  StartLife();
}

void LivingPlayer::StartLife() {
  m_dying.Stop();
  m_isDead = false;
  m_signs = {};
  m_regeneration = {};
  m_health = {m_health.maxHp, m_health.maxHp, m_health.maxArmor, m_health.maxArmor, m_health.maxHp};
  UpdatePlayerTeamState(*this);
  if (IsCurrentPlayer()) {
    StopRegeneration();
    StateController()->SetState(PlayerStateController::PlayerState::Idle);
    SwitchControls(true);
  }
  eChangeOutline.Raise(OutlineStates::Default);
  BeImmortalAfterSpawn();
  if (const auto place = Object().Find<PhotonTransformViewCustom>()) place->SetSyncEnabled(true);
  LocalPlayerRespawned.Raise(*this);
  PlayerHealthUpdated.Raise(false);
  SendHealth(To::Others);
  if (const auto move = PlayerMoveController()) move->OnLocalPlayerDeathStateChanged(false, true);
  View()->Call("RemotePlayerRespawn", To::Others);
}

void LivingPlayer::RemotePlayerRespawn() {
  SetRemotelyDead(false);
  UpdatePlayerTeamState(*this);
  ShowEnemyGlow(*this, true);
  RemotePlayerRespawned.Raise(*this);
}

void LivingPlayer::SetRemotelyDead(bool dead) {
  if (std::exchange(m_isDead, dead) == dead) return;
  RemotePlayerDeathStateChanged.Raise(*this);
  // Its last steps still glide; a respawned one jumps to its place.
  Call(0.3f, [this] {
    if (const auto place = Object().Find<PhotonTransformViewCustom>()) place->SetInterpEnabled(!m_isDead);
  });
}

// --- Health

template <class... To> void LivingPlayer::SendHealth(const To&... to) {
  const auto number = [](int value) { return static_cast<std::int16_t>(value); };
  View()->Call("SetHealth", to..., number(m_health.hp), number(m_health.maxHp), number(m_health.armor),
               number(m_health.maxArmor));
}

void LivingPlayer::SetFullHealth(int hp, int armor) {
  m_health = {hp, hp, armor, armor, hp, m_health.aid, m_health.immortal};
  SendHealth(To::Others);
  PlayerHealthUpdated.Raise(false);
}

void LivingPlayer::RestoreHealth(int hp, int armor) {
  m_health.hp = std::clamp(hp, 1, m_health.maxHp);
  m_health.armor = std::clamp(armor, 0, m_health.maxArmor);
  SendHealth(To::Others);
  PlayerHealthUpdated.Raise(false);
}

void LivingPlayer::SetHealth(std::int16_t hp, std::int16_t maxHp, std::int16_t armor, std::int16_t maxArmor) {
  m_health.hp = hp, m_health.maxHp = maxHp;
  m_health.armor = armor, m_health.maxArmor = maxArmor;
  PlayerHealthUpdated.Raise(false);
}

void LivingPlayer::RequestHealth(const Caller& caller) {
  const Ref<RoomPlayer> asking = Room::Current().Player(caller.player);
  if (IsControlable() && asking) SendHealth(*asking);
}

void LivingPlayer::AddHealthAndArmor(int hp, int armor) {
  if (m_isDead) return;
  const PlayerHealth before = m_health;
  m_health.Heal(hp, armor);
  PlayerHealthUpdated.Raise(false);
  PhotonMessages::SendHealMessage(*View(), To::Others, m_health.hp - before.hp, m_health.armor - before.armor);
}

void LivingPlayer::ApplyHeal(std::int16_t hp, std::int16_t armor) {
  if (m_isDead || hp < 0 || armor < 0) return;
  m_health.Heal(hp, armor);
  PlayerHealthUpdated.Raise(false);
}

void LivingPlayer::StopRegeneration() {
  if (!IsCurrentPlayer()) return;
  m_signs.regeneration = true;
  Trigger(TriggerMark::StopRegeneration);
}

void LivingPlayer::Regenerate(float dt) {
  const Regeneration::Gain gain = m_regeneration.Advance(m_health, Hub()->PlayerPreset(), dt);
  if (gain.hp == 0 && gain.armor == 0) return;
  if (IsCurrentPlayer() && gain.hp > 0 && std::exchange(m_signs.regeneration, false)) {
    Trigger(TriggerMark::StartRegeneration);
  }
  AddHealthAndArmor(gain.hp, gain.armor);
}

void LivingPlayer::UpdateNearDeath() {
  constexpr int Percent = 20;
  const bool isNear = m_health.hp * 100 <= m_health.maxHp * Percent;
  if (std::exchange(m_isNearDeath, isNear) != isNear) LocalPlayerNearDeathStateChanged.Raise(isNear);
  if (m_health.hp < m_health.maxHp) {
    m_signs.fullHp = true;
  } else if (std::exchange(m_signs.fullHp, false)) {
    Trigger(TriggerMark::FullHp);
  }
}

void LivingPlayer::Live() {
  if (m_isStunned && m_stunEnd <= Clock::Now()) IsStunnedChanged.Raise(m_isStunned = false);
  if (m_isDead || !IsControlable() || !Hub()) return;
  Regenerate(Clock::FrameTime());
  if (IsCurrentPlayer()) UpdateNearDeath();
}

// --- What protects it, and what holds it

void LivingPlayer::ActivateImmortal(float absorbedShare, float seconds, bool showEffect) {
  m_health.immortal = 1 - absorbedShare;
  View()->Call("ActivateImmortalRPC", To::Others, seconds, absorbedShare);
  ShowImmortality(seconds);
  const Ref<IPlayerEffectController> effects = PlayerEffectController();
  if (showEffect && effects) effects->ShowEffect(EffectType::Invulnerability, EffectShowMode::Others);
}

void LivingPlayer::BeImmortalAfterSpawn() { ActivateImmortal(1, ImmortalAfterSpawn, /*showEffect=*/false); }

void LivingPlayer::ActivateImmortalRPC(float seconds, float) { ShowImmortality(seconds); }

void LivingPlayer::ShowImmortality(float seconds) {
  OnPlayerControllerInitialized({this, [this, seconds] {
                                   eChangeOutline.Raise(OutlineStates::NoDamage);
                                   Call(seconds, [this] {
                                     m_health.immortal = 1;
                                     if (!m_isDead) eChangeOutline.Raise(OutlineStates::Default);
                                     const Ref<IPlayerEffectController> effects = PlayerEffectController();
                                     if (IsControlable() && effects) effects->StopEffect(EffectType::Invulnerability);
                                   });
                                 }});
}

void LivingPlayer::SetInvisible(bool invisible) {
  if (std::exchange(m_isInvisible, invisible) == invisible) return;
  InvisibilityChanged.Raise(invisible);
  if (!IsCurrentPlayer() && !IsEnemy()) return;
  if (const auto skin = SkinController()) {
    skin->SetMaterialForSkin(invisible ? AbilitySkinType::Invisibility : AbilitySkinType::None, IsCurrentPlayer());
  }
  ShowEnemyGlow(*this, !invisible);
}

void LivingPlayer::TryStun() {
  if (m_isDead || (m_isStunned && !(StunSettings() && StunSettings()->stackable))) return;
  View()->Call("SetStunStateRPC", To::All, View()->netId);
}

void LivingPlayer::SetStunStateRPC(std::int32_t netId) {
  const Ref<StunAbilityContainer> settings = StunSettings();
  if (netId != View()->netId || !settings) return;
  m_stunEnd = Clock::Now() + settings->duration;
  if (!std::exchange(m_isStunned, true)) IsStunnedChanged.Raise(true);
}

void LivingPlayer::ListenToAidKit() {
  const Ref<IPlayerAbilityController> abilities = PlayerAbilityController();
  const Ref<IActiveAbilityController> ability = abilities ? abilities->ActiveAbility() : nullptr;
  const auto kit = ability ? ability->Object().Find<IPlayerHealingController>() : nullptr;
  if (!kit) return;
  kit->AidKitActivated += {this, [this, kit](const AidKitContainer& preset) {
                             const auto* protection = preset.GetAbilityAid(AidKitContainer::TypeAidAbility::LessDamage);
                             if (protection) m_health.aid = protection->percent;
                             m_health.desired = m_health.hp + kit->TotalRestorationPoints();
                           }};
  kit->AidKitDisabled += {this, [this] {
                            m_health.aid = 1;
                            m_health.desired = m_health.hp;
                          }};
}

// --- Between the copies

void LivingPlayer::ListCalls(Calls& calls) {
  IDamageReceiver::ListCalls(calls);
  calls.On("SetHealth", &LivingPlayer::SetHealth, From::Controller);
  calls.On("RequestHealth", &LivingPlayer::RequestHealth);
  calls.On("ApplyHeal", &LivingPlayer::ApplyHeal);
  calls.On("SetStunStateRPC", &LivingPlayer::SetStunStateRPC);
  calls.On("ActivateImmortalRPC", &LivingPlayer::ActivateImmortalRPC, From::Controller);
  calls.On("RemotePlayerRespawn", &LivingPlayer::RemotePlayerRespawn, From::Controller);
}

void LivingPlayer::WriteState(ByteWriter& to) {
  const auto percent = [](float share) { return static_cast<std::uint8_t>(std::clamp(ToInt(share * 100), 0, 255)); };
  to.Put(static_cast<std::int16_t>(m_health.hp));
  to.Put(m_isInvisible);
  to.Put(percent(m_health.aid));
  to.Put(percent(m_health.immortal));
}

void LivingPlayer::ReadState(ByteReader& from) {
  const auto hp = from.Get<std::int16_t>();
  const auto isInvisible = from.Get<bool>();
  const auto aid = from.Get<std::uint8_t>(), immortal = from.Get<std::uint8_t>();
  if (!from.Ok()) return;
  SetInvisible(isInvisible);
  m_health.aid = static_cast<float>(aid) / 100;
  m_health.immortal = static_cast<float>(immortal) / 100;
  SetRemotelyDead(hp <= 0);
  if (m_isDead && Object().tag != PlayerTags::DEAD) SetPlayerTag(*this, PlayerTags::DEAD);
}

}  // namespace game

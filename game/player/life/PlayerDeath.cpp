// How a player dies and comes back.
#include <utility>

#include "game/battle/BattleEvents.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/score/IKillsController.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/input/IInputController.h"
#include "game/player/Claims.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/IPlayerMoveController.h"
#include "game/player/PlayerRig.h"
#include "game/player/PlayerStateController.h"
#include "game/player/PlayerTags.h"
#include "game/player/life/LivingPlayer.h"
#include "game/session/room/PhotonTransformViewCustom.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

// How hard the weapon in the killer's hands pushes the body.
float Force(const IGamePlayerController& killer, bool isCritical) {
  const Ref<IPlayerWeaponController> weapons = killer.PlayerWeaponController();
  const Ref<IWeaponController> weapon = weapons ? weapons->CurrentWeapon() : nullptr;
  if (!weapon) return 1;
  const RagdollForces& forces = weapon->Preset().forces;
  const float force = isCritical ? forces.headForce : forces.bodyForce;
  return Approximately(force, 0) ? 1 : force;
}

// What this client has seen of a death, with the push that the body gets.
PlayerWasKilledEventData DescribeKill(IGamePlayerController& killer, IGamePlayerController& victim,
                                      const DamageMessage& hit) {
  const Vec3 push = Normalized(victim.Object().Position() - hit.from) * Force(killer, hit.isCritical);
  return {.Killer = killer,
          .Victim = victim,
          .KillerName = killer.NickName(),
          .VictimName = victim.NickName(),
          .WeaponSlotType = hit.slot,
          .KillData = {push, hit.isCritical},
          .DamageType = hit.type};
}

PlayerDeathEventData DescribeDeath(IGamePlayerController& victim, const PlayerWasKilledEventData& kill) {
  constexpr int SecondsToRespawnByItself = 5;
  const IGamePlayerController& killer = *kill.Killer;
  const PlayerHealth& health = killer.Health();
  PlayerDeathEventData record{.Killer = kill.Killer,
                              .Victim = victim,
                              .KillerWeapon = killer.CurrentPlayerModel()->Weapons.At(kill.WeaponSlotType),
                              .KillerName = kill.KillerName,
                              .AutoRespawnSeconds = SecondsToRespawnByItself,
                              .KillerArmor = health.armor,
                              .KillerHealth = health.hp,
                              .KillerMaxArmor = health.maxArmor,
                              .KillerMaxHealth = health.maxHp,
                              .Suicide = &killer == &victim};
  const auto mode = FindController<IBattleModeController>();
  if (mode) record.Seconds = ToInt(mode->RespawnTime(victim.CurrentPlayerModel()->Team));
  if (const auto kills = victim.KillsController()) {
    record.KillerScoreVsYou = kills->GetPlayerKills(victim, killer);
    record.YourScoreVsKiller = kills->GetPlayerKills(killer, victim);
  }
  return record;
}

void SwitchControls(bool on) {
  if (const auto input = FindController<IInputController>()) input->ChangeStateControls(on);
}

void LieDown(IGamePlayerController& player) {
  if (const auto move = player.PlayerMoveController()) move->FakeDeath();
  SetPlayerTag(player, PlayerTags::DEAD);
}

}  // namespace

void LivingPlayer::FallDead(IGamePlayerController& dealer, const DamageMessage& hit, int damage) {
  LieDown(*this);
  ShowEnemyGlow(*this, false);
  if (!IsCurrentPlayer()) ShowLastHit(*this);
  const PlayerWasKilledEventData kill = DescribeKill(dealer, *this, hit);
  if (dealer.IsCurrentPlayer() && !IsCurrentPlayer()) ConfirmKill(kill, hit);
  m_hasFallen = true;
  if (!IsControlable()) return;
  if (const auto kills = KillsController()) kills->AddPlayerKillInfo(dealer, *this);
  Die(kill, damage);
}

void LivingPlayer::ConfirmKill(const PlayerWasKilledEventData& kill, const DamageMessage& hit) {
  DamageMessage lethal = hit;
  lethal.damage = DamageMessage::Lethal;
  lethal.silent = true;
  PhotonMessages::SendDamageMessage(*View(), To::Others, lethal);
  LocalPlayerKilledSomebody.Raise(kill);
}

void LivingPlayer::Die(const PlayerWasKilledEventData& kill, int damage) {
  m_health.hp = m_health.armor = 0;
  m_isDead = true;
  m_regeneration = {};
  PlayerHealthUpdated.Raise(false);
  PlayerWasKilled.Raise(kill);
  Broadcaster::Raise(game::LocalPlayerBecomesDead{kill});
  const Ref<IKillsController> kills = KillsController();
  if (kills && Mode() && Mode()->IsStartBattle()) kills->SendKill(kill, damage);
  eChangeOutline.Raise(OutlineStates::None);
  if (const auto place = Object().Find<PhotonTransformViewCustom>()) place->SetSyncEnabled(false);
  if (const auto move = PlayerMoveController()) move->OnLocalPlayerDeathStateChanged(true, false);
  if (IsCurrentPlayer()) DieLocally(kill);
}

void LivingPlayer::DieLocally(const PlayerWasKilledEventData& kill) {
  Broadcaster::Raise(CurrentPlayerBecomesDead{kill});
  m_signs.StopRegeneration();
  StateController()->SetState(PlayerStateController::PlayerState::Dead);
  SwitchControls(false);
  m_dying = StartRoutine(ShowDeath(DescribeDeath(*this, kill)));
}

Routine LivingPlayer::ShowDeath(PlayerDeathEventData record) {
  co_await frames(2);
  LocalPlayerStartDying.Raise(record);
  co_await realSeconds(SettingsModel::Instance().CurrentConfig().DeathTime);
  if (!record.Killer) record.KillerWeapon = nullptr;  // the killer has left meanwhile, and taken the weapon along
  if (!Mode() || !Mode()->IsEndBattle()) LocalPlayerBecomesDead.Raise(record);
}

void LivingPlayer::OnPlayerKilled(const PlayerKilledData& report) {
  if (IsControlable()) return;                            // this client knows of the death already
  if (!std::exchange(m_hasFallen, true)) LieDown(*this);  // this client saw no deadly hit
  m_healthChanged = Clock::Now();
  ShowEnemyGlow(*this, false);
  m_health.hp = m_health.armor = 0;
  eChangeOutline.Raise(OutlineStates::None);
  PlayerHealthUpdated.Raise(true);
  const Ref<IGamePlayerController> killer = PlayerWith(report.KillerId);
  if (!killer) return;
  const PlayerWasKilledEventData kill{.Killer = killer,
                                      .Victim = *this,
                                      .KillerName = killer->NickName(),
                                      .VictimName = NickName(),
                                      .WeaponSlotType = report.WeaponSlot,
                                      .KillData = report.KillData,
                                      .DamageType = report.DamageType};
  PlayerWasKilled.Raise(kill);
  Broadcaster::Raise(game::LocalPlayerBecomesDead{kill});
}

// --- Back to life

void LivingPlayer::TryRespawnLocalPlayer() {
  if ((!m_isDead && m_health.hp > 0) || !IsControlable() || Mode()->IsEndBattle()) return;
  if (Mode()->CurrentMode() != GameModeType::Test) Hub()->RespawnPlayer(*CurrentPlayerModel());
  StartLife();
}

// Begins no new life for a living player: others would see it vanish and come back through a portal.
void LivingPlayer::ResetPlayerOnStartMatch(int spawnIndex) {
  if (!IsCurrentPlayer() || Mode()->IsEndBattle()) return;
  if (m_isDead) return TryRespawnLocalPlayer();
  // If the master's state came before this call, the battle has begun: the player walks already, and isn't moved.
  if (!Mode()->IsStartBattle()) Hub()->RespawnPlayer(*CurrentPlayerModel(), spawnIndex);
  SetFullHealth(m_health.maxHp, m_health.maxArmor);
  BeImmortalAfterSpawn();
}

void LivingPlayer::StartLife() {
  m_dying.Stop();
  m_isDead = false;
  m_hasFallen = false;
  m_regeneration = {};
  m_health = {m_health.maxHp, m_health.maxHp, m_health.maxArmor, m_health.maxArmor, m_health.maxHp};
  UpdatePlayerTeamState(*this);
  ShowEnemyGlow(*this, true);
  if (IsCurrentPlayer()) {
    m_signs.StartLife();
    StateController()->SetState(PlayerStateController::PlayerState::Idle);
    SwitchControls(true);
  }
  eChangeOutline.Raise(OutlineStates::Default);
  if (const auto place = Object().Find<PhotonTransformViewCustom>()) place->SetSyncEnabled(true);
  LocalPlayerRespawned.Raise(*this);
  PlayerHealthUpdated.Raise(false);
  SendHealth();
  if (const auto move = PlayerMoveController()) move->OnLocalPlayerDeathStateChanged(false, true);
  View()->Call<&LivingPlayer::RemotePlayerRespawn>(To::Others);
  if (IsCurrentPlayer()) BeImmortalAfterSpawn();
}

void LivingPlayer::RemotePlayerRespawn() {
  m_revived = Clock::Now();
  SetRemotelyDead(false);
  StandUpRemotely();
}

// Called twice as a player comes back: by RemotePlayerRespawn and for the player's state. The second call does nothing,
// like any call for a player who hasn't fallen on this client.
void LivingPlayer::StandUpRemotely() {
  if (!std::exchange(m_hasFallen, false)) return;
  UpdatePlayerTeamState(*this);
  ShowEnemyGlow(*this, true);
  eChangeOutline.Raise(OutlineStates::Default);
  RemotePlayerRespawned.Raise(*this);
}

void LivingPlayer::SetRemotelyDead(bool dead) {
  if (std::exchange(m_isDead, dead) == dead) return;
  UpdatePlayerTeamState(*this);
  RemotePlayerDeathStateChanged.Raise(*this);
  if (dead) m_hasFallen = true;
  if (!dead) StandUpRemotely();
  // Waits before it switches interpolation. So a dead player's last steps are still smooth, and a player who comes back
  // is at its new place at once, instead of gliding there.
  Call(0.3f, [this] {
    if (const auto place = Object().Find<PhotonTransformViewCustom>()) place->SetInterpEnabled(!m_isDead);
  });
}

}  // namespace game

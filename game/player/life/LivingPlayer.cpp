#include "game/player/life/LivingPlayer.h"

#include <algorithm>
#include <utility>

#include "engine/core/Engine.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/battle/IBattleModeController.h"
#include "game/battle/IBattleSceneController.h"
#include "game/battle/score/IKillsController.h"
#include "game/data/abilities/AbilityContainers.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/player/Claims.h"
#include "game/player/IPlayerMoveController.h"
#include "game/player/PlayerRig.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/presentation/IPlayerEffectController.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

constexpr float ImmortalAfterSpawn = 3;  // seconds
constexpr double Verdict = 2;            // seconds after a deadly hit; by then everybody knows whether it was one

Ref<StunAbilityContainer> StunSettings() {
  const Ref<ActiveAbility> stun =
      TheGame::ioc().getClass<IAbilitiesData>()->GetActiveAbilityByType(ActiveAbilityType::Stun);
  return dynamic_cast<StunAbilityContainer*>(stun.Get());
}

Ref<IWeaponController> MainWeaponOf(const IGamePlayerController& dealer, WeaponSlotType slot) {
  const Ref<IPlayerWeaponController> owner = dealer.PlayerWeaponController();
  const auto index = static_cast<std::size_t>(slot);
  return owner && index < owner->MainWeapons().size() ? owner->MainWeapons()[index] : nullptr;
}

}  // namespace

Ref<IBattleSceneController> LivingPlayer::Hub() { return FindController<IBattleSceneController>(); }
Ref<IBattleModeController> LivingPlayer::Mode() { return FindController<IBattleModeController>(); }

// --- Damage

void LivingPlayer::AddDamageFrom(const DamageMessage& told) {
  if (m_isDead || m_health.hp <= 0 || !Hub() || (Mode() && Mode()->IsEndBattle())) return;
  const Ref<IGamePlayerController> dealer =
      told.botId.empty() ? Hub()->GetPlayerByPhoton(told.sender) : Hub()->GetPlayerByID(told.botId);
  if (!dealer) return CinderLog::Log("Return by Player killer is none");
  if (!dealer->PlayerWeaponController()) return CinderLog::Log("Return by Player weapon is none");
  DamageMessage hit = told;
  if (!m_limits.Admit(hit, *dealer, *this))
    return CinderLog::Log("Return by impossible hit of {0}", dealer->NickName());
  const int damage = m_health.Through(hit.damage);
  if (dealer->IsCurrentPlayer() && !IsCurrentPlayer()) DamageDealedToRemotePlayer.Raise({damage, hit.isCritical});
  if (m_health.dmgPercentImmortal <= Epsilon) return;
  if (IsCurrentPlayer() && Hub()->PlayerPreset().isInvincible) return SendHealth();  // undoes the hit on other copies
  const Ref<IPlayerMoveController> move = PlayerMoveController();
  if (PlayerInitializationData().BotSettings.IsImmortal) {
    if (move) move->TryAnimateHit();
    return;
  }

  m_regeneration = {};
  if (IsCurrentPlayer()) m_signs.StopRegeneration();
  const bool hasBegun = Mode() && Mode()->IsStartBattle();
  if (damage > 0 && hasBegun && !IsCurrentPlayer() && move) move->TryAnimateHit();
  m_health.Take(damage, hit.type);
  m_healthChanged = Clock::Now();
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

// --- Health

void LivingPlayer::SendHealth(Ref<RoomPlayer> onlyTo) const {
  const auto number = [](int value) { return static_cast<std::int16_t>(value); };
  const auto send = [&](const auto& to) {
    View()->Call<&LivingPlayer::SetHealth>(to, number(m_health.hp), number(m_health.maxHp), number(m_health.armor),
                                           number(m_health.maxArmor));
  };
  onlyTo ? send(*onlyTo) : send(To::Others);
}

void LivingPlayer::SetFullHealth(int hp, int armor) {
  m_health = {hp, hp, armor, armor, hp, m_health.dmgPercentAid, m_health.dmgPercentImmortal};
  SendHealth();
  PlayerHealthUpdated.Raise(false);
}

void LivingPlayer::RestoreHealth(int hp, int armor) {
  m_health.hp = std::clamp(hp, 1, m_health.maxHp);
  m_health.armor = std::clamp(armor, 0, m_health.maxArmor);
  SendHealth();
  PlayerHealthUpdated.Raise(false);
}

void LivingPlayer::SetHealth(std::int16_t hp, std::int16_t maxHp, std::int16_t armor, std::int16_t maxArmor) {
  if (maxHp <= 0 || maxArmor < 0) return;  // no player has such values
  m_health.maxHp = maxHp;
  m_health.maxArmor = maxArmor;
  m_health.hp = std::clamp<int>(hp, 0, maxHp);
  m_health.armor = std::clamp<int>(armor, 0, maxArmor);
  PlayerHealthUpdated.Raise(false);
}

void LivingPlayer::RequestHealth(const Caller& caller) {
  const Ref<RoomPlayer> asking = Room::Current().Player(caller.player);
  if (IsControlable() && asking) SendHealth(asking);
}

void LivingPlayer::AddHealthAndArmor(int hp, int armor) {
  if (m_isDead) return;
  const PlayerHealth before = m_health;
  m_health.Heal(hp, armor);
  PlayerHealthUpdated.Raise(false);
  const int healed = m_health.hp - before.hp, mended = m_health.armor - before.armor;
  if (healed + mended > 0) {
    m_healthModifications.Validate(healed + mended, Room::Current().Time(), m_isDead,
                                   Hub()->PlayerPreset().maxMessageLatency);
  }
  PhotonMessages::SendHealMessage(*View(), To::Others, healed, mended);
}

void LivingPlayer::SetHealthAndArmor(int hp, int armor) {
  if (m_isDead) return;
  m_health.hp = std::clamp(hp, 0, m_health.maxHp);
  m_health.armor = std::clamp(armor, 1, std::max(m_health.maxArmor, 1));
  SendHealth();
  if (m_health.hp == 0) FallDead(*this, {.from = Object().Position() - Object().Forward()}, 0);
  PlayerHealthUpdated.Raise(false);
}

// Doesn't heal a player who has fallen on this copy. If it still lives on its own client, that client will tell.
void LivingPlayer::ApplyHeal(std::int16_t hp, std::int16_t armor, const Caller& caller) {
  if (m_isDead || m_health.hp <= 0 || hp < 0 || armor < 0 || !MayHelp(caller, *this)) return;
  if (!caller.controller) {
    const Ref<IGamePlayerController> friendly = PlayerOf(caller.player);
    if (!AdmitUse(*friendly, caller.time)) return;
    const float share = AbilityOf<IHealingAbility>(friendly)->HealthMod();
    hp = static_cast<std::int16_t>(std::min<int>(hp, ToInt(share * static_cast<float>(m_health.maxHp))));
    armor = 0;
  }
  m_health.Heal(hp, armor);
  m_healthChanged = Clock::Now();
  PlayerHealthUpdated.Raise(false);
}

// Takes over the health that the player's client tells. This copy's may differ: a hit just as protection begins or ends
// may count on one of the two clients only. A copy that has fallen by such a hit stands up again.
void LivingPlayer::Agree(int hp, int armor) {
  constexpr double Settling = 1;  // seconds after a hit or heal; by then the client's state includes it
  if (hp <= 0 || Clock::Now() < m_healthChanged + (m_hasFallen ? Verdict : Settling)) return;
  StandUpRemotely();
  if (m_health.hp == hp && m_health.armor == armor) return;
  m_health.hp = std::min(hp, m_health.maxHp);
  m_health.armor = std::clamp(armor, 0, m_health.maxArmor);
  PlayerHealthUpdated.Raise(false);
}

void LivingPlayer::Regenerate(float dt) {
  const Ref<RuntimePlayerSkinController> skin = SkinController();
  const auto worn = skin ? skin->GetAllAbilities() : std::vector<Ref<ArmorAbility>>();
  const Regeneration::Gain gain = m_regeneration.Advance(m_health, {Hub()->PlayerPreset(), worn}, dt);
  if (gain.hp == 0 && gain.armor == 0) return;
  if (IsCurrentPlayer() && gain.hp > 0) m_signs.StartRegeneration();
  AddHealthAndArmor(gain.hp, gain.armor);
}

void LivingPlayer::Live() {
  if (m_stunEnd <= Clock::Now()) SetStunned(false);
  if (m_isDead || !IsControlable() || !Hub()) return;
  // This bot fell while its master was silent: nobody has told whether it is dead. Now this client leads, and the bot
  // begins a new life.
  if (m_health.hp <= 0 && Clock::Now() > m_healthChanged + Verdict && Mode()) return TryRespawnLocalPlayer();
  Regenerate(Clock::FrameTime());
  if (IsCurrentPlayer()) m_signs.Update(*this, m_lowHealthThreshold);
}

// --- Protection, invisibility and stun

void LivingPlayer::ActivateImmortal(float absorbedShare, float seconds, bool showEffect) {
  m_health.dmgPercentImmortal = 1 - absorbedShare;
  View()->Call<&LivingPlayer::ActivateImmortalRPC>(To::Others, seconds, absorbedShare);
  ShowImmortality(seconds);
  const Ref<IPlayerEffectController> effects = PlayerEffectController();
  if (showEffect && effects) effects->ShowEffect(EffectType::Invulnerability, EffectShowMode::Others);
}

void LivingPlayer::BeImmortalAfterSpawn() { ActivateImmortal(1, ImmortalAfterSpawn, /*showEffect=*/false); }

void LivingPlayer::ActivateImmortalRPC(float seconds, float) { ShowImmortality(seconds); }

void LivingPlayer::ShowImmortality(float seconds) {
  OnPlayerControllerInitialized(By(this, [this, seconds] {
    eChangeOutline.Raise(OutlineStates::NoDamage);
    m_protection.Stop();  // the end of an earlier protection would end this one, too
    m_protection = Call(seconds, [this] {
      m_health.dmgPercentImmortal = 1;
      if (!m_isDead) eChangeOutline.Raise(OutlineStates::Default);
      const Ref<IPlayerEffectController> effects = PlayerEffectController();
      if (IsControlable() && effects) effects->StopEffect(EffectType::Invulnerability);
    });
  }));
}

void LivingPlayer::SetInvisible(bool invisible) {
  if (std::exchange(m_isInvisible, invisible) == invisible) return;
  OnPlayerControllerInitialized({this, &LivingPlayer::ShowInvisibility});  // only dressed players can be hidden
}

void LivingPlayer::ShowInvisibility() {
  InvisibilityChanged.Raise(m_isInvisible);
  if (!IsCurrentPlayer() && !IsEnemy()) return;
  if (const auto skin = SkinController()) {
    skin->SetMaterialForSkin(m_isInvisible ? AbilitySkinType::Invisibility : AbilitySkinType::None, IsCurrentPlayer());
  }
  ShowEnemyGlow(*this, !m_isInvisible);
}

// Outlines a protected player, also on clients that came after the protection had begun.
void LivingPlayer::ShowProtection() {
  if (!m_isDead) eChangeOutline.Raise(m_isProtected ? OutlineStates::NoDamage : OutlineStates::Default);
}

void LivingPlayer::TryStun() {
  if (m_isDead || (m_isStunned && !(StunSettings() && StunSettings()->stackable))) return;
  View()->Call<&LivingPlayer::SetStunStateRPC>(To::All, View()->netId);
}

void LivingPlayer::SetStunStateRPC(std::int32_t netId, const Caller& caller) {
  const Ref<IGamePlayerController> stunner = PlayerOf(caller.player);
  const auto* stun = AbilityOf<StunAbilityContainer>(stunner);
  if (netId != View()->netId || !stun || !IsNear(*stunner, Object().Position(), stun->length)) return;
  if ((m_isStunned && !stun->stackable) || !AdmitUse(*stunner, caller.time)) return;
  m_stunEnd = Clock::Now() + stun->duration;
  SetStunned(true);
}

void LivingPlayer::SetStunned(bool stunned) {
  if (std::exchange(m_isStunned, stunned) == stunned) return;
  const Ref<IPlayerEffectController> effects = PlayerEffectController();
  const Ref<PlayerEffectModel> stars = effects ? effects->GetEffect(EffectType::Stun) : nullptr;
  if (stars) stunned ? stars->Play() : stars->Stop();
  IsStunnedChanged.Raise(stunned);
}

void LivingPlayer::ListenToAidKit() {
  const Ref<IPlayerAbilityController> abilities = PlayerAbilityController();
  const Ref<IActiveAbilityController> ability = abilities ? abilities->ActiveAbility() : nullptr;
  const auto kit = ability ? ability->Object().Find<IPlayerHealingController>() : nullptr;
  if (!kit) return;
  kit->AidKitActivated += By(this, [this, kit](const AidKitContainer& preset) {
    const auto* protection = preset.GetAbilityAid(AidKitContainer::TypeAidAbility::LessDamage);
    if (protection) m_health.dmgPercentAid = protection->percent;
    m_health.desired = m_health.hp + kit->TotalRestorationPoints();
  });
  kit->AidKitDisabled += By(this, [this] {
    m_health.dmgPercentAid = 1;
    m_health.desired = m_health.hp;
  });
}

// --- What the copies tell each other

void LivingPlayer::ListCalls(Calls& calls) {
  IDamageReceiver::ListCalls(calls);
  calls.On<From::Controller, &LivingPlayer::SetHealth, &LivingPlayer::ActivateImmortalRPC,
           &LivingPlayer::RemotePlayerRespawn>();
  calls.On<From::Anybody, &LivingPlayer::RequestHealth, &LivingPlayer::ApplyHeal, &LivingPlayer::SetStunStateRPC>();
}

void LivingPlayer::WriteState(ByteWriter& to) {
  const auto percent = [](float share) { return static_cast<std::uint8_t>(std::clamp(ToInt(share * 100), 0, 255)); };
  to.Put(static_cast<std::int16_t>(m_health.hp), static_cast<std::int16_t>(m_health.armor), m_isInvisible,
         percent(m_health.dmgPercentAid), percent(m_health.dmgPercentImmortal));
}

void LivingPlayer::ReadState(ByteReader& from) {
  // On bad lines a state that tells of the last death may come later than the call that tells of the new life. People
  // don't die again so soon, since they begin protected. A bot that does counts as dead a moment later.
  constexpr double Latest = 0.5;  // seconds from the call until the last such state
  const auto hp = from.Get<std::int16_t>(), armor = from.Get<std::int16_t>();
  const auto isInvisible = from.Get<bool>();
  const auto aid = from.Get<std::uint8_t>(), immortal = from.Get<std::uint8_t>();
  if (!from.Ok() || (hp <= 0 && Clock::Now() < m_revived + Latest)) return;
  SetRemotelyDead(hp <= 0);
  Agree(hp, armor);
  const auto* cloak = AbilityOf<InvisibilityAbilityContainer>(*this);
  SetInvisible(isInvisible && cloak && AdmitUse(*this, Room::Current().Time(), cloak->duration + 1));
  m_health.dmgPercentAid = static_cast<float>(aid) / 100;
  m_health.dmgPercentImmortal = static_cast<float>(immortal) / 100;
  const bool isProtected = immortal < 100;
  if (std::exchange(m_isProtected, isProtected) != isProtected)
    OnPlayerControllerInitialized({this, &LivingPlayer::ShowProtection});
}

}  // namespace game

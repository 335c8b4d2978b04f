#include "game/abilities/effects/PlayerWeaponAbilityHandler.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "game/data/abilities/ActiveAbility.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"

namespace game {
namespace {

bool Resists(const ArmorAbility& ability, WeaponAbilityEffect effect) {
  return ability.type == (effect == WeaponAbilityEffect::Burning ? ArmorAbilityType::FireResistance
                                                                 : ArmorAbilityType::PoisonResistance);
}

// A bot's stays with its body, whoever runs it.
bool IsThere(const DamageMessage& hit) { return !hit.botId.empty() || Room::Current().Player(hit.sender); }

}  // namespace

const EffectDataContainer* PlayerEffectDataContainer::GetEffectData(WeaponAbilityEffect effect) const {
  const auto found = std::ranges::find(effectsData, effect, &EffectDataContainer::effectType);
  return found == effectsData.end() ? nullptr : &*found;
}

void PlayerWeaponAbilityHandler::OnCreate() { m_player = Object().Find<IGamePlayerController>(); }

void PlayerWeaponAbilityHandler::AddEffectWithAuthority(WeaponAbilityEffect effect, const DamageMessage& hit) {
  const EffectDataContainer* data = m_effectsData ? m_effectsData->GetEffectData(effect) : nullptr;
  if (!data || !m_player->IsControlable()) return;
  if (m_currentEffects.contains(effect) && !data->resetLifetime) return;
  const double now = Clock::Now();
  const auto running = m_currentEffects.find(effect);
  const double next = running == m_currentEffects.end() ? now : running->second.next;
  m_currentEffects[effect] = {data, hit, now + data->lifeTime * BuffsOf(effect).lifetime, next};
}

void PlayerWeaponAbilityHandler::OnFrame() {
  for (auto running = m_currentEffects.begin(); running != m_currentEffects.end();) {
    running = GoesOn(running->second) ? std::next(running) : m_currentEffects.erase(running);
  }
}

bool PlayerWeaponAbilityHandler::GoesOn(PeriodicDamageEffect& effect) const {
  const double now = Clock::Now();
  if (now > effect.next) {
    if (!IsThere(effect.hit)) return false;
    effect.next = now + effect.data->damageRate;
    Hurt(effect);
  }
  return !m_player->IsDead() && now <= effect.end;
}

void PlayerWeaponAbilityHandler::Hurt(const PeriodicDamageEffect& effect) const {
  DamageMessage tick = effect.hit;
  tick.damage = RoundHalfEven(effect.data->damage * BuffsOf(effect.data->effectType).damage);
  tick.from = Object().Position();
  tick.type = effect.data->damageType;
  tick.isCritical = false;
  PhotonMessages::SendDamageMessage(*m_player->View(), To::All, tick);
}

PlayerWeaponAbilityHandler::AbilityEffectBuffs PlayerWeaponAbilityHandler::BuffsOf(WeaponAbilityEffect effect) const {
  AbilityEffectBuffs buffs;
  const Ref<RuntimePlayerSkinController> skin = m_player->SkinController();
  if (!skin) return buffs;
  for (const Ref<ArmorAbility>& ability : skin->GetAllAbilities()) {
    if (!Resists(*ability, effect)) continue;
    buffs.lifetime *= ability->floatParameter1;
    buffs.damage *= ability->floatParameter2;
  }
  return buffs;
}

static const Registered<PlayerEffectDataContainer> registeredData;
static const Registered<PlayerWeaponAbilityHandler> registered;

}  // namespace game

#include <algorithm>
#include <map>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/core/Engine.h"
#include "game/abilities/IPeriodicEffects.h"
#include "game/data/abilities/ActiveAbility.h"
#include "game/foundation/BaseGameObject.h"
#include "game/player/IGamePlayerController.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"

namespace game {
namespace {

// An effect that goes on hurting after a hit.
struct EffectDataContainer {
  WeaponAbilityEffect effectType = WeaponAbilityEffect::None;
  DamageType damageType = DamageType::EffectAll;
  float lifeTime = 0;          // seconds that the whole effect lasts
  float damageRate = 0;        // seconds between two ticks
  float damage = 0;            // damage of each tick
  bool resetLifetime = false;  // another hit begins the effect anew
};

struct PlayerEffectDataContainer : Asset {
  std::vector<EffectDataContainer> effectsData;

  // Null: there is no such effect.
  const EffectDataContainer* GetEffectData(WeaponAbilityEffect effect) const {
    const auto found = std::ranges::find(effectsData, effect, &EffectDataContainer::effectType);
    return found == effectsData.end() ? nullptr : &*found;
  }

  static void Fields(auto&& field) { field(Names<&PlayerEffectDataContainer::effectsData>); }
};

bool Resists(const ArmorAbility& ability, WeaponAbilityEffect effect) {
  return ability.type == (effect == WeaponAbilityEffect::Burning ? ArmorAbilityType::FireResistance
                                                                 : ArmorAbilityType::PoisonResistance);
}

// Whether the player who hit is still in the battle. Bots always are: a new master takes them over.
bool IsThere(const DamageMessage& hit) { return !hit.botId.empty() || Room::Current().Player(hit.sender); }

// Burning and poison on one player. The effects run on the client that controls this player, and hurt in the name
// of whoever hit it. Clothes can make them shorter and weaker.
class PlayerWeaponAbilityHandler final : public BaseGameObject, public IPeriodicEffects {
 public:
  void AddEffectWithAuthority(WeaponAbilityEffect effect, const DamageMessage& hit) override {
    const EffectDataContainer* data = m_effectsData ? m_effectsData->GetEffectData(effect) : nullptr;
    if (!data || !m_player->IsControlable()) return;
    if (m_currentEffects.contains(effect) && !data->resetLifetime) return;
    const double now = Clock::Now();
    const auto running = m_currentEffects.find(effect);
    const double next = running == m_currentEffects.end() ? now : running->second.next;
    m_currentEffects[effect] = {data, hit, now + data->lifeTime * BuffsOf(effect).lifetime, next};
  }

  void OnCreate() override { m_player = Object().Find<IGamePlayerController>(); }

  void OnFrame() override {
    for (auto running = m_currentEffects.begin(); running != m_currentEffects.end();) {
      running = GoesOn(running->second) ? std::next(running) : m_currentEffects.erase(running);
    }
  }

  static void Fields(auto&& field) { field(Names<&PlayerWeaponAbilityHandler::m_effectsData>); }

 private:
  struct AbilityEffectBuffs {  // the shares of an effect's lifetime and damage that clothes let through
    float lifetime = 1, damage = 1;
  };
  struct PeriodicDamageEffect {
    const EffectDataContainer* data = nullptr;
    DamageMessage hit;  // the hit that began the effect
    double end = 0;     // game time
    double next = 0;    // game time of the next tick
  };

  AbilityEffectBuffs BuffsOf(WeaponAbilityEffect effect) const {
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

  bool GoesOn(PeriodicDamageEffect& effect) const {
    const double now = Clock::Now();
    if (now > effect.next) {
      if (!IsThere(effect.hit)) return false;
      effect.next = now + effect.data->damageRate;
      Hurt(effect);
    }
    return !m_player->IsDead() && now <= effect.end;
  }

  void Hurt(const PeriodicDamageEffect& effect) const {
    DamageMessage tick = effect.hit;
    tick.damage = RoundHalfEven(effect.data->damage * BuffsOf(effect.data->effectType).damage);
    tick.from = Object().Position();
    tick.type = effect.data->damageType;
    tick.isCritical = false;
    PhotonMessages::SendDamageMessage(*m_player->View(), To::All, tick);
  }

  Ref<PlayerEffectDataContainer> m_effectsData;
  Ref<IGamePlayerController> m_player;
  std::map<WeaponAbilityEffect, PeriodicDamageEffect> m_currentEffects;  // the effects that are running
};

const Registered<PlayerEffectDataContainer> registeredData;
const Registered<PlayerWeaponAbilityHandler> registered;

}  // namespace
}  // namespace game

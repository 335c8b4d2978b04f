#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/abilities/healing/AidKit.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/IPlayerEffectController.h"

namespace game {
namespace {

// Heals its owner by aid kits, which any hit ends.
class PlayerHealingController final : public ActiveAbilityController, public IPlayerHealingController {
 public:
  int TotalRestorationPoints() const override { return m_kit->TotalRestorationPoints(OwnState()); }

  void Init(IGamePlayerController& owner) override {
    ActiveAbilityController::Init(owner);
    m_kit.emplace(PresetAs<AidKitContainer>());
    owner.LocalPlayerGetsDamage += {this, [this](const PlayerDamageEventData& hit) {
                                      if (hit.Damage > 0) Disable();
                                    }};
    owner.LocalPlayerRespawned += {this, [this](IGamePlayerController&) { m_kit->Reset(); }};
    owner.LocalPlayerStartDying += {this, [this](const PlayerDeathEventData&) {
                                      m_kit->Reset();
                                      StopEffects();
                                    }};
    const Ref<AnimationSyncController> animation = owner.AnimationSyncController();
    if (!animation) return;
    animation->StateEntered += {this, [this](const StateInfo& state) {
                                  if (state.nameHash == HealState) OnHealStateEntered.Raise();
                                }};
    animation->StateExited += {this, [this](const StateInfo& state) {
                                 if (state.nameHash == HealState) OnHealStateExited.Raise();
                               }};
  }

 protected:
  bool StartApply() override {
    if (!ActiveAbilityController::StartApply() || !TryActivate()) return false;
    m_isApplied = true;
    lastApplyTime = Clock::Now() + PresetAs<AidKitContainer>().applyTime;
    return true;
  }

  void OnUpdate() override {
    ActiveAbilityController::OnUpdate();
    const double now = Clock::Now();
    if (m_isApplied && now >= lastApplyTime) {
      m_isApplied = false;
      EndApplyHandler();
    }
    if (m_areEffectsOn && !m_kit->IsActive() && now >= m_effectsEnd) StopEffects();
    if (Owner().IsDead()) return;
    if (!m_kit->IsActive()) {
      if (m_kit->ShouldStartByItself(OwnState())) TryActivate();
      return;
    }
    Restore(m_kit->Advance(OwnState()));
    if (!m_kit->IsActive()) AidKitDisabled.Raise();
  }

 private:
  static constexpr double LeastEffectTime = 3;  // seconds
  static inline const int HealState = NameHash("Heal");

  AidKit::State OwnState() const {
    const PlayerHealth& health = Owner().Health();
    return PresetAs<AidKitContainer>().IsHpKit() ? AidKit::State{health.hp, health.maxHp}
                                                 : AidKit::State{health.armor, health.maxArmor};
  }

  bool TryActivate() {
    if (!m_kit->TryActivate()) return false;
    AidKitActivated.Raise(PresetAs<AidKitContainer>());
    Restore(m_kit->InstantPoints(OwnState()));
    ShowHealing();
    return true;
  }

  void Restore(int points) {
    if (points <= 0) return;
    const bool isHpKit = PresetAs<AidKitContainer>().IsHpKit();
    Owner().AddHealthAndArmor(isHpKit ? points : 0, isHpKit ? 0 : points);
  }

  void Disable() {
    if (!m_kit->IsActive()) return;
    m_kit->Disable();
    AidKitDisabled.Raise();
  }

  void ShowHealing() {
    m_areEffectsOn = true;
    m_effectsEnd = Clock::Now() + LeastEffectTime;
    if (const auto animation = Owner().AnimationSyncController()) animation->AnimateHeal();
    if (const auto effects = Owner().PlayerEffectController()) {
      effects->ShowEffect(EffectType::SelfHeal, EffectShowMode::Myself);
      effects->ShowEffect(EffectType::Heal, EffectShowMode::Others);
    }
    MakeSound("Use");
  }

  void StopEffects() {
    const Ref<IPlayerEffectController> effects = Owner().PlayerEffectController();
    if (!std::exchange(m_areEffectsOn, false) || !effects) return;
    effects->StopEffect(EffectType::SelfHeal);
    effects->StopEffect(EffectType::Heal);
  }

  std::optional<AidKit> m_kit;
  bool m_isApplied = false;  // the press takes its time
  bool m_areEffectsOn = false;
  double m_effectsEnd = 0;
};

const Registered<PlayerHealingController> registered;

}  // namespace
}  // namespace game

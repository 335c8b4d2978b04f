#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "game/abilities/ActiveAbilityController.h"
#include "game/data/abilities/AbilityContainers.h"
#include "game/presentation/AnimationSyncController.h"
#include "game/presentation/IPlayerEffectController.h"

namespace game {
namespace {

// Knows when an aid kit works, and what it restores: health, or armor if the kit is for armor.
class AidKitController {
 public:
  struct State {  // health or armor of the kit's owner
    int points = 0, most = 0;
    int Share(float share) const { return ToInt(share * static_cast<float>(most)); }
  };
  explicit AidKitController(const AidKitContainer& preset) : m_preset(preset) {}

  bool IsActive() const { return m_isActive; }

  // False: a kit is working, or the last one would still be working if it hadn't ended early.
  bool TryActivate() {
    const double now = Clock::Now();
    if (m_isActive || now <= m_end || now <= m_nextTick) return false;
    m_isActive = true;
    m_end = now + m_preset.secondsReplenishment;
    m_nextTick = now + m_preset.timeForPoints;
    return true;
  }

  int InstantPoints(State state) const { return state.Share(m_preset.instantlyReplenishment); }

  int TotalRestorationPoints(State state) const {
    // A tick that falls on the kit's end restores nothing.
    const float ticks = std::ceil(m_preset.secondsReplenishment / m_preset.timeForPoints) - 1;
    return InstantPoints(state) + std::max(ToInt(ticks), 0) * state.Share(m_preset.pointsPerTime);
  }

  bool ShouldStartByItself(State state) const {
    const auto* automatic = m_preset.GetAbilityAid(AidKitContainer::TypeAidAbility::Auto);
    return automatic && static_cast<float>(state.points) <= automatic->percent * static_cast<float>(state.most);
  }

  // Called in each frame while the kit works. Returns the points that are due now, and ends the kit when it is time.
  int Advance(State state) {
    const double now = Clock::Now();
    if (now > m_end || state.points >= state.most) m_isActive = false;
    if (!m_isActive || now <= m_nextTick) return 0;
    m_nextTick = now + m_preset.timeForPoints;
    return state.Share(m_preset.pointsPerTime);
  }

  void Disable() { m_isActive = false; }
  // Lets the next kit start without waiting for the end of the last one.
  void Reset() {
    m_isActive = false;
    m_end = 0;
  }

 private:
  const AidKitContainer& m_preset;
  bool m_isActive = false;
  double m_end = 0, m_nextTick = 0;  // game time
};

// Heals its owner with aid kits. Any hit ends the kit that is working.
class PlayerHealingController final : public ActiveAbilityController, public IPlayerHealingController {
 public:
  int TotalRestorationPoints() const override { return m_kit->TotalRestorationPoints(OwnState()); }

  void Init(IGamePlayerController& owner) override {
    ActiveAbilityController::Init(owner);
    m_kit.emplace(PresetAs<AidKitContainer>());
    owner.LocalPlayerGetsDamage += By(this, [this](const PlayerDamageEventData& hit) {
      if (hit.Damage > 0) Disable();
    });
    owner.LocalPlayerRespawned += {this, [this](IGamePlayerController&) { m_kit->Reset(); }};
    owner.LocalPlayerStartDying += By(this, [this](const PlayerDeathEventData&) {
      Disable();
      m_kit->Reset();
      StopEffects();
    });
    const Ref<AnimationSyncController> animation = owner.AnimationSyncController();
    if (!animation) return;
    animation->StateEntered += By(this, [this](const StateInfo& state) {
      if (state.nameHash == HealState) OnHealStateEntered.Raise();
    });
    animation->StateExited += By(this, [this](const StateInfo& state) {
      if (state.nameHash == HealState) OnHealStateExited.Raise();
    });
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

  AidKitController::State OwnState() const {
    const PlayerHealth& health = Owner().Health();
    return PresetAs<AidKitContainer>().IsHpKit() ? AidKitController::State{health.hp, health.maxHp}
                                                 : AidKitController::State{health.armor, health.maxArmor};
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

  std::optional<AidKitController> m_kit;
  bool m_isApplied = false;  // true for applyTime seconds after a press
  bool m_areEffectsOn = false;
  double m_effectsEnd = 0;
};

const Registered<PlayerHealingController> registered;

}  // namespace
}  // namespace game

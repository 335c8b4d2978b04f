#include <algorithm>
#include <array>

#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/tools/ScreenUtils.h"
#include "game/gui/widgets/Pool.h"
#include "game/hud/IBattleWidget.h"
#include "game/hud/self/AnimatedBar.h"
#include "game/meta/PlayerModel.h"
#include "game/player/IGamePlayerController.h"

namespace game {
namespace {

// Clockwise from straight ahead, 0 to 360.
float GetAngle(const SceneObject& eye, Vec3 damagePoint) {
  const Vec3 flat(1, 0, 1), way = (damagePoint - eye.Position()) * flat;
  return AngleUtils::angle360(eye.Forward() * flat, way, eye.Right());
}

// Goes on pointing there while one turns, and fades.
class DamageArrow final : public Component {
 public:
  void Point(Ref<SceneObject> eye, Vec3 damagePoint) {
    m_eye = eye;
    m_damagePoint = damagePoint;
    m_age = 0;
    Draw();
  }
  void OnFrame() override {
    if (!m_eye) return;
    m_age += Clock::FrameTime();
    Draw();
    if (m_age >= m_time) PoolManager::Unspawn(Object());
  }
  static void Fields(auto&& field) {
    field(Names<&DamageArrow::m_time, &DamageArrow::m_dissolveCurve, &DamageArrow::m_canvasGroup>);
  }

 private:
  void Draw() {
    Object().SetLocalRotation(FromEuler({0, 0, -GetAngle(*m_eye, m_damagePoint)}));
    m_canvasGroup->SetAlpha(1 - m_dissolveCurve.At(m_age / m_time));
  }

  float m_time = 2, m_age = 0;
  Curve m_dissolveCurve{{0, 0}, {1, 1}};
  Ref<CanvasGroup> m_canvasGroup;
  Ref<SceneObject> m_eye;
  Vec3 m_damagePoint{0};
};
const Registered<DamageArrow> registeredArrow;

// Shows from where one was hurt: an arrow for each hit, and the side of the screen, brighter with every hit of a burst.
class ArrowDamageController final : public Component {
 public:
  void Show(Ref<SceneObject> eye, Vec3 damagePoint) {
    PoolManager::GetPool(*m_damageArrowTemplate)
        .SpawnInParent<DamageArrow>(*m_accurateDamageArrow)
        .Point(eye, damagePoint);
    m_count = Clock::Now() < m_burstUntil ? m_count + 1 : 1;
    m_burstUntil = Clock::Now() + m_preset->damageResetTime;
    const float strength = static_cast<float>(m_count) / static_cast<float>(std::max(m_preset->maxCount, 1));
    m_conditionalArrows[SideOf(GetAngle(*eye, damagePoint))]->color.a = std::min(strength, 1.0f);
  }

  void OnFrame() override {
    for (const Ref<Image>& side : m_conditionalArrows)
      side->color.a = std::max(side->color.a - Clock::FrameTime(), 0.0f);
  }
  static void Fields(auto&& field) {
    using T = ArrowDamageController;
    field(Names<&T::m_preset, &T::m_accurateDamageArrow, &T::m_damageArrowTemplate, &T::m_conditionalArrows>);
  }

 private:
  // The four sides are as wide as the preset says; corners fill what is left between them.
  std::size_t SideOf(float angle) const {
    const float ahead = m_preset->horizontal, aside = m_preset->vertical, corner = 90 - (ahead + aside) / 2;
    const std::array widths{ahead, corner, aside, corner};
    float end = ahead / 2;
    for (std::size_t i = 0; i < m_conditionalArrows.size(); end += widths[++i % widths.size()]) {
      if (angle < end) return i;
    }
    return 0;
  }

  Ref<DamageEffectsContainer> m_preset;
  Ref<SceneObject> m_accurateDamageArrow, m_damageArrowTemplate;
  std::vector<Ref<Image>> m_conditionalArrows;  // clockwise from straight ahead
  int m_count = 0;                              // hits of this burst
  double m_burstUntil = 0;
};
const Registered<ArrowDamageController> registeredArrows;

// How oneself is, and who hurts one from where.
class PlayerStatsController final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    m_player = localPlayer;
    m_barArmor->Init({localPlayer, &PlayerHealth::armor, &PlayerHealth::maxArmor});
    m_barHp->Init(
        {localPlayer, &PlayerHealth::hp, &PlayerHealth::maxHp, /*mayFall=*/[this] { return m_barArmor->IsAtRest(); }});
    localPlayer.PlayerHealthUpdated += {this, &PlayerStatsController::OnHealthChanged};
    localPlayer.LocalPlayerGetsDamage += {this, &PlayerStatsController::OnLocalPlayerGetDamage};
    localPlayer.LocalPlayerNearDeathStateChanged += {this, &PlayerStatsController::AnimateLowHp};
    localPlayer.LocalPlayerStartDying += {this, [this] { Live(false); }};
    localPlayer.LocalPlayerRespawned += {this, [this] { Live(true); }};
    const Ref<IPlayerAbilityController> abilities = localPlayer.PlayerAbilityController();
    abilities->ActiveAbilityUpdated += {this, &PlayerStatsController::OnAbility};
    if (abilities->ActiveAbility()) OnAbility(*abilities->ActiveAbility());
  }

  static void Fields(auto&& field) {
    using T = PlayerStatsController;
    field(Names<&T::m_barHp, &T::m_barArmor, &T::m_damageArrowsParent, &T::m_damageArrow, &T::m_lowHealthAlert,
                &T::m_damageArrowTimer>);
  }

 private:
  void OnHealthChanged(bool byDamage) {
    m_barHp->UpdateBar(byDamage);
    m_barArmor->UpdateBar(byDamage);
  }
  void Live(bool lives) {
    m_damageArrowsParent->SetAlpha(lives ? 1 : 0);
    OnHealthChanged(false);
  }
  void OnLocalPlayerGetDamage(const PlayerDamageEventData& hit) {
    const Ref<PlayerModel> dealer = hit.Delaer ? hit.Delaer->CurrentPlayerModel() : nullptr;
    const IEquippedObject* weapon = dealer ? dealer->Weapons.At(hit.WeaponSlotType) : nullptr;
    if (!weapon || !dynamic_cast<IWeaponPreset*>(weapon->Preset().Get()) || Clock::Now() < m_nextArrow) return;
    m_nextArrow = Clock::Now() + m_damageArrowTimer;
    m_damageArrow->Show(hit.PlayerReference, hit.DamageSourcePosition);
  }

  // Who can heal is told when to.
  void AnimateLowHp(bool low) { m_lowHealthAlert->SetActive(low && m_healing); }
  void OnAbility(IActiveAbilityController& ability) {
    const Ref<IPlayerHealingController> healing = ability.Object().Find<IPlayerHealingController>();
    if (healing == m_healing) return;
    m_healing = healing;
    if (!healing) return;
    healing->AidKitActivated += {this, [this] { m_barHp->SetHealing(true); }};
    healing->AidKitDisabled += {this, [this] { m_barHp->SetHealing(false); }};
  }

  Ref<AnimatedHealthBarController> m_barHp;
  Ref<AnimatedBarController> m_barArmor;
  Ref<CanvasGroup> m_damageArrowsParent;
  Ref<ArrowDamageController> m_damageArrow;
  Ref<SceneObject> m_lowHealthAlert;
  float m_damageArrowTimer = 1;  // seconds from one arrow to the next

  Ref<IGamePlayerController> m_player;
  Ref<IPlayerHealingController> m_healing;
  double m_nextArrow = 0;
};
const Registered<PlayerStatsController> registered;

// What happens to oneself, seen on the whole screen.
class ScreenEffectController final : public BaseGameObject {
 public:
  void OnTrigger(TriggerMark mark) override {
    const char* trigger = nullptr;
    if (mark == TriggerMark::NoArmor) trigger = "NoArmor";
    if (mark == TriggerMark::StartRegeneration) trigger = "StartRegeneration";
    if (mark == TriggerMark::StopRegeneration) trigger = "BreakRegeneration";
    if (mark == TriggerMark::FullHp) trigger = "FullHp";
    if (trigger) Object().Find<Animator>()->SetTrigger(trigger);
  }
};
const Registered<ScreenEffectController> registeredEffects;

}  // namespace
}  // namespace game

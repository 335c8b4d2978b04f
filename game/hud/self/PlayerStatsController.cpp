#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/foundation/BaseGameObject.h"
#include "game/hud/IBattleWidget.h"
#include "game/hud/self/AnimatedBar.h"
#include "game/hud/self/ArrowDamageController.h"
#include "game/hud/self/LowHealthAnimator.h"
#include "game/meta/PlayerModel.h"
#include "game/player/IGamePlayerController.h"

namespace game {
namespace {

// Shows the local player's health and armour, and from which side hits come.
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
    field(Names<&T::m_barHp, &T::m_barArmor, &T::m_damageArrowsParent, &T::m_damageArrow, &T::m_lowHealth,
                &T::m_lowHealthAlert, &T::m_damageArrowTimer>);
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

  // Whoever carries an aid kit also sees the sign that says to use it.
  void AnimateLowHp(bool low) {
    m_lowHealth->SetActive(low);
    m_lowHealthAlert->SetActive(low && m_healing);
  }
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
  Ref<LowHealthAnimator> m_lowHealth;
  Ref<SceneObject> m_lowHealthAlert;
  float m_damageArrowTimer = 1;  // least seconds between two arrows

  Ref<IGamePlayerController> m_player;
  Ref<IPlayerHealingController> m_healing;
  double m_nextArrow = 0;
};
const Registered<PlayerStatsController> registered;

// Effects on the whole screen for what happens to the local player.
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

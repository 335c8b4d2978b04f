#include <string>

#include "engine/animation/Animator.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/data/abilities/WeaponActiveAbility.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/UICanvasGroupBase.h"
#include "game/hud/IBattleWidget.h"
#include "game/hud/layout/ElementDataCollection.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

// Changes to the other gun. It is hidden during the change, and faint while the player aims.
class WeaponToggleButton final : public UICanvasGroupBase, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    const Ref<IPlayerWeaponController> weapons = localPlayer.PlayerWeaponController();
    weapons->MainWeaponSelectionStarted += {this, &WeaponToggleButton::OnChangeStarted};
    weapons->MainWeaponSelected += {this, [this] { SetVisible(true, {.affectRaycasts = true}); }};
    weapons->AimStateChanged +=
        {this, [this](IWeaponController&, bool aims) { CrossFadeAlpha(aims ? m_aimHideAlpha : 1, 2); }};
  }
  static void Fields(auto&& field) {
    UICanvasGroupBase::Fields(field);
    using T = WeaponToggleButton;
    field(Names<&T::m_primaryAnimationName, &T::m_secondaryAnimationName, &T::m_aimHideAlpha>);
  }

 private:
  void OnChangeStarted(IWeaponController& weapon) {
    SetVisible(false, {.affectRaycasts = true});
    const bool isFirst = weapon.SlotType() == WeaponSlotType::MainPrimary;
    Object().Find<Animator>()->Play(isFirst ? m_primaryAnimationName : m_secondaryAnimationName);
  }

  std::string m_primaryAnimationName = "main0", m_secondaryAnimationName = "main1";
  float m_aimHideAlpha = 0;
};
const Registered<WeaponToggleButton> registeredToggle;

// Makes all buttons faint while they would do nothing: during a change of guns, a stun, or an ability that keeps the
// hands busy. Hides them while the player arranges them.
class UIButtonsVisibilityController final : public UICanvasGroupBase, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    localPlayer.LocalPlayerRespawned += {this, [this] { Show(true); }};
    localPlayer.LocalPlayerBecomesDead += {this, [this] { Show(false); }};
    localPlayer.IsStunnedChanged += By(this, [this](bool stunned) {
      m_isStunned = stunned;
      Show(!stunned);
    });
    const Ref<IPlayerWeaponController> weapons = localPlayer.PlayerWeaponController();
    weapons->MainWeaponSelectionStarted += {this, [this] { Show(false); }};
    weapons->MainWeaponSelected += {this, [this] { Show(true); }};
    const Ref<IPlayerAbilityController> abilities = localPlayer.PlayerAbilityController();
    abilities->ActiveAbilityUpdated += {this, &UIButtonsVisibilityController::OnAbility};
    if (abilities->ActiveAbility()) OnAbility(*abilities->ActiveAbility());
    Broadcaster::On<ControllSettingsOpened>() += {this, &UIButtonsVisibilityController::OnControllSettings};
  }

 private:
  void OnAbility(IActiveAbilityController& ability) {
    if (m_ability.Get() == &ability || !dynamic_cast<const WeaponActiveAbility*>(&ability.Preset())) return;
    m_ability = ability;
    ability.AbilityStarted += {this, [this] { Show(false); }};
    ability.AbilityFinished += {this, [this] { Show(true); }};
  }
  void OnControllSettings(const ControllSettingsOpened& editor) {
    SetVisible(!editor.isShown, {.affectRaycasts = true, .hideCompletely = true});
  }
  // During a stun the buttons stay faint, even when a change of guns or an ability ends.
  void Show(bool shown) { SetVisible(shown && !m_isStunned, {.affectRaycasts = true}); }

  Ref<IActiveAbilityController> m_ability;  // the ability that keeps the hands busy while it is used
  bool m_isStunned = false;
};
const Registered<UIButtonsVisibilityController> registeredVisibility;

}  // namespace
}  // namespace game

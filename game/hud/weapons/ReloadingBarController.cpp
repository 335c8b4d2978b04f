#include "game/hud/weapons/ReloadingBarController.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/hud/IBattleWidget.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {

void ReloadingBarController::OnCreate() { m_group->SetAlpha(0); }

void ReloadingBarController::SetWeaponToObserve(Ref<IWeaponController> weapon) {
  Hide();
  if (m_weaponToObserve) {
    m_weaponToObserve->ReloadingStarted -= {this, &ReloadingBarController::OnReloadStarted};
    m_weaponToObserve->ReloadingStoped -= {this, &ReloadingBarController::OnReloadingStopped};
  }
  m_weaponToObserve = weapon;
  if (!weapon) return;
  weapon->ReloadingStarted += {this, &ReloadingBarController::OnReloadStarted};
  weapon->ReloadingStoped += {this, &ReloadingBarController::OnReloadingStopped};
}

void ReloadingBarController::OnReloadStarted() { Show(m_weaponToObserve->CurrentRechargeRate()); }

void ReloadingBarController::OnReloadingStopped(bool aborted, bool) {
  if (aborted) Hide();
}

void ReloadingBarController::Show(float seconds) {
  Hide();
  m_seconds = std::max(seconds, 0.01f);
  m_group->SetAlpha(1);
}

void ReloadingBarController::Hide() {
  if (m_animator) m_animator->Rebind();
  m_group->SetAlpha(0);
  m_seconds = 0;
  SetProgress(0);
}

void ReloadingBarController::OnFrame() {
  if (m_seconds == 0) return;
  SetProgress(std::min(m_progress + Clock::FrameTime() / m_seconds, 1.0f));
  if (m_progress < 1) return;
  m_seconds = 0;
  if (m_animator) {
    m_animator->SetTrigger("Show");
  } else {
    Hide();
  }
}

void ReloadingBarController::SetProgress(float progress) {
  m_progress = progress;
  m_filledImage->SetFillAmount(progress);
  m_rotateable->Object().SetLocalRotation(FromEuler({0, 0, LerpAngle(m_fromAngle, m_toAngle, progress)}));
}

static const Registered<ReloadingBarController> registered;

namespace {

// Shows the rounds of the gun in one slot, and how its reload goes on while another gun is in hand.
class WeaponInfoView final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    const Ref<IPlayerWeaponController> weapons = localPlayer.PlayerWeaponController();
    const auto slots = weapons->MainWeapons();
    if (m_slotToObserve < 0 || m_slotToObserve >= std::ssize(slots) || !slots[m_slotToObserve]) return;
    m_weapon = slots[m_slotToObserve];
    m_weapon->AmmoChnaged += {this, &WeaponInfoView::UpdateAmmo};
    m_weapon->ReloadingStarted += {this, &WeaponInfoView::OnReloadStarted};
    m_weapon->ReloadingStoped += {this, &WeaponInfoView::OnReloadingStopped};
    weapons->MainWeaponSelectionStarted += {this, [this] { m_reloadingController->Hide(); }};
    localPlayer.LocalPlayerStartDying += {this, [this] { m_reloadingController->Hide(); }};
    UpdateAmmo();
  }
  static void Fields(auto&& field) {
    using T = WeaponInfoView;
    field(Names<&T::m_slotToObserve, &T::m_currentAmmo, &T::m_reloadingController>);
  }

 private:
  void UpdateAmmo() { m_currentAmmo->text = std::to_string(m_weapon->CurrentClipAmmo()); }
  void OnReloadStarted() {
    const bool isInHand = m_weapon->Object().IsActive();
    if (!isInHand) m_reloadingController->Show(m_weapon->CurrentRechargeRate());
  }
  void OnReloadingStopped(bool aborted, bool) {
    if (aborted) m_reloadingController->Hide();
  }

  int m_slotToObserve = 0;
  Ref<Text> m_currentAmmo;
  Ref<ReloadingBarController> m_reloadingController;
  Ref<IWeaponController> m_weapon;
};
const Registered<WeaponInfoView> registeredInfo;

}  // namespace
}  // namespace game

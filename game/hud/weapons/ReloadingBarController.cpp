#include "game/hud/weapons/ReloadingBarController.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"
#include "game/weapons/IWeaponController.h"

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

}  // namespace game

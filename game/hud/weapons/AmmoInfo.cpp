#include "game/hud/weapons/AmmoInfo.h"

#include <algorithm>
#include <string>

#include "engine/core/Engine.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "game/hud/IBattleWidget.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {

void AbstractAmmoInfo::SetValues(int clip, int /*clipSize*/, int rest) {
  m_currentAmmo->text = std::to_string(clip);
  m_restAmmo->text = rest < 0 ? "" : std::to_string(rest);
}

void AmmoInfo::SetValues(int clip, int clipSize, int rest) {
  m_clip = clip;
  m_clipSize = clipSize;
  m_rest = rest;
  if (m_reloadSeconds == 0) Draw();
}

void AmmoInfo::Draw() {
  AbstractAmmoInfo::SetValues(m_clip, m_clipSize, m_rest);
  m_ammoBar->SetFillAmount(m_clipSize > 0 ? static_cast<float>(m_clip) / static_cast<float>(m_clipSize) : 0);
}

void AmmoInfo::AnimateReloading(float seconds) {
  m_reloadSeconds = std::max(seconds, 0.01f);
  m_ammoBar->SetFillAmount(0);
}

void AmmoInfo::StopReloadingAnimation() {
  m_reloadSeconds = 0;
  Draw();
}

void AmmoInfo::OnFrame() {
  if (m_reloadSeconds == 0) return;
  m_ammoBar->SetFillAmount(m_ammoBar->FillAmount() + Clock::FrameTime() / m_reloadSeconds);
  if (m_ammoBar->FillAmount() >= 1) StopReloadingAnimation();
}

void CircleMenuAmmoInfo::SetIconImage(Ref<Texture> texture) { m_iconImage->texture = texture; }
void CircleMenuAmmoInfo::AnimateReloading(float) { m_rotator->SetActive(true); }
void CircleMenuAmmoInfo::StopReloadingAnimation() { m_rotator->SetActive(false); }

static const Registered<AmmoInfo> registered;
static const Registered<CircleMenuAmmoInfo> registeredOfCircle;

namespace {

// Shows the rounds of the gun in hand beside its sight.
class AimAmmoController final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    const Ref<IPlayerWeaponController> weapons = localPlayer.PlayerWeaponController();
    weapons->MainWeaponSelected += {this, &AimAmmoController::OnAmmoChanged};
    weapons->MainWeaponAmmoChanged += {this, &AimAmmoController::OnAmmoChanged};
    if (const Ref<IWeaponController> weapon = weapons->CurrentWeapon()) OnAmmoChanged(*weapon);
  }
  static void Fields(auto&& field) { field(Names<&AimAmmoController::m_ammoInfo>); }

 private:
  void OnAmmoChanged(IWeaponController& weapon) {
    const int clipSize = weapon.EquippedWeaponData().ServerContainer.Clip();
    m_ammoInfo->SetValues(weapon.CurrentClipAmmo(), clipSize, weapon.CurrentAmmo());
  }

  Ref<AbstractAmmoInfo> m_ammoInfo;
};
const Registered<AimAmmoController> registeredAtSight;

}  // namespace
}  // namespace game

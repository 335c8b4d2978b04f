#include "game/hud/IBattleWidget.h"
#include "game/hud/weapons/AmmoInfo.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

// The rounds beside the sight.
class AimAmmoController final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    const Ref<IPlayerWeaponController> weapons = localPlayer.PlayerWeaponController();
    if (!weapons) return;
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
const Registered<AimAmmoController> registered;

}  // namespace
}  // namespace game

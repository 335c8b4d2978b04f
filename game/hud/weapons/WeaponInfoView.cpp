#include <string>

#include "engine/ui/Text.h"
#include "game/hud/IBattleWidget.h"
#include "game/hud/weapons/ReloadingBarController.h"
#include "game/player/IGamePlayerController.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

// The rounds in the gun of one slot, and its reload while it is put away.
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
const Registered<WeaponInfoView> registered;

}  // namespace
}  // namespace game

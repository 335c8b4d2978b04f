#include "engine/core/Engine.h"
#include "engine/input/Input.h"
#include "engine/render/Texture.h"
#include "engine/ui/Canvas.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/IResourceManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/hud/IBattleWidget.h"
#include "game/hud/weapons/AmmoInfo.h"
#include "game/hud/weapons/WeaponSlotCollection.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

// Shows the player's guns for a moment after a change, and the rounds of the one in hand.
class WeaponSlotCollectionController final : public Component, public IBattleWidget {
 public:
  void Init(IGamePlayerController& localPlayer) override {
    m_weapons = localPlayer.PlayerWeaponController();
    m_weapons->MainWeaponSelectionStarted += {this, &WeaponSlotCollectionController::MarkSelected};
    m_weapons->MainWeaponSelected += {this, &WeaponSlotCollectionController::OnWeaponSelected};
    m_weapons->MainWeaponAmmoChanged += {this, &WeaponSlotCollectionController::OnAmmoChanged};
    m_weapons->MainWeaponReloadStarted += {this, &WeaponSlotCollectionController::OnReloadStarted};
    m_weapons->WeaponReloadStopped += {this, &WeaponSlotCollectionController::OnReloadStopped};
    localPlayer.LocalPlayerStartDying += {this, [this] { Show(false); }};
    localPlayer.LocalPlayerRespawned += {this, [this] { Show(true); }};
    Broadcaster::On<SettingsChanged>() += {this, [this] { Show(true); }};
    ForEachSlot([this](WeaponBaseUIView& slot, IWeaponController& weapon) {
      slot.Selected += {this, &WeaponSlotCollectionController::OnSlotSelected};
      slot.SetWeaponTexture(IconOf(weapon));
    });
    Show(true);
    if (const Ref<IWeaponController> weapon = m_weapons->CurrentWeapon()) OnWeaponSelected(*weapon);
  }

  // Keys 1 and 2 choose a gun, too.
  void OnFrame() override {
    const bool isRecent = Clock::Now() < m_recentUntil;
    m_recent->SetAlpha(isRecent ? 1 : 0);
    m_recent->blocksTouches = isRecent;
    if (!m_weapons || !Input::Current().cursorLocked) return;
    for (const Ref<WeaponBaseUIView>& slot : m_slotCollections.front()->Slots()) {
      if (Input::Current().WentDown(KeyCode{'1' + slot->Index()})) slot->ActivateWeapon();
    }
  }

  static void Fields(auto&& field) {
    using T = WeaponSlotCollectionController;
    field(Names<&T::m_slotCollections, &T::m_ammoWidgets, &T::m_recent>);
  }

 private:
  template <class Do> void ForEachSlot(Do&& action) {
    const auto weapons = m_weapons->MainWeapons();
    for (const Ref<WeaponSlotCollection>& collection : m_slotCollections) {
      for (const Ref<WeaponBaseUIView>& slot : collection->Slots()) {
        const int index = slot->Index();
        if (index >= 0 && index < std::ssize(weapons) && weapons[index]) action(*slot, *weapons[index]);
      }
    }
  }
  Ref<Texture> IconOf(const IWeaponController& weapon) const {
    const std::string& name = weapon.EquippedWeaponData().ServerContainer.ResourceName();
    return m_resourceManager->GetResource<Texture>("Icons/Weapons/" + name);
  }
  void Show(bool shown) {
    const std::size_t chosen = SettingsModel::Instance().CurrentConfig().NewWeaponSelection ? 1 : 0;
    for (std::size_t i = 0; i < m_slotCollections.size(); ++i) m_slotCollections[i]->SetVisible(shown && i == chosen);
  }
  void OnSlotSelected(WeaponBaseUIView& slot) { m_weapons->TrySelectMainWeapon(slot.Index()); }

  void MarkSelected(IWeaponController& selected) {
    ForEachSlot([&](WeaponBaseUIView& slot, IWeaponController& weapon) { slot.SetSelected(&weapon == &selected); });
  }
  void OnWeaponSelected(IWeaponController& selected) {
    constexpr double Seconds = 2;
    m_recentUntil = Clock::Now() + Seconds;
    MarkSelected(selected);
    for (const Ref<AbstractAmmoInfo>& ammo : m_ammoWidgets) {
      ammo->StopReloadingAnimation();
      ammo->SetIconImage(IconOf(selected));
    }
    OnAmmoChanged(selected);
  }
  void OnAmmoChanged(IWeaponController&) {
    ForEachSlot([](WeaponBaseUIView& slot, IWeaponController& weapon) {
      slot.UpdateAmmo(weapon.CurrentClipAmmo(), weapon.CurrentAmmo());
    });
    const Ref<IWeaponController> weapon = m_weapons->CurrentWeapon();
    if (!weapon) return;
    const int clip = weapon->EquippedWeaponData().ServerContainer.Clip();
    for (const Ref<AbstractAmmoInfo>& ammo : m_ammoWidgets)
      ammo->SetValues(weapon->CurrentClipAmmo(), clip, weapon->CurrentAmmo());
  }
  void OnReloadStarted(IWeaponController& weapon) {
    if (m_weapons->CurrentWeapon().Get() != &weapon) return;
    for (const Ref<AbstractAmmoInfo>& ammo : m_ammoWidgets) ammo->AnimateReloading(weapon.CurrentRechargeRate());
  }
  void OnReloadStopped(IWeaponController& weapon, bool) {
    if (m_weapons->CurrentWeapon().Get() != &weapon) return;
    for (const Ref<AbstractAmmoInfo>& ammo : m_ammoWidgets) ammo->StopReloadingAnimation();
  }

  std::vector<Ref<WeaponSlotCollection>> m_slotCollections;  // [1] is shown if NewWeaponSelection is set, else [0]
  std::vector<Ref<AbstractAmmoInfo>> m_ammoWidgets;
  Ref<CanvasGroup> m_recent;
  double m_recentUntil = 0;
  Ref<IPlayerWeaponController> m_weapons;
  LazyInjection<IResourceManager> m_resourceManager;
};
const Registered<WeaponSlotCollectionController> registered;

}  // namespace
}  // namespace game

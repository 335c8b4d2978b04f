#include <cmath>
#include <span>
#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/core/Event.h"
#include "engine/input/Input.h"
#include "engine/render/Texture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/settings/SettingsModel.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/Game.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/hud/IBattleWidget.h"
#include "game/hud/weapons/AmmoInfo.h"
#include "game/input/IInputController.h"
#include "game/input/UIButtonController.h"
#include "game/startup/content/IResourceManager.h"
#include "game/weapons/IPlayerWeaponController.h"

namespace game {
namespace {

// A gun that one could take in hand, with its rounds.
class WeaponUIView final : public Component {
 public:
  int Index() const { return m_index; }  // of its gun among the player's
  Event<WeaponUIView&> Selected;         // by the player

  void ActivateWeapon() {  // unless it is in hand already, or empty
    if (m_canBeSelected && !m_isSelected) Selected.Raise(*this);
  }
  void SetSelected(bool selected) {
    m_isSelected = selected;
    if (m_activeSprite) m_imageBack->sprite = selected ? m_activeSprite : m_disabledSprite;
  }
  void UpdateAmmo(int clip, int rest) {  // rest -1: endless
    m_labelBulletCurrent->text = std::to_string(clip);
    m_labelBulletsTotal->text = rest < 0 ? "" : std::to_string(rest);
    m_canBeSelected = clip != 0 || rest != 0;
    m_mainImage->color = m_canBeSelected ? Color() : m_deactivateColor;
  }
  void SetWeaponTexture(Ref<Texture> texture) { m_mainImage->texture = texture; }

  void OnCreate() override {
    if (m_mainButton) m_mainButton->eventStartClick += {this, &WeaponUIView::ActivateWeapon};
  }
  static void Fields(auto&& field) {
    using T = WeaponUIView;
    field(Names<&T::m_index, &T::m_imageBack, &T::m_mainImage, &T::m_labelBulletCurrent, &T::m_labelBulletsTotal,
                &T::m_deactivateColor>);
    field(Names<&T::m_mainButton, &T::m_activeSprite, &T::m_disabledSprite>, Optional);
  }

 private:
  int m_index = -1;
  Ref<Image> m_imageBack;
  Ref<TextureImage> m_mainImage;
  Ref<Text> m_labelBulletCurrent, m_labelBulletsTotal;
  Color m_deactivateColor{0.35f, 0.35f, 0.35f, 1};  // of an empty gun
  Ref<UIButtonController> m_mainButton;
  Ref<Sprite> m_activeSprite, m_disabledSprite;
  bool m_isSelected = false, m_canBeSelected = true;
};
const Registered<WeaponUIView> registeredSlot;

// One way to choose among them: there are several, and a setting says which is shown.
class WeaponSlotCollection : public Component {
 public:
  std::span<const Ref<WeaponUIView>> Slots() const { return m_slotsUI; }
  void SetVisible(bool visible) {
    m_visibilityCanvasGroup->SetAlpha(visible ? 1 : 0);
    m_visibilityCanvasGroup->interactable = m_visibilityCanvasGroup->blocksTouches = visible;
  }

  static void Fields(auto&& field) {
    field(Names<&WeaponSlotCollection::m_visibilityCanvasGroup, &WeaponSlotCollection::m_slotsUI>);
  }

 private:
  Ref<CanvasGroup> m_visibilityCanvasGroup;
  std::vector<Ref<WeaponUIView>> m_slotsUI;
};
const Registered<WeaponSlotCollection> registeredCollection;

// One lands on it, pulls towards a gun and lifts. The view stands still meanwhile.
class CircleSelectorController final : public Component, public PointerDown, public PointerDrag, public PointerUp {
 public:
  void OnPointerDown(PointerEvent& pointer) override {
    m_start = pointer.position;
    m_selected = nullptr;
    ShowRing(true);
  }
  void OnDrag(PointerEvent& pointer) override {
    constexpr float ReferenceWidth = 1280, Reach = 50;  // units of a screen that is so wide
    Vec2 way = (pointer.position - m_start) * (ReferenceWidth / static_cast<float>(Device::Current().screenWidth));
    if (const float length = glm::length(way); length > Reach) way *= Reach / length;
    m_knob->SetLocalPosition(Vec3(way / 2.0f, 0));
    if (glm::length(way) >= m_minMagnitudeThreshold) SelectSector(way);
  }
  void OnPointerUp(PointerEvent&) override {
    ShowRing(false);
    if (m_selected) m_selected->ActivateWeapon();
  }
  void OnDisable() override { ShowRing(false); }

  static void Fields(auto&& field) {
    using T = CircleSelectorController;
    field(Names<&T::m_knob, &T::m_ring, &T::m_circleSector, &T::m_sectors, &T::m_minMagnitudeThreshold>);
  }

 private:
  // The first sector is to the right, the others follow against the clock.
  void SelectSector(Vec2 way) {
    const float width = 360 / static_cast<float>(m_sectors.size());
    const float angle = glm::degrees(std::atan2(way.y, way.x)) + width / 2 + 360;
    const auto index = static_cast<std::size_t>(angle / width) % m_sectors.size();
    m_selected = m_sectors[index];
    m_circleSector->Object().SetLocalRotation(FromEuler({0, 0, width * static_cast<float>(index)}));
  }
  void ShowRing(bool shown) {
    m_ring->SetAlpha(shown ? 1 : 0);
    if (!shown) m_knob->SetLocalPosition(Vec3(0));
    const auto input = FindController<IInputController>();
    if (input) input->SetLookBlocker(LookBlocker::WeaponSlection, shown);
  }

  Ref<SceneObject> m_knob;
  Ref<CanvasGroup> m_ring;
  Ref<Image> m_circleSector;
  std::vector<Ref<WeaponUIView>> m_sectors;
  float m_minMagnitudeThreshold = 30;
  Vec2 m_start{0};
  Ref<WeaponUIView> m_selected;
};
const Registered<CircleSelectorController> registeredCircle;

// The guns that one carries, for a moment after a change, and the rounds of the one in hand.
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
    ForEachSlot([this](WeaponUIView& slot, IWeaponController& weapon) {
      slot.Selected += {this, &WeaponSlotCollectionController::OnSlotSelected};
      slot.SetWeaponTexture(IconOf(weapon));
    });
    Show(true);
    if (const Ref<IWeaponController> weapon = m_weapons->CurrentWeapon()) OnWeaponSelected(*weapon);
  }

  // Keys 1 and 2.
  void OnFrame() override {
    const bool isRecent = Clock::Now() < m_recentUntil;
    m_recent->SetAlpha(isRecent ? 1 : 0);
    m_recent->blocksTouches = isRecent;
    if (!m_weapons || !Input::Current().cursorLocked) return;
    for (const Ref<WeaponUIView>& slot : m_slotCollections.front()->Slots()) {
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
      for (const Ref<WeaponUIView>& slot : collection->Slots()) {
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
  void OnSlotSelected(WeaponUIView& slot) { m_weapons->TrySelectMainWeapon(slot.Index()); }

  void MarkSelected(IWeaponController& selected) {
    ForEachSlot([&](WeaponUIView& slot, IWeaponController& weapon) { slot.SetSelected(&weapon == &selected); });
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
    ForEachSlot([](WeaponUIView& slot, IWeaponController& weapon) {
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

  std::vector<Ref<WeaponSlotCollection>> m_slotCollections;  // the second one: with the new weapon selection
  std::vector<Ref<AbstractAmmoInfo>> m_ammoWidgets;
  Ref<CanvasGroup> m_recent;
  double m_recentUntil = 0;
  Ref<IPlayerWeaponController> m_weapons;
  LazyInjection<IResourceManager> m_resourceManager;
};
const Registered<WeaponSlotCollectionController> registered;

}  // namespace
}  // namespace game

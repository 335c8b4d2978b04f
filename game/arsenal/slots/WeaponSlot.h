#pragma once
#include <string>
#include <vector>

#include "engine/core/Scene.h"
#include "game/arsenal/GuiWeaponFactory.h"
#include "game/meta/weapons/IPlayerEquipment.h"

namespace engine {
class CanvasGroup;
class Image;
class Text;
struct Sprite;
struct TextureImage;
}  // namespace engine

namespace game {

// One of the player's weapon slots: picture, name, tier and upgrades of the weapon in it. The Preloader draws the
// picture into the slot's texture, which all screens share.
class WeaponSlot : public Component {
 public:
  Event<int> OnSlotPressed;

  void Init(GuiWeaponFactory& factory, Delegate<int> slotPressed);
  int SlotIndex() const { return m_slotIndexToShow; }
  const EquippedWeaponData& EquippedWeapon() const;
  void UpdateView(bool softUpdate);  // softUpdate: updates the tier even if the weapon is the same
  void UpdateWeaponProgress();
  void SetInteractable(bool);
  void SlotPressed();

  static void Fields(auto&& field) {
    using T = WeaponSlot;
    field(Names<&T::m_slotGroup, &T::m_slotIndexToShow, &T::m_icon, &T::m_weaponNameImage, &T::m_loadingView,
                &T::m_tierImage, &T::m_tierSprites, &T::m_upgradesCount, &T::m_canUpgrade, &T::SlotPressed>);
  }

 private:
  void ShowLoading(bool loading);
  void UpdateSoft();

  Ref<engine::CanvasGroup> m_slotGroup;
  int m_slotIndexToShow = 0;
  Ref<TextureImage> m_icon;
  Ref<Image> m_weaponNameImage, m_tierImage;
  Ref<SceneObject> m_loadingView, m_canUpgrade;
  std::vector<Ref<Sprite>> m_tierSprites;
  Ref<Text> m_upgradesCount;

  Ref<GuiWeaponFactory> m_factory;
  std::string m_currentWeaponId, m_currentSkinId;
  bool m_interactable = true;
};

}  // namespace game

#pragma once
#include <string>
#include <vector>

#include "engine/ui/Widgets.h"
#include "game/arsenal/GuiWeaponFactory.h"
#include "game/data/weapons/WeaponSkinContainer.h"
#include "game/gui/IInventoryScreen.h"

namespace engine {
class Text;
}  // namespace engine

namespace game {

struct CarouselVerticalScroller;
class LookView;
class ServerWeaponContainer;

// Fills a slot in a simple way: the player chooses a kind of weapon, the weapon, its paint and its ability. Closing the
// screen equips what it shows, if the player owns that weapon.
class WeaponSelectionScreen final : public InventoryScreen {
 public:
  void Init(int slotIndex);

  void OnStart() override;
  void Close() override;

  static void Fields(auto&& field) {
    using T = WeaponSelectionScreen;
    InventoryScreen::Fields(field);
    field(Names<&T::m_weaponNameText, &T::m_unableToSelectText, &T::m_abilityDropdown, &T::m_lookView, &T::m_scrollRect,
                &T::m_weaponCategoryToggle, &T::m_selectLeftButton, &T::m_selectRightButton>);
  }

 private:
  struct ToggleByCategory {
    WeaponType type = WeaponType::Rifle;
    Ref<Toggle> toggle;
  };
  void ShowCategory(WeaponType type);
  void Step(bool next);
  void ShowWeapon();
  void ShowAbilities(const IWeaponPreset& preset);
  void ShowPaints(const IWeaponPreset& preset);
  void Paint(std::size_t index);
  const ServerWeaponContainer* Weapon() const;    // null: there is no weapon of the chosen kind
  const ServerWeaponContainer& Equipped() const;  // what is in the slot

  Ref<Text> m_weaponNameText, m_unableToSelectText;
  Ref<Dropdown> m_abilityDropdown;
  Ref<LookView> m_lookView;
  Ref<CarouselVerticalScroller> m_scrollRect;
  std::vector<ToggleByCategory> m_weaponCategoryToggle;
  Ref<Button> m_selectLeftButton, m_selectRightButton;

  GuiWeaponFactory m_factory;
  int m_slotIndex = 0;
  std::vector<const ServerWeaponContainer*> m_weapons;  // all of the chosen kind
  std::size_t m_index = 0;
  std::vector<SkinData> m_paints;
  std::string m_skinId;
};

}  // namespace game

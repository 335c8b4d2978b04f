#include "game/arsenal/WeaponSelectionScreen.h"

#include <algorithm>

#include "engine/ui/Graphic.h"
#include "engine/ui/Text.h"
#include "game/arsenal/stage/LookView.h"
#include "game/arsenal/upgrade/Paints.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/data/weapons/WeaponAbilityCollection.h"
#include "game/foundation/tools/Collections.h"
#include "game/gui/widgets/ShopWeaponRotator.h"
#include "game/gui/widgets/scrolling/CarouselScroller.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/weapons/perks/WeaponAbility.h"

namespace game {
namespace {

// A paint to choose from.
class SkinItem final : public Component {
 public:
  void Show(const SkinData& paint, Delegate<> chosen) {
    m_chosen = std::move(chosen);
    m_defaultText->Object().SetActive(paint.skinId == WeaponSkinContainer::DefaultSkinId);
    m_skinImage->sprite = paint.Picture();
    m_skinImage->color = m_skinImage->sprite ? Color() : paint.skinColor;
  }
  void OnClick() { m_chosen(); }

  static void Fields(auto&& field) {
    field(Names<&SkinItem::m_skinImage, &SkinItem::m_defaultText, &SkinItem::OnClick>);
  }

 private:
  Ref<Image> m_skinImage;
  Ref<Text> m_defaultText;
  Delegate<> m_chosen;
};

}  // namespace

const ServerWeaponContainer* WeaponSelectionScreen::Weapon() const {
  return m_index < m_weapons.size() ? m_weapons[m_index] : nullptr;
}

const ServerWeaponContainer& WeaponSelectionScreen::Equipped() const {
  return Equipment().MainWeapons().at(static_cast<std::size_t>(m_slotIndex)).ServerData;
}

void WeaponSelectionScreen::Init(int slotIndex) {
  m_slotIndex = slotIndex;
  m_lookView->Init(0, m_factory);
  const std::string& type = Equipped().Type();
  for (const ToggleByCategory& category : m_weaponCategoryToggle) {
    category.toggle->changed += By(this, [this, kind = category.type](bool on) {
      if (on) ShowCategory(kind);
    });
    if (EnumName(category.type) != type) continue;
    category.toggle->IsOn() ? ShowCategory(category.type) : category.toggle->Set(true);
  }
}

void WeaponSelectionScreen::OnStart() {
  m_selectLeftButton->clicked += {this, [this] { Step(/*next=*/false); }};
  m_selectRightButton->clicked += {this, [this] { Step(/*next=*/true); }};
}

void WeaponSelectionScreen::ShowCategory(WeaponType type) {
  m_weapons.clear();
  for (const ServerWeaponContainer& weapon : WeaponConfigs().All()) {
    if (weapon.Type() == EnumName(type)) m_weapons.push_back(&weapon);
  }
  m_index = static_cast<std::size_t>(FirstIndexOf(
      m_weapons, [this](const auto* weapon) { return weapon->Id() == Equipped().Id(); }, 0));
  ShowWeapon();
}

void WeaponSelectionScreen::Step(bool next) {
  m_index = loopedIndex(m_index, m_weapons.size(), next);
  ShowWeapon();
}

void WeaponSelectionScreen::ShowWeapon() {
  m_selectLeftButton->interactable = m_selectRightButton->interactable = m_weapons.size() > 1;
  const ServerWeaponContainer* weapon = Weapon();
  const Ref<IWeaponPreset> preset = weapon ? GuiWeaponFactory::GetPreset(weapon->ResourceName()) : nullptr;
  m_weaponNameText->text = weapon ? weapon->ResourceName() : "";
  const bool isRefused = weapon && weapon->Id() != Equipped().Id() && !Equipment().CanEquipWeapon(weapon->Id());
  m_unableToSelectText->Object().SetActive(isRefused);
  if (!preset) return m_lookView->UpdateLookView(0);
  ShowAbilities(*preset);
  ShowPaints(*preset);
  m_lookView->UpdateLookView(weapon->Id(), m_skinId);
}

void WeaponSelectionScreen::ShowAbilities(const IWeaponPreset& preset) {
  m_abilityDropdown->options.clear();
  if (const auto abilities = preset.AbilityCollection()) {
    for (const auto& ability : ReadAbilities(*abilities)) {
      if (ability->enabled) m_abilityDropdown->options.push_back(ability->displayName);
    }
  }
  m_abilityDropdown->Object().SetActive(!m_abilityDropdown->options.empty());
  const EquippedWeaponData* equipped = Equipment().WeaponByRemoteId(Weapon()->Id());
  m_abilityDropdown->SetQuietly(equipped ? equipped->Abilities[0] : 0);
  m_abilityDropdown->Refresh();
}

void WeaponSelectionScreen::ShowPaints(const IWeaponPreset& preset) {
  const WeaponList& owned = Profile().WeaponList();
  m_skinId = WeaponSkinContainer::GetCurrentWeaponSkin(owned, Weapon()->Id());
  m_paints = preset.SkinContainer() ? OwnedPaints(*preset.SkinContainer()) : std::vector<SkinData>();
  m_scrollRect->Init(static_cast<int>(m_paints.size()), [this](SceneObject& row, int index) {
    const auto place = static_cast<std::size_t>(index);
    row.Find<SkinItem>()->Show(m_paints[place], {this, [this, place] { Paint(place); }});
  });
}

void WeaponSelectionScreen::Paint(std::size_t index) {
  m_skinId = m_paints.at(index).skinId;
  m_lookView->UpdateLookView(Weapon()->Id(), m_skinId);
}

void WeaponSelectionScreen::Close() {
  const ServerWeaponContainer* weapon = Weapon();
  const WeaponList& owned = Profile().WeaponList();
  if (weapon && !m_skinId.empty() && m_skinId != WeaponSkinContainer::GetCurrentWeaponSkin(owned, weapon->Id())) {
    WearPaint(weapon->Id(), m_skinId);
  }
  if (weapon && Equipment().CanEquipWeapon(weapon->Id())) {
    Equipment().TryEquipMainWeapon(m_slotIndex, weapon->Id(), {m_abilityDropdown->Value(), 0, 0});
  }
  GuiController::Close();
}

static const Registered<SkinItem> item;
static const Registered<WeaponSelectionScreen> registered;

}  // namespace game

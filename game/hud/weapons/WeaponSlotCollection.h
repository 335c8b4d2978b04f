#pragma once
#include <span>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Event.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/Game.h"

namespace engine {
class CanvasGroup;
class Text;
}  // namespace engine

namespace game {

class UIButtonController;

// One of the player's guns, to be taken in hand, with its rounds.
class WeaponBaseUIView : public Component {
 public:
  int Index() const { return m_index; }  // place of this gun among the player's guns
  Event<WeaponBaseUIView&> Selected;     // the player has chosen this gun

  void ActivateWeapon();  // chooses this gun, unless it is in hand or empty
  virtual void SetSelected(bool selected) { m_isSelected = selected; }
  void UpdateAmmo(int clip, int rest);  // rest: -1 if unlimited
  void SetWeaponTexture(Ref<Texture> texture) { m_mainImage->texture = texture; }

  static void Fields(auto&& field) {
    using T = WeaponBaseUIView;
    field(
        Names<&T::m_index, &T::m_mainImage, &T::m_labelBulletCurrent, &T::m_labelBulletsTotal, &T::m_deactivateColor>);
  }

 private:
  int m_index = -1;
  Ref<TextureImage> m_mainImage;
  Ref<Text> m_labelBulletCurrent, m_labelBulletsTotal;
  Color m_deactivateColor{0.35f, 0.35f, 0.35f, 1};  // for an empty gun
  bool m_isSelected = false, m_canBeSelected = true;
};

// A gun that is chosen by a button.
class WeaponUIView final : public WeaponBaseUIView {
 public:
  void SetSelected(bool selected) override;

  void OnCreate() override;
  static void Fields(auto&& field) {
    using T = WeaponUIView;
    WeaponBaseUIView::Fields(field);
    field(Names<&T::m_mainButton, &T::m_imageBack, &T::m_activeSprite, &T::m_disabledSprite>);
  }

 private:
  Ref<UIButtonController> m_mainButton;
  Ref<Image> m_imageBack;
  Ref<Sprite> m_activeSprite, m_disabledSprite;
};

// A set of views in which the player chooses a gun. A setting says which of several sets is shown.
class WeaponSlotCollection : public Component {
 public:
  std::span<const Ref<WeaponBaseUIView>> Slots() const { return m_slotsUI; }
  void SetVisible(bool visible);

  static void Fields(auto&& field) {
    field(Names<&WeaponSlotCollection::m_visibilityCanvasGroup, &WeaponSlotCollection::m_slotsUI>);
  }

 private:
  Ref<CanvasGroup> m_visibilityCanvasGroup;
  std::vector<Ref<WeaponBaseUIView>> m_slotsUI;
};

}  // namespace game

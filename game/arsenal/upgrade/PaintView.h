#pragma once
#include <string>
#include <vector>

#include "game/data/weapons/WeaponSkinContainer.h"
#include "game/gui/UICanvasGroupBase.h"

namespace engine {
class Image;
class Text;
class Toggle;
struct ToggleGroup;
}  // namespace engine

namespace game {

// One paint to choose from. "Default" takes the paint off.
class PainterItem : public Component {
 public:
  void Init(SkinData paint, Ref<ToggleGroup>, bool isSaved, Delegate<const std::string&> chosen);
  void UpdateView(bool isSaved);
  const std::string& SkinId() const { return m_paint.skinId; }

  static void Fields(auto&& field) {
    using T = PainterItem;
    field(Names<&T::m_paintImage, &T::m_secondPaintImage, &T::m_defaultPaintIcon, &T::m_clearIcon, &T::m_clearLabel,
                &T::m_selectionImage, &T::m_unselectColor, &T::m_selectColor, &T::m_toggle>);
  }

 private:
  void ShowPaint();
  bool IsClear() const { return SkinId() == WeaponSkinContainer::DefaultSkinId; }
  void OnValueChanged(bool on);

  Ref<Image> m_paintImage, m_secondPaintImage, m_defaultPaintIcon, m_clearIcon, m_selectionImage;
  Ref<Text> m_clearLabel;
  Color m_unselectColor, m_selectColor;
  Ref<Toggle> m_toggle;

  SkinData m_paint;
  Delegate<const std::string&> m_chosen;
};

// The paints that the player owns and the weapon can wear. A chosen paint is seen at once; SaveSkin keeps it.
class PaintView : public UICanvasGroupBase {
 public:
  Event<> Chosen;
  void Init(int weaponId);
  void SaveSkin();
  bool IsSaved() const { return m_selectedSkinId == m_savedSkinId; }

  static void Fields(auto&& field) {
    using T = PaintView;
    UICanvasGroupBase::Fields(field);
    field(Names<&T::m_itemPrfab, &T::m_contentTransform, &T::m_toggleGroup, &T::m_hint>);
  }

 private:
  void OnPaintClick(const std::string& skinId);

  Ref<SceneObject> m_itemPrfab, m_contentTransform;
  Ref<SceneObject> m_hint;  // tells where more paints come from
  Ref<ToggleGroup> m_toggleGroup;

  std::vector<Ref<PainterItem>> m_items;
  std::string m_selectedSkinId, m_savedSkinId;
  int m_weaponId = 0;
};

}  // namespace game

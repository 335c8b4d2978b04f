#pragma once
#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/ui/Pointer.h"
#include "game/data/players/PlayerSkinContainer.h"
#include "game/foundation/BaseGameObject.h"
#include "game/gui/widgets/scrolling/Carousel.h"

namespace engine {
class Image;
}

namespace game {

// One helmet, head or body to choose from.
class EditorScreenItem : public BaseGameObject, public PointerClick {
 public:
  using Clicked = Delegate<const std::string&>;  // gets the item's id

  void Init(std::string id, const std::string& icon, Clicked);  // may be called again, for another item
  bool IsCurrentlyInUse() const;                                // whether the player wears this item
  void UpdateView(std::string_view selectedId);
  void UpdateUsageView();

  void OnPointerClick(PointerEvent&) override { m_clicked(m_bodyPartId); }

  static void Fields(auto&& field) {
    using T = EditorScreenItem;
    field(Names<&T::m_iconImage, &T::m_usedIcon, &T::m_selectedOutline>);
  }

 private:
  Ref<Image> m_iconImage, m_usedIcon, m_selectedOutline;
  std::string m_bodyPartId;
  Clicked m_clicked;
};

// Tells the server what the player wears now. If the avatar shows the old face, it changes to that of the new face.
void SendAppearance(const PlayerAppearance& old, const PlayerAppearance& chosen);

// A list of EditorScreenItems to choose from.
class EditorScreenItems {
 public:
  explicit EditorScreenItems(CarouselScroller& list);
  // Scrolls to the worn item and selects it. An item without a model, like "no helmet", shows the icon of `head`.
  void Show(const std::vector<const PlayerSkinContainer::IBodyPart*>&, const PlayerSkinContainer::IBodyPart& head,
            EditorScreenItem::Clicked);
  void Select(std::string_view id);

 private:
  struct Look {
    std::string id, icon;
  };
  Carousel<Look> m_looks;
  EditorScreenItem::Clicked m_clicked;
  std::string m_selected;
};

}  // namespace game

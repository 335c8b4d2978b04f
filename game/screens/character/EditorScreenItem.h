#pragma once
#include <string>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/ui/Pointer.h"
#include "game/data/players/PlayerSkinContainer.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class Image;
}

namespace game {

// One helmet, head or body to choose from.
class EditorScreenItem : public BaseGameObject, public PointerClick {
 public:
  using Clicked = Delegate<const std::string&>;  // with its id

  void Init(std::string id, const std::string& icon, Clicked);
  bool IsCurrentlyInUse() const;  // the player's profile has it on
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

// Tells the server. An avatar that shows the old face gets the new one.
void SendAppearance(const PlayerAppearance& old, const PlayerAppearance& chosen);

// A grid of them: copies of a template, which stands hidden beside them.
class EditorScreenItems {
 public:
  explicit EditorScreenItems(EditorScreenItem& example);
  // Where nothing would be worn one sees `head`.
  void Show(const std::vector<const PlayerSkinContainer::IBodyPart*>&, const PlayerSkinContainer::IBodyPart& head,
            const EditorScreenItem::Clicked&);
  void Select(std::string_view id);

 private:
  Ref<EditorScreenItem> m_example;
  std::vector<Ref<EditorScreenItem>> m_items;
};

}  // namespace game

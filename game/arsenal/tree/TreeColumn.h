#pragma once
#include <vector>

#include "game/arsenal/tree/UpgradeElement.h"

namespace engine {
class UiRect;
}

namespace game {

class TierView;
class UILine;

// One column of a weapon's tree: places one above the other, and the lines that lead from them to the next column.
class TreeColumn : public Component {
 public:
  bool IsFree(int row) const;
  UpgradeElement& Add(const SceneObject& elementTemplate, int row);  // the row must be free
  void AddLine(int fromRow, int toRow);
  void ShowTier(int tier, bool weaponWasBought);

  static void Fields(auto&& field) {
    field(Names<&TreeColumn::m_slots, &TreeColumn::m_lineSource, &TreeColumn::m_tierView>);
  }

 private:
  std::vector<Ref<UiRect>> m_slots;
  Ref<UILine> m_lineSource;
  Ref<TierView> m_tierView;  // hidden until ShowTier
};

}  // namespace game

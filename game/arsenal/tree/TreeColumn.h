#pragma once
#include <vector>

#include "game/arsenal/tree/UpgradeElement.h"

namespace engine {
class UiRect;
}

namespace game {

class UILine;

// One step of a weapon's tree: places one above the other, and the lines that lead from them to the next column.
class TreeColumn : public Component {
 public:
  bool IsFree(int row) const;
  UpgradeElement& Add(const SceneObject& elementTemplate, int row);  // into a free place
  void AddLine(int fromRow, int toRow);

  static void Fields(auto&& field) { field(Names<&TreeColumn::m_slots, &TreeColumn::m_lineSource>); }

 private:
  std::vector<Ref<UiRect>> m_slots;
  Ref<UILine> m_lineSource;
};

}  // namespace game

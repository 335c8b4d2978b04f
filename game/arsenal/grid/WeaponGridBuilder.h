#pragma once
#include <map>
#include <vector>

#include "engine/ui/Layout.h"
#include "game/arsenal/tree/UpgradeElement.h"

namespace engine {
class UiRect;
}

namespace game {

// A place in the grid, seen once a weapon stands there.
class GridsCellController : public Component {
 public:
  using Needs = Beside<CanvasGroup>;

  void Init(std::string name, Vec2 size);
  UpgradeElement& CreateContent();
  Ref<UpgradeElement> Content() const { return m_content; }
  Vec3 InPoint() const { return m_inPoint->Position(); }    // where lines from earlier weapons end
  Vec3 OutPoint() const { return m_outPoint->Position(); }  // where lines to later weapons begin

  static void Fields(auto&& field) {
    using T = GridsCellController;
    field(Names<&T::m_inPoint, &T::m_outPoint, &T::m_contentPrefab>);
  }

 private:
  Ref<SceneObject> m_inPoint, m_outPoint, m_contentPrefab;
  Ref<UpgradeElement> m_content;
};

// All weapons of the progression: a column for each tier, on a stripe in the colour of its division, and lines from
// each weapon to the ones that follow it.
class WeaponGridBuilder : public Component {
 public:
  struct Settings {
    int editingSlot = 0, defaultWeaponId = 0, playerLevel = 0;
    UpgradeElement::Listener pressed;
  };
  void BuildGrid(const Settings&);  // removes the old grid
  void UpdateNodes(int playerLevel);
  bool IsOutdated() const;  // the server has sent another progression since BuildGrid

  Ref<UpgradeElement> FirstFocusedNode() const { return m_firstFocusedNode; }  // the default weapon's card; may be null
  int Rows() const { return static_cast<int>(m_grid.size()); }
  Vec2 CellSize() const { return m_cellSize; }
  float Spacing() const { return m_vLayout->spacing; }
  std::vector<float> ColumnEdges() const;  // where each column's stripe begins, from the left

  void OnLateFrame() override;

  static void Fields(auto&& field) {
    using T = WeaponGridBuilder;
    field(Names<&T::m_toggleGroup, &T::m_cellSize, &T::m_spacing, &T::m_vLayout, &T::m_content, &T::m_cellPrefab,
                &T::m_connectionsTransform, &T::m_uiLinePrefab, &T::m_legaueColors, &T::m_separatorColor>);
    field(Names<&T::m_columnBgSizeMultipler, &T::m_bgRoot, &T::m_separatorSprite, &T::m_separatorWidth,
                &T::m_startOffset>);
  }

 private:
  void Clear();
  void AddRows(int rows, int columns);
  void AddStripes(int columns);
  UiRect& AddStripe(std::string name, Color color, float width);
  Color ColorOfColumn(std::size_t column) const;
  void FillCells(const Settings&);
  void Connect();
  void AddLine(Vec3 from, Vec3 to);

  Ref<ToggleGroup> m_toggleGroup;
  Vec2 m_cellSize{0};
  float m_spacing = 15, m_columnBgSizeMultipler = 1, m_separatorWidth = 4;
  int m_startOffset = -350;
  Ref<engine::Column> m_vLayout;
  Ref<SceneObject> m_content, m_cellPrefab, m_connectionsTransform, m_uiLinePrefab;
  std::vector<Color> m_legaueColors;  // by division
  Color m_separatorColor;
  Ref<Row> m_bgRoot;
  Ref<Sprite> m_separatorSprite;

  std::vector<std::vector<Ref<GridsCellController>>> m_grid;  // by row, then by column
  std::map<int, Ref<GridsCellController>> m_cells;            // by weapon
  std::vector<Ref<UiRect>> m_backgrounds;
  std::vector<Ref<SceneObject>> m_rows;
  Ref<UpgradeElement> m_firstFocusedNode;
};

}  // namespace game

#pragma once
#include <functional>
#include <map>
#include <vector>

#include "game/arsenal/tree/TreeColumn.h"

namespace game {

// Steps of the weapons' progression, in columns of three. Lines lead from each step to the ones that follow it, in the
// next column.
class TreeBuilder : public Component {
 public:
  struct Settings {
    int editingSlot = -1;
    UpgradeElement::Listener pressed, doublePressed;
  };
  using Filter = std::function<bool(const UpgradeElement&)>;

  virtual void UpdateNodes() = 0;
  const std::vector<Ref<UpgradeElement>>& Elements() const { return m_elements; }
  Ref<UpgradeElement> Find(int progressId) const;
  std::size_t ColumnCount() const { return m_columns.size(); }
  // Of the elements that pass the filter, the one that is most exactly to the left or right of the given one.
  Ref<UpgradeElement> FindNext(const UpgradeElement&, const Filter&) const;

  static void Fields(auto&& field) {
    using T = TreeBuilder;
    field(Names<&T::m_columnPrefab, &T::m_columnContainer, &T::m_treeElemntPrefab, &T::m_toggleGroup>);
  }

 protected:
  static constexpr int Rows = 3;

  // The nodes that follow a node.
  virtual std::vector<WeaponProgressNode*> Next(const WeaponProgressNode&) const = 0;
  // Whether a node may stand in the same row as the node that it follows.
  virtual bool KeepsRow(const WeaponProgressNode&) const = 0;
  virtual bool ShouldBeActive(const WeaponProgressNode&) const = 0;

  void Reset(const Settings&);
  TreeColumn& GetColumn(int index);
  // Adds the node and all that follow it. Null: the column is full.
  Ref<UpgradeElement> BuildNode(WeaponProgressNode&, int column, int startRow);
  UpgradeElement& AddElement(WeaponProgressNode&, int column, int row, bool isPressable = true);

 private:
  int FindRow(const TreeColumn&, const WeaponProgressNode&, int startRow) const;  // -1: no row is free

  Ref<SceneObject> m_columnPrefab, m_columnContainer, m_treeElemntPrefab;
  Ref<ToggleGroup> m_toggleGroup;

  Settings m_settings;
  std::vector<Ref<TreeColumn>> m_columns;
  std::vector<Ref<UpgradeElement>> m_elements;
  std::map<int, Ref<UpgradeElement>> m_built;  // by progress id: a step with several parents is built once
};

}  // namespace game

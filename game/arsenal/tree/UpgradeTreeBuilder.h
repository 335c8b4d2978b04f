#pragma once
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "game/arsenal/tree/TreeColumn.h"

namespace game {

// A weapon with its upgrades and the weapons behind them, in columns of three. On the left what leads to it.
class UpgradeTreeBuilder : public Component {
 public:
  struct Settings {
    int editingSlot = -1;
    UpgradeElement::Listener pressed, doublePressed;
  };
  using Filter = std::function<bool(const UpgradeElement&)>;

  UpgradeElement& Build(WeaponProgressNode& weapon, const Settings&);  // anew; returns the weapon's own
  void UpdateNodes();
  const std::vector<Ref<UpgradeElement>>& Elements() const { return m_elements; }
  Ref<UpgradeElement> Find(int progressId) const;
  std::size_t ColumnCount() const { return m_columns.size(); }
  Ref<UpgradeElement> FindNext(const UpgradeElement&, const Filter&) const;  // the one that lies most beside it

  static void Fields(auto&& field) {
    using T = UpgradeTreeBuilder;
    field(Names<&T::m_columnPrefab, &T::m_columnContainer, &T::m_treeElemntPrefab, &T::m_toggleGroup>);
  }

 private:
  void Reset();
  TreeColumn& GetColumn(int index);
  Ref<UpgradeElement> BuildNode(WeaponProgressNode&, int column, int startRow);
  Ref<UpgradeElement> BuildChild(WeaponProgressNode&, int column, int startRow);
  void AddParentWeapon(WeaponProgress&, int column, int row);
  UpgradeElement& AddElement(WeaponProgressNode&, int column, int row, bool isPressable);
  bool IsDrawn(const WeaponProgress&) const;

  Ref<SceneObject> m_columnPrefab, m_columnContainer, m_treeElemntPrefab;
  Ref<ToggleGroup> m_toggleGroup;

  Settings m_settings;
  int m_weaponId = 0;
  std::vector<Ref<TreeColumn>> m_columns;
  std::vector<Ref<UpgradeElement>> m_elements;
  std::map<int, Ref<UpgradeElement>> m_children;  // built ones, by progress: two parents may share a child
  std::vector<std::unique_ptr<WeaponProgressNode>> m_parents;
};

}  // namespace game

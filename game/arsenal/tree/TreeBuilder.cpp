/*
 * Lays out a progression graph, depth first, as cards in columns. A subclass calls Reset before
 * BuildNode, which asks that subclass through Next and KeepsRow how to go on. Columns appear as
 * GetColumn is asked for them, and AddElement records the cards that Find and FindNext search.
 */
#include "game/arsenal/tree/TreeBuilder.h"

#include <algorithm>

#include "engine/ui/Widgets.h"
#include "game/foundation/log/CinderLog.h"

namespace game {

void TreeBuilder::Reset(const Settings& settings) {
  m_settings = settings;
  for (const Ref<TreeColumn>& column : m_columns) column->Object().DestroyNow();
  m_columns.clear();
  m_elements.clear();
  m_built.clear();
}

TreeColumn& TreeBuilder::GetColumn(int index) {
  // Asking for column 2 of an empty tree creates 0, 1 and 2, so the indexes have no gaps.
  while (static_cast<int>(m_columns.size()) <= index) {
    m_columns.push_back(SceneObject::Copy(*m_columnPrefab, {.parent = m_columnContainer}).Find<TreeColumn>());
  }
  return *m_columns[static_cast<std::size_t>(index)];
}

int TreeBuilder::FindRow(const TreeColumn& column, const WeaponProgressNode& node, int startRow) const {
  // If row 1 is wanted but taken, the search starts again at the top: 0, then 2.
  if (KeepsRow(node) && column.IsFree(startRow)) return startRow;
  for (int row = 0; row < Rows; ++row) {
    if (column.IsFree(row)) return row;
  }
  return -1;
}

Ref<UpgradeElement> TreeBuilder::BuildNode(WeaponProgressNode& node, int column, int startRow) {
  const int id = node.WeaponProgressData().Id();
  // A second parent gets the existing card back, so it still draws its own line to it.
  if (const auto known = m_built.find(id); known != m_built.end()) return known->second;
  // This refers to the column itself, not to its entry in m_columns, so it stays valid when the
  // recursion below makes that list grow.
  TreeColumn& place = GetColumn(column);
  const int row = FindRow(place, node, startRow);
  if (row < 0) {
    CinderLog::LogWarning("No place in column {0} for upgrade {1}", column, id);
    return nullptr;
  }
  const Ref<UpgradeElement> element = m_built[id] = AddElement(node, column, row);
  std::vector<WeaponProgressNode*> next = Next(node);
  // Children with the most followers choose their rows first; equal ones keep their order.
  std::ranges::stable_sort(next, std::greater(), [](const auto* each) { return each->ChildNodes().size(); });
  for (WeaponProgressNode* each : next) {
    if (const Ref<UpgradeElement> behind = BuildNode(*each, column + 1, row)) place.AddLine(row, behind->Row());
  }
  return element;
}

UpgradeElement& TreeBuilder::AddElement(WeaponProgressNode& node, int column, int row, bool isPressable) {
  UpgradeElement& element = GetColumn(column).Add(*m_treeElemntPrefab, row);
  element.Init(node, {.toggleGroup = m_toggleGroup,
                      .row = row,
                      .column = column,
                      .editingSlot = m_settings.editingSlot,
                      .pressed = isPressable ? m_settings.pressed : nullptr,
                      .doublePressed = m_settings.doublePressed,
                      .shouldBeActive = isPressable ? ShouldBeActive(node) : node.WeaponProgressData().Finished()});
  m_elements.emplace_back(element);
  return element;
}

Ref<UpgradeElement> TreeBuilder::Find(int progressId) const {
  const auto* found = FindBy(m_elements, progressId, [](const auto& one) { return one->Progress().Id(); });
  return found ? *found : nullptr;
}

Ref<UpgradeElement> TreeBuilder::FindNext(const UpgradeElement& from, const Filter& fits) const {
  Ref<UpgradeElement> best;
  float bestScore = -1;
  for (const Ref<UpgradeElement>& element : m_elements) {
    if (element.Get() == &from || !fits(*element)) continue;
    // Only direction counts, not distance: a way of (3, 4) gives x = 0.6 and a score of 0.36,
    // while (-5, 0) scores 1. On a tie the earlier element stays.
    const Vec3 way = Normalized(element->Object().Position() - from.Object().Position());
    const float score = way.x * way.x;  // left and right count the same
    if (score <= bestScore) continue;
    best = element;
    bestScore = score;
  }
  return best;
}

}  // namespace game

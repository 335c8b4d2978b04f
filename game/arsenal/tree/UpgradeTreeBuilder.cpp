#include "game/arsenal/tree/UpgradeTreeBuilder.h"

#include <algorithm>
#include <optional>

#include "engine/ui/Canvas.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/weapons/IBoughtWeaponStorage.h"
#include "game/meta/weapons/IWeaponUpgrades.h"

namespace game {
namespace {

constexpr int Rows = 3, MiddleRow = 1;

bool ShouldBeActive(const WeaponProgressNode& node) {
  const WeaponProgress& progress = node.WeaponProgressData();
  if (!progress.CanOpenNewWeapon()) return progress.Finished() || node.AnyParentNodeOpened();
  return TheGame::ioc().getClass<IBoughtWeaponStorage>()->CanPurchaseByLevel(progress.WeaponId());
}

// The nearest weapon that leads to this one, and its upgrades on the way.
std::vector<WeaponProgressNode*> WayTo(const WeaponProgressNode& weapon) {
  std::vector<WeaponProgressNode*> way;
  for (auto node = weapon.ParentNode(); node && !node->WeaponProgressData().IsFirst(); node = node->ParentNode()) {
    way.insert(way.begin(), node.Get());
    if (node->WeaponProgressData().CanOpenNewWeapon()) break;
  }
  return way;
}

// Branching upgrades keep away from the row of the one before, so that its way on stays free. None: all are taken.
std::optional<int> FindRow(const TreeColumn& column, const WeaponProgressNode& node, int startRow) {
  const bool mayGoOn = node.ChildNodes().size() < 2 || node.WeaponProgressData().CanOpenNewWeapon();
  if (mayGoOn && column.IsFree(startRow)) return startRow;
  for (int row = 0; row < Rows; ++row) {
    if (column.IsFree(row)) return row;
  }
  return std::nullopt;
}

}  // namespace

UpgradeElement& UpgradeTreeBuilder::Build(WeaponProgressNode& weapon, const Settings& settings) {
  Reset();
  m_settings = settings;
  m_weaponId = weapon.WeaponProgressData().WeaponId();
  int column = 0;
  for (WeaponProgressNode* step : WayTo(weapon)) {
    AddElement(*step, column, MiddleRow, /*isPressable=*/true);
    GetColumn(column++).AddLine(MiddleRow, MiddleRow);
  }
  const auto parents = Upgrades().FindFirstParentWeaponNodes(weapon.WeaponProgressData().Id());
  if (column == 0 && !parents.empty()) column = 1;  // one has it from the start, but others lead to it, too
  const Ref<UpgradeElement> root = BuildNode(weapon, column, MiddleRow);
  int row = 0;
  for (const Ref<WeaponProgress>& parent : parents) {
    if (Find(parent->Id())) continue;
    AddParentWeapon(*parent, column - 1, row);
    row = Rows - 1;
  }
  Canvas::LayoutNow();
  return *root;
}

void UpgradeTreeBuilder::Reset() {
  for (const Ref<TreeColumn>& column : m_columns) column->Object().DestroyNow();
  m_columns.clear(), m_elements.clear(), m_children.clear(), m_parents.clear();
}

TreeColumn& UpgradeTreeBuilder::GetColumn(int index) {
  while (static_cast<int>(m_columns.size()) <= index) {
    m_columns.push_back(SceneObject::Copy(*m_columnPrefab, {.parent = m_columnContainer}).Find<TreeColumn>());
  }
  return *m_columns[static_cast<std::size_t>(index)];
}

Ref<UpgradeElement> UpgradeTreeBuilder::BuildNode(WeaponProgressNode& node, int column, int startRow) {
  TreeColumn& place = GetColumn(column);
  const std::optional<int> row = FindRow(place, node, startRow);
  if (!row) {
    CinderLog::LogWarning("No place in column {0} for upgrade {1}", column, node.WeaponProgressData().Id());
    return nullptr;
  }
  const Ref<UpgradeElement> element = AddElement(node, column, *row, /*isPressable=*/true);
  std::vector<WeaponProgressNode*> children = node.ChildNodes();
  std::ranges::stable_sort(children, std::greater(), [](const auto* child) { return child->ChildNodes().size(); });
  for (WeaponProgressNode* child : children) {
    if (!IsDrawn(child->WeaponProgressData())) continue;
    if (const Ref<UpgradeElement> next = BuildChild(*child, column + 1, *row)) place.AddLine(*row, next->Row());
  }
  return element;
}

// Other weapons, but not their upgrades.
bool UpgradeTreeBuilder::IsDrawn(const WeaponProgress& progress) const {
  return progress.WeaponOwner() == m_weaponId || progress.WeaponOwner() == progress.WeaponId();
}

Ref<UpgradeElement> UpgradeTreeBuilder::BuildChild(WeaponProgressNode& node, int column, int startRow) {
  const int id = node.WeaponProgressData().Id();
  if (const auto known = m_children.find(id); known != m_children.end()) return known->second;
  const Ref<UpgradeElement> element = BuildNode(node, column, startRow);
  if (element) m_children[id] = element;
  return element;
}

void UpgradeTreeBuilder::AddParentWeapon(WeaponProgress& weapon, int column, int row) {
  TreeColumn& place = GetColumn(column);
  if (!place.IsFree(row)) return;
  AddElement(*m_parents.emplace_back(std::make_unique<WeaponProgressNode>(weapon, nullptr)), column, row,
             /*isPressable=*/false);
  place.AddLine(row, MiddleRow);
}

UpgradeElement& UpgradeTreeBuilder::AddElement(WeaponProgressNode& node, int column, int row, bool isPressable) {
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

Ref<UpgradeElement> UpgradeTreeBuilder::Find(int progressId) const {
  const auto* found = FindBy(m_elements, progressId, [](const auto& one) { return one->Progress().Id(); });
  return found ? *found : nullptr;
}

void UpgradeTreeBuilder::UpdateNodes() {
  for (const Ref<UpgradeElement>& element : m_elements) element->UpdateView(ShouldBeActive(*element->Node()));
}

Ref<UpgradeElement> UpgradeTreeBuilder::FindNext(const UpgradeElement& from, const Filter& fits) const {
  Ref<UpgradeElement> best;
  float bestScore = -1;
  for (const Ref<UpgradeElement>& element : m_elements) {
    if (element.Get() == &from || !fits(*element)) continue;
    const Vec3 way = Normalized(element->Object().Position() - from.Object().Position());
    const float score = way.x * way.x;  // left counts like right
    if (score <= bestScore) continue;
    best = element;
    bestScore = score;
  }
  return best;
}

static const Registered<UpgradeTreeBuilder> registered;

}  // namespace game

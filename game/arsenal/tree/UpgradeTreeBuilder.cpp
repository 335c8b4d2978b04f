#include "game/arsenal/tree/UpgradeTreeBuilder.h"

#include <algorithm>

#include "engine/ui/Canvas.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/TheGame.h"
#include "game/meta/weapons/IBoughtWeaponStorage.h"
#include "game/meta/weapons/IWeaponUpgrades.h"

namespace game {
namespace {

constexpr int MiddleRow = 1;

// The nearest weapon that leads to `weapon`, and then the upgrades between the two.
std::vector<WeaponProgressNode*> WayTo(const WeaponProgressNode& weapon) {
  std::vector<WeaponProgressNode*> way;
  for (auto node = weapon.ParentNode(); node && !node->WeaponProgressData().IsFirst(); node = node->ParentNode()) {
    way.insert(way.begin(), node.Get());
    if (node->WeaponProgressData().CanOpenNewWeapon()) break;
  }
  return way;
}

}  // namespace

UpgradeElement& UpgradeTreeBuilder::Build(WeaponProgressNode& weapon, const Settings& settings) {
  Reset(settings);
  m_parents.clear();
  m_weaponId = weapon.WeaponProgressData().WeaponId();
  int column = 0;
  for (WeaponProgressNode* step : WayTo(weapon)) {
    AddElement(*step, column, MiddleRow);
    GetColumn(column++).AddLine(MiddleRow, MiddleRow);
  }
  const auto parents = Upgrades().FindFirstParentWeaponNodes(weapon.WeaponProgressData().Id());
  if (column == 0 && !parents.empty()) column = 1;  // column 0 is for the weapons that lead to this one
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

void UpgradeTreeBuilder::AddParentWeapon(WeaponProgress& weapon, int column, int row) {
  TreeColumn& place = GetColumn(column);
  if (!place.IsFree(row)) return;
  AddElement(*m_parents.emplace_back(std::make_unique<WeaponProgressNode>(weapon, nullptr)), column, row,
             /*isPressable=*/false);
  place.AddLine(row, MiddleRow);
}

// Leaves out the upgrades of other weapons.
std::vector<WeaponProgressNode*> UpgradeTreeBuilder::Next(const WeaponProgressNode& node) const {
  std::vector<WeaponProgressNode*> next = node.ChildNodes();
  std::erase_if(next, [this](const WeaponProgressNode* each) {
    const WeaponProgress& progress = each->WeaponProgressData();
    return progress.WeaponOwner() != m_weaponId && progress.WeaponOwner() != progress.WeaponId();
  });
  return next;
}

// An upgrade that leads to several others takes the first free row. Weapons and other upgrades stay in their
// parent's row if it is free.
bool UpgradeTreeBuilder::KeepsRow(const WeaponProgressNode& node) const {
  return node.ChildNodes().size() < 2 || node.WeaponProgressData().CanOpenNewWeapon();
}

bool UpgradeTreeBuilder::ShouldBeActive(const WeaponProgressNode& node) const {
  const WeaponProgress& progress = node.WeaponProgressData();
  if (!progress.CanOpenNewWeapon()) return progress.Finished() || node.AnyParentNodeOpened();
  return TheGame::ioc().getClass<IBoughtWeaponStorage>()->CanPurchaseByLevel(progress.WeaponId());
}

void UpgradeTreeBuilder::UpdateNodes() {
  for (const Ref<UpgradeElement>& element : Elements()) element->UpdateView(ShouldBeActive(*element->Node()));
}

static const Registered<UpgradeTreeBuilder> registered;

}  // namespace game

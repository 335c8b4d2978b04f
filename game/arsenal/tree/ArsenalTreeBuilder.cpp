/*
 * Lays out the whole arsenal by walking the weapon graph from the root's children, then puts a
 * tier badge on the columns that this filled.
 */
#include "game/arsenal/tree/ArsenalTreeBuilder.h"

#include "engine/ui/Widgets.h"

namespace game {

void ArsenalTreeBuilder::Build(const WeaponProgressNode& first, const Settings& settings, int defaultWeaponId) {
  Reset(settings);
  m_defaultWeaponId = defaultWeaponId;
  for (WeaponProgressNode* weapon : first.ChildWeapons()) BuildNode(*weapon, 0, 0);
  for (const Ref<UpgradeElement>& element : Elements()) {
    const WeaponProgress& weapon = element->Progress();
    // Cards in one column share its badge, so the last one built with a tier above 0 decides.
    GetColumn(element->Column()).ShowTier(weapon.Config().tier, weapon.Bought());
  }
}

bool ArsenalTreeBuilder::ShouldBeActive(const WeaponProgressNode& node) const {
  return node.WeaponProgressData().WeaponId() == m_defaultWeaponId;
}

void ArsenalTreeBuilder::UpdateNodes() {
  for (const Ref<UpgradeElement>& element : Elements()) element->UpdateView(false);
}

static const Registered<ArsenalTreeBuilder> registered;

}  // namespace game

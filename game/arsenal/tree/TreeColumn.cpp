/*
 * Holds cards in slots and draws lines from them. A slot's children are the only record of whether
 * it is taken, so Add fills a row simply by parenting the copy there.
 */
#include "game/arsenal/tree/TreeColumn.h"

#include "engine/ui/UiRect.h"
#include "game/arsenal/tree/TierView.h"
#include "game/gui/widgets/Lines.h"

namespace game {

bool TreeColumn::IsFree(int row) const {
  const auto place = static_cast<std::size_t>(row);
  return row >= 0 && place < m_slots.size() && m_slots[place]->Object().Children().empty();
}

UpgradeElement& TreeColumn::Add(const SceneObject& elementTemplate, int row) {
  SceneObject& place = m_slots.at(static_cast<std::size_t>(row))->Object();
  return *SceneObject::Copy(elementTemplate, {.parent = place}).Find<UpgradeElement>();
}

void TreeColumn::AddLine(int fromRow, int toRow) {
  const float last = static_cast<float>(m_slots.size() - 1);
  SceneObject& copy = SceneObject::Copy(m_lineSource->Object(), {.parent = m_lineSource->Object().Parent()});
  const Ref<UILine> line = copy.Find<UILine>();
  // Rows count from the top but the line's ends count from the bottom: with three slots, rows 0, 1
  // and 2 become 1, 0.5 and 0.
  line->Init(1 - static_cast<float>(fromRow) / last, 1 - static_cast<float>(toRow) / last);
  line->Enable(true);
}

void TreeColumn::ShowTier(int tier, bool weaponWasBought) {
  m_tierView->Object().SetActive(true);
  m_tierView->SetTier(tier, weaponWasBought);
}

static const Registered<TreeColumn> registered;

}  // namespace game

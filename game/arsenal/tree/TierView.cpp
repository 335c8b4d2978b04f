/*
 * Turns a weapon's tier and bought state into badge pictures.
 */
#include "game/arsenal/tree/TierView.h"

namespace game {

void TierView::SetTier(int tier, bool weaponWasBought) {
  if (tier <= 0) return;
  const auto number = static_cast<std::size_t>(tier);
  // A tier past the end of the list keeps the former sprite.
  if (number <= m_tierSprites.size()) m_tier->sprite = m_tierSprites[number - 1];
  if (m_tierBg) m_tierBg->sprite = weaponWasBought ? m_passedTierBg : m_mainTierBg;
}

static const Registered<TierView> registered;

}  // namespace game

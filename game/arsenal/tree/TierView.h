#pragma once
#include <vector>

#include "engine/ui/Graphic.h"
#include "game/foundation/Game.h"

namespace game {

// The badge with a weapon's tier.
class TierView : public Component {
 public:
  void SetTier(int tier, bool weaponWasBought);  // tier 0 changes nothing

  static void Fields(auto&& field) {
    using T = TierView;
    field(Names<&T::m_tierBg>, Optional);
    field(Names<&T::m_mainTierBg, &T::m_passedTierBg, &T::m_tier, &T::m_tierSprites>);
  }

 private:
  Ref<Image> m_tierBg, m_tier;
  Ref<Sprite> m_mainTierBg;                // for weapons that aren't bought yet
  Ref<Sprite> m_passedTierBg;              // for bought weapons
  std::vector<Ref<Sprite>> m_tierSprites;  // the first is tier 1
};

}  // namespace game

#pragma once
#include <vector>

#include "engine/ui/Graphic.h"
#include "game/foundation/Game.h"

namespace game {

// The badge with a weapon's tier.
class TierView : public Component {
 public:
  void SetTier(int tier, bool weaponWasBought);  // 0: stays as it is

  static void Fields(auto&& field) {
    using T = TierView;
    field(Names<&T::m_tierBg>, Optional);
    field(Names<&T::m_mainTierBg, &T::m_passedTierBg, &T::m_tier, &T::m_tierSprites>);
  }

 private:
  Ref<Image> m_tierBg, m_tier;
  Ref<Sprite> m_mainTierBg, m_passedTierBg;  // not bought, bought
  std::vector<Ref<Sprite>> m_tierSprites;    // the first is tier 1
};

}  // namespace game

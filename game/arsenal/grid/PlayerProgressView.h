#pragma once
#include <vector>

#include "engine/ui/Graphic.h"
#include "game/foundation/Game.h"

namespace engine {
class Text;
}

namespace game {

// What the next tier asks of the player, and what it gives.
class PlayerProgressView : public Component {
 public:
  void UpdateView();

  static void Fields(auto&& field) {
    using T = PlayerProgressView;
    field(Names<&T::m_tier, &T::m_tierSprites, &T::m_weaponCountText>);
    field(Names<&T::m_currentHpText, &T::m_addHp, &T::m_addHpText, &T::m_currentArmorText, &T::m_addArmor,
                &T::m_addArmorText>);
  }

 private:
  Ref<Image> m_tier;
  std::vector<Ref<Sprite>> m_tierSprites;
  Ref<Text> m_weaponCountText, m_currentHpText, m_addHpText, m_currentArmorText, m_addArmorText;
  Ref<SceneObject> m_addHp, m_addArmor;
};

}  // namespace game

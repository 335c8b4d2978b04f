#pragma once
#include <vector>

#include "engine/core/Scene.h"
#include "game/presentation/skin/ISkinAnimation.h"

namespace game {

// On a weapon's model for menus: how characters hold the weapon there.
class ShopWepaonController : public Component {
 public:
  void TrySetOverrideController(BodyType, Ref<Animator>);

  static void Fields(auto&& field) { field(Names<&ShopWepaonController::m_animInfo>); }

 private:
  std::vector<SkinAnimInfo> m_animInfo;
};

}  // namespace game

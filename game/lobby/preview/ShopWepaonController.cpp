#include "game/lobby/preview/ShopWepaonController.h"

#include <algorithm>

#include "engine/animation/Animator.h"

namespace game {

void ShopWepaonController::TrySetOverrideController(BodyType bodyType, Ref<Animator> animator) {
  const auto* info = FindBy(m_animInfo, bodyType, &SkinAnimInfo::bodyType);
  if (animator && info) animator->SetController(info->animatorController);
}

static const Registered<ShopWepaonController> registered;

}  // namespace game

#pragma once
#include <span>

#include "game/foundation/BaseGameObject.h"

namespace game {

struct CS_ItemTemplate;

// A menu's picture of the player's character, which tries on what the menu offers.
class Mirror : public BaseGameObject {
 public:
  void TryOn(std::span<const CS_ItemTemplate>);  // over what it wears; the rest of what one can get is ignored

  void OnEnable() override;
  void OnDisable() override;
  static void Fields(auto&&) {}
};

}  // namespace game

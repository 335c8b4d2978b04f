#pragma once
#include <vector>

#include "game/foundation/BaseGameObject.h"
#include "game/meta/WireRecords.h"

namespace game {

// A menu's picture of the player's character, which tries on what the menu offers. There is one character: the menu that
// came last has it, then the one below.
class Mirror : public BaseGameObject {
 public:
  void TryOn(std::vector<CS_ItemTemplate>);  // over what it wears; the rest of what one can get is ignored

  void OnEnable() override;
  void OnDisable() override;
  static void Fields(auto&&) {}

 private:
  void Dress() const;
  void LetTurn(bool);  // by fingers: all mirrors share one camera

  std::vector<CS_ItemTemplate> m_tried;
};

}  // namespace game

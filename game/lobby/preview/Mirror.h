#pragma once
#include <vector>

#include "game/foundation/BaseGameObject.h"
#include "game/meta/WireRecords.h"

namespace game {

// A menu's picture of the player's character, which tries on what the menu offers. All menus share one character: the
// one that came last dresses it and, once that has closed, the one below.
class Mirror : public BaseGameObject {
 public:
  void TryOn(std::vector<CS_ItemTemplate>);  // over what it wears; ignores what can't be worn

  void OnEnable() override;
  void OnDisable() override;
  static void Fields(auto&&) {}

 private:
  void Dress() const;
  void LetTurn(bool);  // fingers turn the character; all mirrors share one camera

  std::vector<CS_ItemTemplate> m_tried;
};

}  // namespace game

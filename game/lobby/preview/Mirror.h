#pragma once
#include <vector>

#include "game/foundation/BaseGameObject.h"
#include "game/meta/WireRecords.h"

namespace game {

// A menu's picture of the player's character, which tries on what the menu offers. All menus show the same character,
// dressed by the menu that was opened last. Once that closes, the menu below dresses the character again.
class Mirror : public BaseGameObject {
 public:
  void TryOn(std::vector<CS_ItemTemplate>);  // over what the character wears; ignores what can't be worn

  void OnEnable() override;
  void OnDisable() override;
  static void Fields(auto&&) {}

 private:
  void Dress() const;
  void LetTurn(bool);  // whether fingers on this mirror turn the character

  std::vector<CS_ItemTemplate> m_tried;
};

}  // namespace game

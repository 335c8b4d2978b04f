#pragma once
#include <string_view>
#include "game/gui/GuiController.h"

namespace game {

class PlayerResourcesView;
struct IConnectionController;

// The bar over lobby and inventory: title, money, way back, and the button to battle. Nothing implements it yet, so
// nobody is ever given one.
class LobbyFooter : public GuiController {
 public:
  virtual void Init(Ref<IConnectionController> = {}) = 0;  // once for each new footer; none: from the registry
  void SetScreenName(std::string_view);
  void SetHeaderVisible(bool);
  void SetActiveRightGroup(bool);
  void SetResourcesViewVisible(bool);
  void SetBackButtonAlpha(float);
  Ref<PlayerResourcesView> ResourcesView() const;
  Ref<GuiControllerBase> CurrentScreen() const;
  Ref<GuiControllerBase> CurrentInventoryScreen() const;
};

}  // namespace game

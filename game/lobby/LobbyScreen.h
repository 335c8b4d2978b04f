#pragma once
#include <string_view>
#include "game/gui/GuiController.h"

namespace game {

class UIControlsContainer;

class LobbyScreen : public GuiController {  // in the registry
 public:
  Ref<UIControlsContainer> Controls() const;  // the stick
  void ChangeAvatar(int index);
  void UpdatePlayerName(std::string_view);
};

}  // namespace game

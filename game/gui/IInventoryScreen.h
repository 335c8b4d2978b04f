#pragma once
#include <string>
#include <string_view>
#include "game/foundation/Game.h"

namespace game {

class InventoryCameraController;

// A screen that stands before the player's character and beneath the bar with title and money.
struct IInventoryScreen {
  virtual ~IInventoryScreen() = default;
  virtual std::string ScreenName() const = 0;  // empty: no title
  virtual bool ShowPlayerCanvas() const = 0;   // the character, which can be turned
  virtual bool CameraActive() const = 0;
};

// The player's character in a scene of its own, with one screen before it. In the registry.
struct IInventoryPlayerView {
  virtual ~IInventoryPlayerView() = default;
  virtual void Init(std::string_view screenType, bool openRewardPopup) = 0;
};

// One that turns the character with a touch area of its own.
struct IInventoryPlayerViewOperator {
  virtual ~IInventoryPlayerViewOperator() = default;
  virtual void SetCameraController(InventoryCameraController&) = 0;
};

}  // namespace game

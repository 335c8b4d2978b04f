#pragma once
#include <string>

#include "game/data/texts/Locale.h"
#include "game/gui/GuiController.h"

namespace game {

class InventoryCameraController;

// A screen that stands before the player's character and beneath the bar with title and money.
struct IInventoryScreen {
  virtual ~IInventoryScreen() = default;
  virtual std::string ScreenName() const = 0;  // empty: no title
  virtual bool ShowPlayerCanvas() const = 0;   // the character, which can be turned
  virtual bool CameraActive() const = 0;
  virtual bool CoversBattleButton() const { return false; }  // it has something of its own in that corner
};

// Base of those that have their title in their file.
class InventoryScreen : public GuiController, public IInventoryScreen {
 public:
  std::string ScreenName() const override { return m_screenName.empty() ? "" : Locale::TryGet(m_screenName); }
  bool ShowPlayerCanvas() const override { return false; }
  bool CameraActive() const override { return true; }

  static void Fields(auto&& field) {
    GuiController::Fields(field);
    field(Names<&InventoryScreen::m_screenName>);
  }

 private:
  std::string m_screenName;  // key
};

// One that turns the character with a touch area of its own.
struct IInventoryPlayerViewOperator {
  virtual ~IInventoryPlayerViewOperator() = default;
  virtual void SetCameraController(InventoryCameraController&) = 0;
};

// The player's character in a scene of its own, with one screen before it. In the registry.
struct IInventoryPlayerView {
  virtual ~IInventoryPlayerView() = default;

  // The way in for every such screen. When the last one closes, the player is back in the lobby.
  template <class T> Ref<T> Init(bool openRewardPopup = false) {
    Open(openRewardPopup);
    return Gui().Show<T>(DisplayMode::DialogAddFront);
  }
  virtual void Init(std::string_view screenType, bool openRewardPopup) = 0;  // for who can't know the screen's class
  virtual void Open(bool openRewardPopup) = 0;         // true: after a battle, whose room one leaves at the end
  virtual void Close(Delegate<> onComplete = {}) = 0;  // with all its screens
};

}  // namespace game

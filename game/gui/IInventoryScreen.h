#pragma once
#include <string>

#include "game/data/texts/Locale.h"
#include "game/gui/GuiController.h"

namespace game {

class InventoryCameraController;

// A screen that stands before the player's character and beneath the bar with title and money.
struct IInventoryScreen {
  virtual ~IInventoryScreen() = default;
  virtual std::string ScreenName() const = 0;  // the title in the bar; empty: none
  virtual bool ShowPlayerCanvas() const = 0;   // whether one sees the character, and can turn it
  virtual bool CameraActive() const = 0;
  virtual bool CoversBattleButton() const { return false; }  // true: the screen needs the place of the battle button
};

// Base of inventory screens that have their title in their template.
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
  std::string m_screenName;  // key of the title's text
};

// An inventory screen that turns the character by a touch area of its own.
struct IInventoryPlayerViewOperator {
  virtual ~IInventoryPlayerViewOperator() = default;
  virtual void SetCameraController(InventoryCameraController&) = 0;
};

// Shows the player's character in a scene of its own, with one inventory screen before it. FindController finds it.
struct IInventoryPlayerView {
  virtual ~IInventoryPlayerView() = default;

  // Opens an inventory screen. When the last one closes, the player is back in the lobby.
  template <class T> Ref<T> Init(bool openRewardPopup = false) {
    Open(openRewardPopup);
    return Gui().Show<T>(DisplayMode::DialogAddFront);
  }
  virtual void Init(std::string_view screenType, bool openRewardPopup) = 0;  // for callers that don't know the class
  virtual void Open(bool openRewardPopup) = 0;         // true: a battle has ended, and Close leaves its room
  virtual void Close(Delegate<> onComplete = {}) = 0;  // closes all inventory screens, and leads to the lobby
};

}  // namespace game

#pragma once
#include <string>
#include <vector>

#include "engine/ui/Widgets.h"
#include "game/gui/GuiController.h"
#include "game/gui/IInventoryScreen.h"
#include "game/screens/settings/SettingsGroups.h"

namespace game {

// The player's settings, a tab for each group. A change is stored at once.
class NewSettingsScreen final : public GuiController, public IInventoryScreen {
 public:
  std::string ScreenName() const override;
  bool ShowPlayerCanvas() const override { return false; }
  bool CameraActive() const override { return true; }

  void OnStart() override;
  static void Fields(auto&& field) {
    GuiController::Fields(field);
    field(Names<&NewSettingsScreen::m_screenName, &NewSettingsScreen::m_groups>);
  }

 private:
  struct SettingGroups {
    Ref<Button> button;
    Ref<SettingsGroupBase> controlGroup;
  };
  void OnGroupSelected(const SettingsGroupBase& selected);

  std::string m_screenName = "settings_title";
  std::vector<SettingGroups> m_groups;
};

}  // namespace game

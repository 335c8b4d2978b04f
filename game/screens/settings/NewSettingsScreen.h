#pragma once
#include <string>
#include <vector>

#include "engine/ui/Widgets.h"
#include "game/gui/IInventoryScreen.h"
#include "game/screens/settings/SettingsGroups.h"

namespace game {

// The player's settings, a tab for each group. A change is stored at once.
class NewSettingsScreen final : public InventoryScreen {
 public:
  void OnStart() override;
  static void Fields(auto&& field) {
    InventoryScreen::Fields(field);
    field(Names<&NewSettingsScreen::m_groups>);
  }

 private:
  struct SettingGroups {
    Ref<Button> button;
    Ref<SettingsGroupBase> controlGroup;
  };
  void OnGroupSelected(const SettingsGroupBase& selected);

  std::vector<SettingGroups> m_groups;
};

}  // namespace game

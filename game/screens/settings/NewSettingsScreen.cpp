#include "game/screens/settings/NewSettingsScreen.h"

#include "game/data/texts/Locale.h"
#include "game/foundation/GameObjectExtensions.h"
#include "game/gui/Presenters.h"
#include "game/lobby/LobbyFooter.h"

namespace game {

void NewSettingsScreen::OnStart() {
  for (const SettingGroups& group : m_groups) {
    group.controlGroup->Init(GuiManager());
    group.button->clicked += {this, [this, shown = group.controlGroup] { OnGroupSelected(*shown); }};
  }
  OnGroupSelected(*m_groups.front().controlGroup);
}

void NewSettingsScreen::OnGroupSelected(const SettingsGroupBase& selected) {
  for (const SettingGroups& group : m_groups) group.controlGroup->SetActive(group.controlGroup.Get() == &selected);
}

static const Registered<NewSettingsScreen> registered;

// The bar gives the way back. In a battle there is none, so it comes and goes with the screen.
void ShowSettings() {
  IGuiManager& gui = Gui();
  Ref<LobbyFooter> footer = gui.TryGet<LobbyFooter>();
  const bool isBorrowed = bool(footer);
  if (!footer) {
    footer = gui.Show<LobbyFooter>(DisplayMode::Persistent);
    footer->Init();
  }
  footer->SetHeaderVisible(false);
  footer->SetActiveRightGroup(false);
  gui.Show<NewSettingsScreen>()->OnClosed += {footer.Get(), [footer, isBorrowed] {
                                                if (!isBorrowed) return footer->Close();
                                                footer->SetHeaderVisible(true);
                                                footer->SetActiveRightGroup(true);
                                              }};
}

}  // namespace game

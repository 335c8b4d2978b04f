#pragma once
#include <string_view>
#include "game/foundation/Game.h"

namespace game {

// Where each view's template is. Screen or dialog is for Show to say, not for the folder.
struct GuiTemplate {
  std::string_view type, path;
};
inline constexpr GuiTemplate GuiMap[] = {
    {"LobbyScreen", "Gui/Screens/LobbyScreen"},
    {"BattleScreen", "Gui/Screens/BattleScreen"},
    {"SettingsScreen", "Gui/Screens/SettingsScreen"},
    {"WeaponSelectionScreen", "Gui/Screens/WeaponSelectionScreen"},
    {"ScreenMessage", "Gui/Screens/ScreenMessage"},
    {"CharacterEditorScreen", "Gui/Screens/CharacterEditorScreen"},
    {"ButtonConfiguratorScreen", "Gui/Screens/ButtonConfiguratorScreen"},
    {"EndBattleScreen", "Gui/Screens/EndBattleScreen"},
    {"InventoryStartScreen", "Gui/Screens/InventoryStartScreen"},
    {"WeaponUpgradeScreen", "Gui/Screens/WeaponUpgradeScreen"},
    {"WeaponArsenalScreen", "Gui/Screens/WeaponArsenalScreen"},
    {"MatchPendingScreen", "Gui/Screens/MatchPendingScreen"},
    {"LobbyFooter", "Gui/Screens/LobbyFooter"},
    {"MarketScreen", "Gui/Screens/MarketScreen"},
    {"ProfileScreen", "Gui/Screens/ProfileScreen"},
    {"BattlePassScreen", "Gui/Screens/BattlePassScreen"},
    {"PauseScreen", "Gui/Screens/PauseScreen"},
    {"PanelDeathScreen", "Gui/Screens/DeathScreen"},
    {"WeaponScreen", "Gui/Screens/WeaponScreen"},
    {"PathPanel", "Gui/Screens/BotPathPanel"},
    {"FirstLoginScreen", "Gui/Screens/FirstLoginScreen"},
    {"NewSettingsScreen", "Gui/Screens/Settings/NewSettingsScreen"},
    {"RewardScreen", "Gui/Screens/RewardScreen"},
    {"LevelUpScreen", "Gui/Screens/LevelUpScreen"},
    {"StartBattleDialog", "Gui/Dialogs/StartBattleDialog"},
    {"SimpleDialog", "Gui/Dialogs/SimpleDialog"},
    {"ChangeNameDialog", "Gui/Dialogs/ChangeNameDialog"},
    {"ChangeExtraWeaponDialog", "Gui/Dialogs/ChangeExtraWeaponDialog"},
    {"TableScoreController", "Gui/Screens/CanvasTableScore"},
    {"AbilitySelectionDialog", "Gui/Screens/AbilitySelectionDialog"},
    {"ChangeMainWeaponDialog", "Gui/Dialogs/ChangeMainWeaponDialog"},
    {"StoreItemDescriptionDialog", "Gui/Dialogs/StoreItemDescriptionDialog"},
    {"SettingsTestBotsDialog", "Gui/Dialogs/SettingsTestBotsDialog"},
    {"ConsoleView", "Gui/Dialogs/ConsoleView"},
};
inline constexpr std::string_view ModalTemplate = "Gui/Modal";

}  // namespace game

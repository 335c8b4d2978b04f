#pragma once
#include <string_view>
#include <vector>

#include "engine/ui/Canvas.h"
#include "game/gui/GuiController.h"

namespace engine {
struct Button;
class Image;
class Text;
struct UiEffect;
}  // namespace engine

namespace game {

class PlayerResourcesView;
struct CurrentMatchInfo;
struct IConnectionController;
struct LevelIconsContainer;
struct PlayerDynamicInfo;

// The bar over lobby and inventory: title, money, way back, and the button to battle.
class LobbyFooter : public GuiController {
 public:
  void Init(Ref<IConnectionController> = {});  // call it once for each new footer; null: uses FindController
  void SetScreenName(std::string_view);
  void SetHeaderVisible(bool);
  void SetResourcesViewVisible(bool);
  void SetActiveRightGroup(bool);
  void SetBackButtonAlpha(float);
  Ref<PlayerResourcesView> ResourcesView() const { return m_resourcesView; }
  Ref<GuiControllerBase> CurrentScreen() const { return m_currentScreen; }
  Ref<GuiControllerBase> CurrentInventoryScreen() const { return m_currentInventoryScreen; }

  void OnBackPressed();
  void OpenMarketScreen();
  void OnBattlePressed();  // in the lobby opens the inventory, in the inventory starts a battle
  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = LobbyFooter;
    GuiController::Fields(field);
    field(Names<&T::m_lobbyView, &T::m_inventoryView, &T::m_headerGroup, &T::m_nameAndStatsGroup, &T::m_titleRootGroup,
                &T::m_screenTitleLayout, &T::m_currentScreenName, &T::m_headerDiabledAlpha, &T::m_resourcesView,
                &T::m_backButton, &T::m_backButtonCanvas, &T::m_battleButton, &T::m_premium, &T::m_premiumTimeText,
                &T::m_uiEffects, &T::m_rightBlockGroup, &T::m_battleText, &T::m_leagueImage, &T::m_healthText,
                &T::m_armorText, &T::m_iconsContainer, &T::OnBackPressed, &T::OnBattlePressed, &T::OpenMarketScreen>);
  }

 private:
  void UpdatePlayerDynamicInfo(const PlayerDynamicInfo&);
  void SetPendingButtonInteractable(bool);
  void OnScreenChanged(GuiControllerBase&, bool opened);
  void OnTopChanged(Ref<GuiControllerBase> top);
  void UpdateInfo(const CurrentMatchInfo&);
  void MatchmakingStopped();
  void OpenInventory();
  void LeaveCorner(bool toScreen);

  Ref<SceneObject> m_lobbyView, m_inventoryView, m_screenTitleLayout, m_premium;
  Ref<CanvasGroup> m_headerGroup, m_nameAndStatsGroup, m_titleRootGroup, m_backButtonCanvas, m_rightBlockGroup;
  Ref<Text> m_currentScreenName, m_battleText, m_premiumTimeText, m_healthText, m_armorText;
  Ref<Button> m_backButton, m_battleButton;
  Ref<Image> m_leagueImage;
  Ref<PlayerResourcesView> m_resourcesView;
  Ref<LevelIconsContainer> m_iconsContainer;
  std::vector<Ref<UiEffect>> m_uiEffects;  // of the battle button, while it can't be pressed
  float m_headerDiabledAlpha = 0;
  bool m_hasLeftCorner = false;

  Ref<GuiControllerBase> m_currentScreen, m_currentInventoryScreen;
};

}  // namespace game

#include "game/lobby/LobbyFooter.h"

#include <algorithm>

#include "engine/core/PlainText.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/arsenal/InventoryStartScreen.h"
#include "game/data/IconContainers.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/tools/Format.h"
#include "game/gui/IInventoryScreen.h"
#include "game/gui/buttons/ButtonsController.h"
#include "game/lobby/LobbyScreen.h"
#include "game/lobby/PlayerResourcesView.h"
#include "game/meta/IGameModel.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/screens/market/MarketScreen.h"
#include "game/session/IConnectionController.h"
#include "game/session/match/IMatchController.h"

namespace game {
namespace {

using States = CurrentMatchInfo::MatchStates;

// Screens that hide this bar, since it would only be in their way.
constexpr std::string_view ScreensToHideOn[] = {"SettingsScreen", "SimpleDialog"};

std::string HoursAndMinutes(std::int64_t seconds) {
  const std::int64_t minutes = seconds < 1 ? 0 : seconds / 60 + 1;
  return Locale::TryGet("hours_and_minutes", minutes / 60, minutes % 60);
}

void ShowGroup(CanvasGroup& group, bool visible) {
  group.SetAlpha(visible ? 1 : 0);
  group.blocksTouches = visible;
}

}  // namespace

void LobbyFooter::Init(Ref<IConnectionController> connectionController) {
  if (!connectionController) connectionController = FindController<IConnectionController>();
  Profile().OnDynamicInfoChanged += {this, &LobbyFooter::UpdatePlayerDynamicInfo};
  UpdatePlayerDynamicInfo(Profile().PlayerDynamicInfo());
  SetPendingButtonInteractable(connectionController && connectionController->IsConnected());
  m_resourcesView->Init();
  GuiManager().OnGuiStackChanged += {this, &LobbyFooter::OnScreenChanged};
  GuiManager().TopChanged += {this, &LobbyFooter::OnTopChanged};
  Matches().MatchInfoChanged += {this, &LobbyFooter::UpdateInfo};
  Matches().MatchStopped += {this, &LobbyFooter::MatchmakingStopped};
  m_screenTitleLayout->SetActive(!Matches().Matching());
}

void LobbyFooter::UpdatePlayerDynamicInfo(const PlayerDynamicInfo& info) {
  m_healthText->text = ToText(info.Health);
  m_armorText->text = ToText(info.Armor);
  const RemoteTierConfig* tier = FindBy(Model().GameConfig().tiers, info.Level, &RemoteTierConfig::id);
  if (tier) m_leagueImage->overrideSprite = m_iconsContainer->GetDivisionSprite(tier->battle_bucket);
}

void LobbyFooter::SetPendingButtonInteractable(bool interactable) {
  if (m_battleButton->interactable == interactable) return;
  m_battleButton->interactable = interactable;
  for (const Ref<UiEffect>& effect : m_uiEffects) effect->Enable(!interactable);
}

void LobbyFooter::OnBattlePressed() {
  if (GuiManager().TryGet<LobbyScreen>()) return OpenInventory();
  if (!Matches().Matching()) Matches().TryStart();
}

void LobbyFooter::OpenInventory() { FindController<IInventoryPlayerView>()->Init<InventoryStartScreen>(); }

void LobbyFooter::OpenMarketScreen() {
  Ref<MarketScreen> market = dynamic_cast<MarketScreen*>(m_currentScreen.Get());
  if (!market) {
    market = GuiManager().Show<MarketScreen>();
    market->Init(MarketScreen::Category::Offers);
  }
  market->SelectCategoryManual(MarketScreen::Category::Resources);
}

void LobbyFooter::OnBackPressed() {
  if (m_currentScreen) m_currentScreen->Close();
}

void LobbyFooter::OnFrame() {
  // On narrow screens the search for a battle needs this place.
  m_premium->SetActive(Profile().IsPremium() && !Matches().Matching());
  m_premiumTimeText->text = HoursAndMinutes(Profile().PremiumTimeLeft());
}

void LobbyFooter::OnScreenChanged(GuiControllerBase&, bool) {
  m_currentScreen = m_currentInventoryScreen = nullptr;
  std::string title;
  bool isCovered = false;
  for (const Ref<GuiControllerBase>& screen : GuiManager().GetStack(DisplayMode::DialogAddFront)) {
    m_currentScreen = screen;
    const auto* inventory = dynamic_cast<const IInventoryScreen*>(screen.Get());
    if (!inventory) continue;
    m_currentInventoryScreen = screen;
    title = inventory->ScreenName();
    isCovered = inventory->CoversBattleButton();
  }
  const bool isTitled = !IsBlank(title);
  const bool isInInventory = static_cast<bool>(m_currentInventoryScreen);
  SetScreenName(isTitled ? title : "unknown");
  m_backButton->Object().SetActive(static_cast<bool>(m_currentScreen));
  m_lobbyView->SetActive(!isInInventory);
  m_inventoryView->SetActive(isInInventory);
  m_battleText->text = Locale::TryGet(GuiManager().TryGet<LobbyScreen>() ? "ui_play" : "ui_battle");
  m_titleRootGroup->Object().SetActive(isTitled);
  m_nameAndStatsGroup->SetAlpha(isTitled ? 1 : m_headerDiabledAlpha);
  SetPendingButtonInteractable(!(isInInventory && Matches().Matching()));
  LeaveCorner(isCovered);
  // Arrows point to the next button on the way to a battle. They show only in the lobby and on the inventory's first
  // screen: on other screens they would cover what these offer.
  const bool isOnTheWay = !m_currentScreen || dynamic_cast<const InventoryStartScreen*>(m_currentScreen.Get());
  ButtonsController::Instance().SetArrowsVisibility(isOnTheWay);
}

// Hides the bar's right end while a screen needs that corner. Acts only when that changes: else it would undo
// what others have set by SetActiveRightGroup.
void LobbyFooter::LeaveCorner(bool toScreen) {
  if (std::exchange(m_hasLeftCorner, toScreen) != toScreen) SetActiveRightGroup(!toScreen);
}

void LobbyFooter::OnTopChanged(Ref<GuiControllerBase> top) {
  if (top) Hide(std::ranges::count(ScreensToHideOn, NameOf(*top)) > 0);
}

void LobbyFooter::UpdateInfo(const CurrentMatchInfo& info) {
  if (info.State < States::Wait || info.State > States::WaitInvite) return MatchmakingStopped();
  SetPendingButtonInteractable(!m_currentInventoryScreen);
  m_screenTitleLayout->SetActive(false);
}

void LobbyFooter::MatchmakingStopped() {
  SetPendingButtonInteractable(true);
  m_screenTitleLayout->SetActive(true);
}

void LobbyFooter::SetScreenName(std::string_view name) { m_currentScreenName->text = name; }
void LobbyFooter::SetHeaderVisible(bool visible) { ShowGroup(*m_headerGroup, visible); }
void LobbyFooter::SetResourcesViewVisible(bool visible) {
  ShowGroup(*m_resourcesView->Object().Find<CanvasGroup>(), visible);
}
void LobbyFooter::SetBackButtonAlpha(float alpha) { m_backButtonCanvas->SetAlpha(alpha); }

void LobbyFooter::SetActiveRightGroup(bool active) {
  ShowGroup(*m_rightBlockGroup, active);
  m_rightBlockGroup->interactable = active;
}

static const Registered<LobbyFooter> registered;

}  // namespace game

#include "game/session/match/MatchPendingScreen.h"

#include <algorithm>

#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/data/MapInfoContainer.h"
#include "game/data/ModeData.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/tools/Format.h"
#include "game/gui/IInventoryScreen.h"
#include "game/gui/Presenters.h"
#include "game/gui/widgets/controls/SetInteractable.h"
#include "game/session/match/IMatchController.h"

namespace game {
namespace {

using States = CurrentMatchInfo::MatchStates;

// Screens that have something of their own where the search would be shown.
constexpr std::string_view ScreensWithoutRoom[] = {"NewSettingsScreen", "ProfileScreen"};

// Opens the screen that tells of the search for a battle, and closes it when the search ends or leads into a room.
class MatchPendingScreenPresenter final : public Tracked, public IMatchPendingScreenPresenter {
 public:
  explicit MatchPendingScreenPresenter(Ref<IGuiManager> guiManager) : m_guiManager(guiManager) {
    using T = MatchPendingScreenPresenter;
    Matches().MatchPendingStarted += {this, &T::OnMatchPendingStarted};
    Matches().MatchInfoChanged += {this, &T::OnMatchInfoChanged};
    Matches().MatchStopped += {this, &T::TryCloseCurrentView};
    Matches().StartRequest += {this, &T::OnMatchStarted};
    Matches().InviteRequest += {this, &T::OnMatchStarted};
  }

 private:
  void OnMatchPendingStarted(const CurrentMatchInfo& info) {
    if (info.State == States::Unknown) return;
    m_currentView = m_guiManager->TryGet<MatchPendingInfoBase>();
    if (!m_currentView) m_currentView = m_guiManager->Show<MatchPendingScreen>(DisplayMode::Persistent);
    OnMatchInfoChanged(info);
  }
  void OnMatchInfoChanged(const CurrentMatchInfo& info) {
    if (m_currentView) m_currentView->UpdateInfo(info);
  }
  void OnMatchStarted(const MatchStartData&) { TryCloseCurrentView(); }
  void TryCloseCurrentView() {
    if (const auto view = std::exchange(m_currentView, nullptr)) view->Close();
  }

  Ref<IGuiManager> m_guiManager;
  Ref<MatchPendingInfoBase> m_currentView;
};

// Mode and map, like "Hold the points · Viaduct".
std::string PlaceInWords(const CurrentMatchInfo& info) {
  const std::vector<MapInfoContainer::MapInfo>& maps = Resources::Load<MapInfoContainer>("Data/MapInfoContainer")->maps;
  const auto map = std::ranges::find(maps, info.Scene, &MapInfoContainer::MapInfo::projectScene);
  if (map == maps.end()) return "";
  return Format("{0} · {1}", Locale::TryGet(ModeData::Of(info.Mode).title), Locale::TryGet(map->nameMap));
}

}  // namespace

void MatchPendingScreen::Setup(game::DisplayMode mode) {
  MatchPendingInfoBase::Setup(mode);
  GuiManager().OnGuiStackChanged += {this, [this](GuiControllerBase&, bool) { FitIn(); }};
  FitIn();
}

// Over the inventory this screen stands in a bar, so it needs no background.
void MatchPendingScreen::FitIn() {
  const std::vector<Ref<GuiControllerBase>> screens = GuiManager().GetStack(DisplayMode::DialogAddFront);
  const auto isInventory = [](const Ref<GuiControllerBase>& screen) {
    return dynamic_cast<const IInventoryScreen*>(screen.Get()) != nullptr;
  };
  const auto hasNoRoom = [](const Ref<GuiControllerBase>& screen) {
    return std::ranges::count(ScreensWithoutRoom, NameOf(*screen)) > 0;
  };
  m_background->Enable(std::ranges::none_of(screens, isInventory));
  Hide(std::ranges::any_of(screens, hasNoRoom));
}

void MatchPendingScreen::UpdateInfo(const CurrentMatchInfo& info) {
  if (info.State < States::Wait || info.State > States::WaitInvite) return Close();
  m_mainText->text = Locale::TryGet(info.State == States::Wait ? m_pendingText : m_startingText);
  m_placeText->text = PlaceInWords(info);
  m_battleTimerText->Object().SetActive(info.State == States::Starting);
  m_battleTimerText->text = ToText(info.CurrentTimerState);
  SetInteractable(*m_pendingStopButton, true);
}

void MatchPendingScreen::OnStopPendingMatchButtonPressed() {
  SetInteractable(*m_pendingStopButton, false);
  Matches().TryLeaveCurrentMatch();
}

void MatchPendingScreenPresenterInit(IIoC& services) {
  services.Register<IMatchPendingScreenPresenter, MatchPendingScreenPresenter, IGuiManager>();
}

static const Registered<MatchPendingScreen> registered;

}  // namespace game

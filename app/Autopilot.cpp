#include "app/Autopilot.h"

#include <algorithm>

#include "app/Points.h"
#include "engine/assets/Asset.h"
#include "engine/core/Engine.h"
#include "engine/input/Input.h"
#include "engine/ui/Hand.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/data/MapInfoContainer.h"
#include "game/foundation/TheGame.h"
#include "game/gui/GuiController.h"
#include "game/session/match/IMatchController.h"

namespace {

using game::GameModeType;

// In the order in which they are looked for: what is in front comes first.
constexpr std::string_view ButtonsThatLeadOn[] = {"continue", "take",        "_rewardButton",
                                                  "intro",    "applyButton", "_backButton"};

// What one presses on a screen to get to the next; and before, if it can't be pressed yet.
struct Way {
  std::string_view screen, from, button, before = {};
};
constexpr Way Ways[] = {
    {"InventoryStartScreen", "LobbyScreen", "_battleButton"},
    {"CharacterEditorScreen", "LobbyScreen", "wardrobe"},
    {"ProfileScreen", "LobbyScreen", "buttonAvatar"},
    {"AbilitySelectionDialog", "LobbyScreen", "abilities"},
    {"MatchPendingScreen", "InventoryStartScreen", "_battleButton"},
    {"PauseScreen", "BattleScreen", "pause"},
    {"TableScoreController", "BattleScreen", "openTable"},
    {"NewSettingsScreen", "LobbyScreen", "buttonSettings"},
    {"ButtonConfiguratorScreen", "NewSettingsScreen", "layout", "controlsTab"},
    {"SettingsScreen", "NewSettingsScreen", "developer"},
    {"MarketScreen", "LobbyScreen", "market"},
    {"BattlePassScreen", "LobbyScreen", "pass"},
    {"SimpleDialog", "MarketScreen", "buy"},
    {"WeaponArsenalScreen", "InventoryStartScreen", "_weaponSlotsViews1"},
    {"WeaponUpgradeScreen", "WeaponArsenalScreen", "10"},
    {"WeaponScreen", "WeaponUpgradeScreen", "_upgradeButton", "slots1/11"},  // buys all before it
};
const Way* FindWay(std::string_view screen) {
  const auto way = std::ranges::find(Ways, screen, &Way::screen);
  return way == std::end(Ways) ? nullptr : way;
}

bool IsOpenNow(std::string_view screen) {
  game::IIoC& services = game::TheGame::ioc();
  if (!services.containClass<game::IGuiManager>()) return false;
  const auto views = services.getClass<game::IGuiManager>()->GetAll<game::GuiControllerBase>();
  return std::ranges::any_of(views, [screen](const auto& view) { return engine::NameOf(*view) == screen; });
}

std::string FindScene(GameModeType mode) {
  for (const auto& map : engine::Resources::Load<game::MapInfoContainer>("Data/MapInfoContainer")->maps) {
    if (std::ranges::count(map.avaliableModes, mode) > 0) return map.projectScene;
  }
  return "";
}

bool Press(std::string_view name) {
  for (const engine::Ref<engine::Button>& button : engine::Scenes::FindAll<engine::Button>()) {
    if (button->Object().name != name || !button->IsInteractable()) continue;
    const auto corners = engine::RectOf(button->Object())->WorldCorners();
    engine::Input::Current().Tap(engine::Vec2(corners[0] + corners[2]) / 2.0f);
    return true;
  }
  return false;
}

}  // namespace

Autopilot::Autopilot(std::string mode, std::string until) : m_mode(std::move(mode)), m_until(std::move(until)) {
  engine::Engine::Current().At(engine::Phase::Send) += {this, &Autopilot::OnFrame};
}

void Autopilot::OnFrame() {
  constexpr double Pause = 1;
  if (engine::Clock::Now() < m_next) return;
  m_next = engine::Clock::Now() + Pause;
  GoOnToScreen();
  const bool fights = !m_mode.empty() || IsBehindLobby(m_until);
  if (fights && !m_hasStarted && IsInLobby()) StartMatch();
  if (m_until.empty() || IsInLobby()) return;
  m_hasStarted = false;  // one battle may not be enough
  std::ranges::find_if(ButtonsThatLeadOn, Press);
}

// Back from the goal to the first screen that is open.
void Autopilot::GoOnToScreen() const {
  const Way* way = FindWay(m_until);
  while (way && !IsOpenNow(way->from)) way = FindWay(way->from);
  if (way && !engine::TapOn(way->button).empty()) engine::TapOn(way->before);
  // Nobody comes to where one starts.
  if (m_until == "PanelDeathScreen") engine::Input::Current().Press(engine::KeyCode{'w'}, IsOpenNow("BattleScreen"));
}

void Autopilot::StartMatch() {
  game::BattleMatchMaker& matches = game::TheGame::ioc().getClass<game::IMatchController>()->Battle();
  m_hasStarted = true;
  if (m_mode.empty()) return matches.TryStart();
  matches.TryStartCustom(FindScene(*engine::EnumValue<GameModeType>(m_mode)), m_mode, /*enableBot=*/true);
}

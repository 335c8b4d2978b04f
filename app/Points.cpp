#include "app/Points.h"

#include <algorithm>

#include "app/Journal.h"
#include "game/battle/IBattleSceneController.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/gui/GuiMap.h"
#include "game/lobby/ILobbySceneController.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/player/IPlayerController.h"
#include "game/startup/IGameInitializer.h"

namespace {

using game::IGameModel;

bool IsInBattle() {
  const auto battle = game::ControllersManager::Instance().GetController<game::IBattleSceneController>();
  const auto me = battle ? battle->MyPlayer() : nullptr;
  return me && me->Controller->IsInitialized();
}

bool IsOpen(std::string_view screen) { return std::ranges::count(OpenedScreens(), screen) > 0; }

struct Point {
  std::string_view name;
  bool (*isReached)(IGameModel& model);
  bool isBehindLobby = false;
};
constexpr Point Points[] = {
    {"loaded", [](IGameModel& model) { return model.GameInitializer().LoadingProgress() == 1; }},
    {"signed-in", [](IGameModel& model) { return !model.Player().Id().empty(); }},
    {"lobby", [](IGameModel&) { return IsInLobby(); }},
    {"battle", [](IGameModel&) { return IsInBattle(); }, /*isBehindLobby=*/true},
    {"result", [](IGameModel&) { return IsOpen("EndBattleScreen"); }, /*isBehindLobby=*/true},
    {"reward", [](IGameModel&) { return IsOpen("RewardScreen"); }, /*isBehindLobby=*/true},
};

// The way to these leads through a battle, or several.
constexpr std::string_view ScreensOfBattles[] = {"BattleScreen",     "PauseScreen",     "TableScoreController",
                                                 "PanelDeathScreen", "EndBattleScreen", "RewardScreen",
                                                 "LevelUpScreen"};

}  // namespace

bool IsInLobby() {
  const auto lobby = game::ControllersManager::Instance().GetController<game::ILobbySceneController>();
  const auto me = lobby ? lobby->MyPlayer() : nullptr;
  return me && me->LobbyController->IsInitialized();
}

bool IsBehindLobby(std::string_view name) {
  const auto point = std::ranges::find(Points, name, &Point::name);
  return point != std::end(Points) ? point->isBehindLobby : std::ranges::count(ScreensOfBattles, name) > 0;
}

std::function<bool()> FindPoint(std::string_view name) {
  if (const auto point = std::ranges::find(Points, name, &Point::name); point != std::end(Points)) {
    return [point] {
      const auto model = game::TheGame::ioc().getClass<IGameModel>();
      return model && point->isReached(*model);
    };
  }
  const auto screen = std::ranges::find(game::GuiMap, name, &game::GuiTemplate::type);
  if (screen == std::end(game::GuiMap)) return nullptr;
  return [screen] { return IsOpen(screen->type); };
}

std::string PointNames() {
  std::string names;
  for (const Point& point : Points) names += std::string(point.name) + ", ";
  return names + "or a screen, like LobbyScreen";
}

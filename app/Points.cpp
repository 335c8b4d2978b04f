#include "app/Points.h"

#include <algorithm>

#include "app/Journal.h"
#include "game/battle/IBattleSceneController.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/lobby/ILobbySceneController.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/player/IPlayerController.h"
#include "game/startup/IGameInitializer.h"

namespace {

using game::IGameModel;

bool IsOpen(std::string_view screen) { return std::ranges::count(OpenedScreens(), screen) > 0; }

struct Point {
  std::string_view name;
  bool (*isReached)(IGameModel& model);
  Place place = Place::Menus;
};
constexpr Point Points[] = {
    {"loaded", [](IGameModel& model) { return model.GameInitializer().LoadingProgress() == 1; }},
    {"signed-in", [](IGameModel& model) { return !model.Player().Id().empty(); }},
    {"lobby", [](IGameModel&) { return IsInLobby(); }},
    {"battle", [](IGameModel&) { return IsInBattle(); }, Place::Battle},
    {"result", [](IGameModel&) { return IsOpen("EndBattleScreen"); }, Place::BehindBattle},
    {"reward", [](IGameModel&) { return IsOpen("RewardScreen"); }, Place::BehindBattle},
};

// A screen that only battles have; all others are menus.
struct ScreenOfBattle {
  std::string_view name;
  Place place;
  std::optional<game::GameModeType> mode = {};
};
constexpr ScreenOfBattle ScreensOfBattles[] = {
    {"BattleScreen", Place::Battle},          {"PauseScreen", Place::Battle},
    {"TableScoreController", Place::Battle},  {"PanelDeathScreen", Place::Battle},
    {"EndBattleScreen", Place::BehindBattle}, {"RewardScreen", Place::BehindBattle},
    {"LevelUpScreen", Place::BehindBattle},   {"PathPanel", Place::Battle, game::GameModeType::BuildingPath},
};

}  // namespace

bool IsInLobby() {
  const auto lobby = game::FindController<game::ILobbySceneController>();
  const auto me = lobby ? lobby->MyPlayer() : nullptr;
  return me && me->LobbyController->IsInitialized();
}

bool IsInBattle() {
  const auto battle = game::FindController<game::IBattleSceneController>();
  const auto me = battle ? battle->MyPlayer() : nullptr;
  return me && me->Controller->IsInitialized();
}

Place PlaceOf(std::string_view name) {
  if (const auto point = std::ranges::find(Points, name, &Point::name); point != std::end(Points)) return point->place;
  const auto screen = std::ranges::find(ScreensOfBattles, name, &ScreenOfBattle::name);
  return screen == std::end(ScreensOfBattles) ? Place::Menus : screen->place;
}

std::optional<game::GameModeType> ModeOf(std::string_view name) {
  const auto screen = std::ranges::find(ScreensOfBattles, name, &ScreenOfBattle::name);
  return screen == std::end(ScreensOfBattles) ? std::nullopt : screen->mode;
}

std::function<bool()> FindPoint(std::string_view name) {
  if (const auto point = std::ranges::find(Points, name, &Point::name); point != std::end(Points)) {
    return [point] {
      const auto model = game::TheGame::ioc().getClass<IGameModel>();
      return model && point->isReached(*model);
    };
  }
  if (!engine::FindType(name)) return nullptr;
  return [screen = std::string(name)] { return IsOpen(screen); };
}

std::string PointNames() {
  std::string names;
  for (const Point& point : Points) names += std::string(point.name) + ", ";
  return names + "or a screen, like LobbyScreen";
}

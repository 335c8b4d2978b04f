// All screens from their files, in every language, on wide, usual and nearly square displays.
#include <gtest/gtest.h>

#include <sstream>

#include "engine/assets/Asset.h"
#include "engine/testing/TestScene.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiPicture.h"
#include "engine/ui/Widgets.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/gui/GuiController.h"
#include "game/lobby/LobbyFooter.h"
#include "game/lobby/LobbyScreen.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "tests/TestGame.h"

namespace game {
namespace {

TEST(Screens, HaveRoomForAllTheirTexts) {
  const TestScene scene("[]", "build/content");
  Locale::Load("en", "en");
  for (const LocaleInfo& language : std::vector(Locale::Supported())) {
    Locale::Load(language.Shortcut, "en");
    EXPECT_EQ(DrawUiPictures("all", {.saves = false}), 0) << "the lines above tell where, in " << language.Name;
  }
}

// Opens a view in the midst of a long frame. Fails if the view is drawn before it has started: it would show the sample
// texts of its file.
Ref<GuiControllerBase> ShowLate(const std::string& type) {
  struct : Tracked {
    Ref<GuiControllerBase> view;
  } opened;
  Engine::Current().At(Phase::Animate) += {&opened, [&] { opened.view = Gui().Show(type); }};
  Engine::Current().Step(0.5);
  for (const Ref<const engine::Text>& text : engine::DrawnTexts()) {
    if (opened.view && text->Object().IsAtOrBelow(opened.view->Object()))
      ADD_FAILURE() << type << " shows \"" << text->text << "\" before it has started";
  }
  return opened.view;
}

// The view's buttons that lie under the lobby's bar, where nobody can press them.
std::string ButtonsUnderTheBar(const GuiControllerBase& view) {
  // The bar itself, and views that the game opens while the bar, or the part that would cover them, is hidden.
  constexpr std::string_view Free[] = {"LobbyFooter",       "BattleScreen",        "PanelDeathScreen",
                                       "NewSettingsScreen", "WeaponUpgradeScreen", "ButtonConfiguratorScreen"};
  if (std::ranges::count(Free, NameOf(view))) return "";
  const SceneObject& bar = Gui().TryGet<LobbyFooter>()->Object();
  std::string names;
  for (const Ref<engine::Button>& button : view.Object().FindAllInChildren<engine::Button>()) {
    const std::vector<UiHit> hits = PointerModule::Current().HitsAt(MiddleOf(button->Object()));
    if (!hits.empty() && hits[0].object->IsAtOrBelow(bar)) names += button->Object().name + " ";
  }
  return names;
}

// Each view opens by its class's name in the lobby, before anybody has filled it.
TEST(Views, OpenClearOfTheBarAndCloseAgain) {
  TestGame game;
  game.StartWithServers();
  ASSERT_TRUE(game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby) && Scenes::Find<LobbyScreen>(); }));
  game.scene.Run(1);
  game.watcher.LookAway();
  std::vector<Ref<GuiControllerBase>> templates = Resources::LoadAll<GuiControllerBase>("Gui/Screens");
  std::ranges::copy(Resources::LoadAll<GuiControllerBase>("Gui/Dialogs"), std::back_inserter(templates));
  for (const Ref<GuiControllerBase>& original : templates) {
    const std::string& type = NameOf(*original);
    Gui().TryGetOrCreate<LobbyFooter>(DisplayMode::Persistent);  // some views have closed it
    game.scene.Log();
    const Ref<GuiControllerBase> view = ShowLate(type);
    if (!view) {
      ADD_FAILURE() << type << " doesn't open";
      continue;
    }
    game.scene.Run(1);
    if (view) EXPECT_EQ(ButtonsUnderTheBar(*view), "") << type << " has them; LobbyFooter.ui says where the bar is";
    if (view) view->Close();
    game.scene.Run(2);
    EXPECT_FALSE(view) << type << " stays";
    EXPECT_EQ(game.scene.Errors(), "") << type;
  }
}

struct Display {
  int width, height, notch;
  const char* language;
};
struct Menus : testing::TestWithParam<Display> {};

// Somebody tries all menus with a finger, one after the other. TestGame's watcher looks for faults.
TEST_P(Menus, CanBeReadAndPressed) {
  constexpr const char* Ways[] = {
      "profile/buttonAvatar page/avatar choice/ok _backButton",
      "profile/name frame/close",
      "aside/pass _backButton",
      "buttonSettings controlsTab graphicsTab soundTab socialTab _backButton",
      "_resourcesView/soft _resourcesView/soft",
      "_lobbyView/market offersTab resourcesTab skinsTab weaponsTab _backButton",
      // This way also leads through the announcement of a new level.
      "menu/wardrobe bodyPartsTogglers2 _backButton buttons/arsenal _backButton _backButton",
      "menu/abilities _backButton",
      "menu/weapons _backButton",
      "_battleButton _weaponSlotsViews1 _backButton _backButton",
      // While a battle is looked for.
      "_battleButton _battleButton _backButton buttonSettings _backButton profile/buttonAvatar _backButton",
      "_lobbyView/market _backButton menu/weapons _backButton pendingStopButton",
  };
  const auto& [width, height, notch, language] = GetParam();
  TestGame game;
  Device& device = Device::Current();
  device.screenWidth = width;
  device.screenHeight = height;
  device.safeArea = {{notch, 0}, {width - 2 * notch, height}};
  device.language = language;
  game.StartWithServers({.account = "regular", .countdown = 60});
  ASSERT_TRUE(game.scene.RunUntil([] { return bool(Scenes::Find<LobbyScreen>()); }, 60));
  game.scene.Run(2);
  // The player's last battle has brought a new level, and the game was closed before that was announced.
  PlayerPrefsWrapper::SetInt("ToldLevel_" + Profile().Id(), Profile().PlayerDynamicInfo().Level - 1);
  for (const char* way : Ways) {
    std::istringstream taps(way);
    for (std::string tap; taps >> tap; game.scene.Run(1.5)) EXPECT_EQ(TapOn(tap), "") << way;
  }
}

INSTANTIATE_TEST_SUITE_P(On, Menus,
                         testing::Values(Display{1024, 768, 0, "Russian"}, Display{1560, 720, 88, "English"},
                                         Display{2560, 1080, 0, "Russian"}),
                         [](const auto& info) { return info.param.language + std::to_string(info.param.width); });

}  // namespace
}  // namespace game

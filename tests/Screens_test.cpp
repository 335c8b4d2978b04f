// All screens from their files, in every language, on wide, usual and nearly square displays.
#include <gtest/gtest.h>

#include "engine/assets/Asset.h"
#include "engine/testing/TestScene.h"
#include "engine/ui/UiPicture.h"
#include "game/data/texts/Locale.h"
#include "game/gui/GuiController.h"
#include "game/lobby/LobbyScreen.h"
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

// Each by its class's name in the lobby, as it opens before anybody has filled it.
TEST(Views, CloseAgain) {
  TestGame game;
  game.StartWithServers();
  ASSERT_TRUE(game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby) && Scenes::Find<LobbyScreen>(); }));
  game.scene.Run(1);
  IGuiManager& gui = *TheGame::ioc().getClass<IGuiManager>();
  std::vector<Ref<GuiControllerBase>> templates = Resources::LoadAll<GuiControllerBase>("Gui/Screens");
  std::ranges::copy(Resources::LoadAll<GuiControllerBase>("Gui/Dialogs"), std::back_inserter(templates));
  for (const Ref<GuiControllerBase>& original : templates) {
    const std::string& type = NameOf(*original);
    game.scene.Log();
    const Ref<GuiControllerBase> view = gui.Show(type);
    if (!view) {
      ADD_FAILURE() << type << " doesn't open";
      continue;
    }
    game.scene.Run(1);
    if (view) view->Close();
    game.scene.Run(2);
    EXPECT_FALSE(view) << type << " stays";
    EXPECT_EQ(game.scene.Errors(), "") << type;
  }
}

}  // namespace
}  // namespace game

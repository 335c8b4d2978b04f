// All screens from their files, in every language, on wide, usual and nearly square displays.
#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/testing/TestScene.h"
#include "engine/ui/UiPicture.h"
#include "game/data/texts/Locale.h"
#include "game/gui/GuiController.h"
#include "game/gui/GuiMap.h"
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

// Each in the lobby, as it opens before anybody has filled it.
TEST(Views, CloseAgain) {
  TestGame game;
  game.StartWithServers();
  ASSERT_TRUE(game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby) && Scenes::Find<LobbyScreen>(); }));
  game.scene.Run(1);
  IGuiManager& gui = *TheGame::ioc().getClass<IGuiManager>();
  for (const GuiTemplate& row : GuiMap) {
    if (!FindType(row.type)) continue;
    game.scene.Log();
    const Ref<GuiControllerBase> view = gui.Show(row.type, DisplayMode::DialogAddFront);
    if (!view) {
      ADD_FAILURE() << row.type << " doesn't open";
      continue;
    }
    game.scene.Run(1);
    if (view) view->Close();
    game.scene.Run(2);
    EXPECT_FALSE(view && !view->DontDestroyWhenClose()) << row.type << " stays";
    EXPECT_EQ(game.scene.Errors(), "") << row.type;
  }
}

}  // namespace
}  // namespace game

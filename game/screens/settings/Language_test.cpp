#include <cctype>

#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/data/ModeData.h"
#include "game/gui/Presenters.h"
#include "game/lobby/LobbyFooter.h"
#include "game/screens/TestLobby.h"

namespace game {
namespace {

bool HasEnglishWord(std::string_view text) {
  int letters = 0;
  for (const unsigned char letter : text) {
    letters = letter < 128 && std::isalpha(letter) ? letters + 1 : 0;
    if (letters == 3) return true;
  }
  return false;
}

std::string EnglishTexts() {
  std::string found;
  for (const Ref<Text>& text : Scenes::FindAll<Text>()) {
    if (HasEnglishWord(text->text) && text->text != "Ann" && text->text != "English") found += text->text + "\n";
  }
  return found;
}

TEST_F(LobbyTest, AnotherLanguageChangesEveryTextAtOnce) {
  Tap("buttonSettings");
  Tap("language/ru");
  EXPECT_TRUE(scene.RunUntil([] { return Scenes::Find<LobbyScreen>() && Scenes::Find<LobbyPlayerController>(); }, 60));
  scene.Run(2);
  EXPECT_EQ(EnglishTexts(), "");
  for (const char* screen : {"market", "pass", "abilities"}) {  // they also show texts from the server
    Tap(screen);
    EXPECT_EQ(EnglishTexts(), "") << screen;
    Gui().OnAndroidBackButtonPressed();
    scene.Run(2);
  }
}

// A change of the language would end the battle.
TEST_F(LobbyTest, NobodyChangesItWhileABattleIsAboutToBegin) {
  Matches().TryStart();
  ASSERT_TRUE(scene.RunUntil([] { return Matches().Matching(); }));
  ShowSettings();
  scene.Frames(2);
  EXPECT_TRUE(Scenes::FindNamed("onlyInLobby"));
}

TEST_F(LobbyTest, NobodyChangesItInABattle) {
  Matches().TryStartCustom(FindScene(GameModeType::Deathmatch), "Deathmatch", /*enableBot=*/false);
  ASSERT_TRUE(scene.RunUntil([&] { return game.Connection().CurrentRoomType() == RoomType::Game; }, 60));
  ShowSettings();
  scene.Run(1);
  EXPECT_FALSE(Scenes::FindNamed("ru")->Find<Toggle>()->IsInteractable());
  EXPECT_TRUE(Scenes::FindNamed("onlyInLobby")) << "one reads why";
  EXPECT_TRUE(Scenes::FindNamed("support")->Find<Button>()->IsInteractable());
  Gui().OnAndroidBackButtonPressed();
  scene.Run(1);
  EXPECT_FALSE(Gui().TryGet<LobbyFooter>()) << "a battle has no such bar";
}

}  // namespace
}  // namespace game

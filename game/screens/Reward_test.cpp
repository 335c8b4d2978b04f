#include <gmock/gmock.h>

#include "engine/input/Input.h"
#include "engine/ui/TestButtons.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/battle/BattleFinishedData.h"
#include "game/battle/EndBattleScene.h"
#include "game/data/IconContainers.h"
#include "game/data/abilities/IAbilitiesData.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/lobby/LobbyFooter.h"
#include "game/lobby/PlayerResourcesView.h"
#include "game/screens/LevelUpScreen.h"
#include "game/screens/RewardScreen.h"
#include "game/screens/TestLobby.h"
#include "game/startup/LoadingScene.h"

namespace game {
namespace {

TEST_F(LobbyTest, AMarketOverTheRewardTellsWhatOneHas) {
  const auto money = [] {
    const SceneObject& bar = Gui().TryGet<LobbyFooter>()->ResourcesView()->Object();
    const auto told = [&](const char* coin) { return bar.FindChild(coin)->FindInChildren<Text>()->text; };
    return told("soft") + " " + told("hard");
  };
  Json profile = (*ParseJson(*ReadFile("build/content/meta/accounts.json")))["player"];
  profile["m"]["e"] = 7000;
  ASSERT_TRUE(Profile().Restore(profile.dump()));
  auto result = std::make_unique<BattleFinishedData>();
  result->MatchReward = MatchReward{.StandardReward = {.Soft = 600, .Hard = 95}};
  EndBattleScene::SetData(std::move(result));
  Gui().Show<RewardScreen>();
  scene.Run(1);
  EXPECT_EQ(money(), "0 5") << "without what is about to be collected";
  EXPECT_EQ(Scenes::FindNamed("_rightXpText")->Find<Text>()->text, "6000") << "there is no level beyond";
  EXPECT_FALSE(Scenes::FindNamed("_leftPanel")) << "without a bonus";
  EXPECT_EQ(RectOf(*Scenes::FindNamed("_mainPanel"))->AnchoredPosition().x, 0) << "the rest stands in the middle";
  for (const char* step : {"_resourcesView/more", "_item/buy", "_okButton"}) Tap(step);
  EXPECT_EQ(money(), "1000 90");
  for (const char* step : {"_backButton", "again"}) Tap(step);
  scene.Run(1);
  EXPECT_EQ(money(), "400 0") << "nobody has less than none, whatever he has spent since";
}

TEST_F(LobbyTest, ARewardIsToldAsTheBattleEnded) {
  auto result = std::make_unique<BattleFinishedData>();
  result->AllPlayers = {{}, {.Place = 2, .IsLocalPlayer = true}};
  result->Result = BattleFinishedData::MatchResult::Fail;
  result->MatchReward = MatchReward{.StandardReward = {.HardExp = 30, .Soft = 70},
                                    .PremiumReward = {.HardExp = 60, .Soft = 140, .Hard = 5},
                                    .t = 1,
                                    .skin = {.sk_avatar = {3}, .sk_body = {2}, .sk_head = {2}, .sk_items = {3}},
                                    .FirstPlaceBonus = 20,
                                    .TeamWinBonus = 30,
                                    .TotalPoints = 120};
  result->MatchReward->skin.sk_wpns = {3};
  EndBattleScene::SetData(std::move(result));
  Json profile = (*ParseJson(*ReadFile("build/content/meta/accounts.json")))["player"];
  profile["m"]["e"] = 80;
  ASSERT_TRUE(Profile().Restore(profile.dump()));
  Gui().Show<RewardScreen>();
  scene.Run(0.5);
  const auto filled = [] { return RectOf(*Scenes::FindNamed("_xpBarFill"))->Size().x; };
  const float before = filled();
  scene.Run(2.5);
  EXPECT_GT(filled(), before) << "one has come further";
  std::string told;
  for (const char* name :
       {"_currentScreenName", "_pointsEarnedText", "_softRewardText", "_hardRewardText", "_xpGainedText",
        "_firstPlaceScoreText", "_teamWinScoreText", "_leftXpText", "_rightXpText"}) {
    const Ref<SceneObject> text = Scenes::FindNamed(name);
    told += (text ? text->Find<Text>()->text : "-") + ", ";
  }
  EXPECT_EQ(told, "Defeat · Place 2 of 2, 120, 140, 5, +60, +20, +30, 0, 100, ") << "who has premium gets its reward";
  EXPECT_EQ(Scenes::FindNamed("_rewardsParent")->Children().size(), 7u) << "coins, gems, a picture, clothes and paint";
  const auto icon = [](const char* look) { return Resources::Load<Sprite>(std::string("Icons/Looks/") + look); };
  std::vector<Ref<Sprite>> clothes;
  Color paint;
  for (const Ref<Image>& image : Scenes::FindNamed("_rewardsParent")->FindAllInChildren<Image>()) {
    if (image->Object().name == "_characterSkinRewardImage") clothes.push_back(image->sprite);
    if (image->Object().name == "_weaponSkinRewardImage") paint = image->color;
  }
  EXPECT_EQ(clothes, (std::vector{icon("Body2"), icon("Head2"), icon("Helmet3")})) << "as they look";
  EXPECT_TRUE(paint.g > paint.r && paint.g > paint.b) << "moss is green";
  EXPECT_EQ(Scenes::FindNamed("_nextLevelExtraImage")->Find<Image>()->sprite,
            Resources::Load<LevelIconsContainer>("Data/LevelIconsContainer")->GetLevelSprite(2));
  Tap("again"), scene.Run(2);
  EXPECT_EQ(Seen() + Heard(), "RewardScreen ") << "one may look at it once more";
  Tap("take"), scene.Run(2);
  EXPECT_TRUE(ButtonsToPress().contains("_battleButton")) << "the next battle is one press away";
  Gui().Show<RewardScreen>();
  scene.Run(11);
  EXPECT_EQ(Seen() + Heard(), "InventoryStartScreen ") << "nobody waits for ever for one that doesn't come";
}

// RewardScreen opens in the lobby if the connection was lost before the player could read it.
TEST_F(LobbyTest, ARewardThatIsReadInTheLobbyLeavesItAsItWas) {
  const std::set<std::string> buttons = ButtonsToPress();
  auto result = std::make_unique<BattleFinishedData>();
  result->MatchReward = MatchReward{.StandardReward = {.Soft = 600}};
  EndBattleScene::SetData(std::move(result));
  Gui().Show<RewardScreen>();
  scene.Run(2);
  for (const bool isDown : {true, false}) Input::Current().Press(KeyCode::Escape, isDown), scene.Run(1);
  EXPECT_EQ(Seen() + Heard(), "");
  EXPECT_EQ(ButtonsToPress(), buttons);
}

TEST_F(LobbyTest, ANewDivisionTellsWhatOneIsNow) {
  Json profile = (*ParseJson(*ReadFile("build/content/meta/accounts.json")))["player"];
  profile["di"].update({{"level", 4}, {"tier", 4}, {"health", 1090}, {"armor", 260}});
  ASSERT_TRUE(Profile().Restore(profile.dump()));
  Gui().Show<LevelUpScreen>();
  scene.Run(1);
  const SceneObject& news =
      *Gui().TryGet<LevelUpScreen>()->Object().FindChild("stage/hero/emblem/children/_divisionGroup");
  std::string told;
  for (const Ref<Text>& text : news.FindAllInChildren<Text>()) told += text->text + " ";
  EXPECT_EQ(told, "Flame, iv 1090 260 ");
}

struct RegularLobbyTest : LobbyTest {
  RegularLobbyTest() : LobbyTest("regular") {}
};

TEST_F(RegularLobbyTest, TwoLevelsOfOneBattleTellWhatBothHaveOpened) {
  PlayerPrefsWrapper::SetInt("ToldLevel_" + Profile().Id(), 1);
  Gui().Show<LevelUpScreen>();
  scene.Run(1);
  std::set<std::string> abilities;
  for (const Ref<Text>& text : Scenes::FindAll<Text>())
    if (text->Object().name == "_abilityName") abilities.insert(text->text);
  std::set<std::string> opened;
  for (const Ref<ActiveAbility>& ability : TheGame::ioc().getClass<IAbilitiesData>()->AllActiveAbilities())
    if (ability->Level == 2 || ability->Level == 3) opened.insert(Locale::TryGet(ability->displayName));
  EXPECT_EQ(abilities, opened);
}

TEST_F(RegularLobbyTest, ALevelThatNoRewardHasToldIsToldHere) {
  const std::set<std::string> buttons = ButtonsToPress();
  for (const auto leave : {&LevelUpScreen::OnArsenalPressed, &LevelUpScreen::OnContinuePressed}) {
    game.Connection().StartJoinLobbyRoom();
    ASSERT_TRUE(scene.RunUntil([] { return Scenes::Active().name == LoadingScene::Name; }));
    PlayerPrefsWrapper::SetInt("ToldLevel_" + Profile().Id(), Profile().PlayerDynamicInfo().Level - 1);
    ASSERT_TRUE(scene.RunUntil([] { return bool(Gui().TryGet<LevelUpScreen>()); }, 20)) << scene.Log();
    scene.Run(1);
    const std::set<std::string> said{"_levelNameText", "_weaponMissing", "_weaponPrice", "_abilityName"};
    std::string news;
    for (const Ref<Text>& text : Scenes::FindAll<Text>())
      if (said.contains(text->Object().name)) news += text->text + ", ";
    for (const char* each : {"Spark, iii, ", "First, for 60 coins:\nRanger, Damage 1, 900, ", "Healing grenade, "})
      EXPECT_THAT(news, testing::HasSubstr(each)) << "a gun and an ability, which one may have from now on";
    (Gui().TryGet<LevelUpScreen>().Get()->*leave)();
    scene.Run(2);
    for (int screens = 2; Seen() != "" && screens > 0; --screens) {  // the arsenal, and InventoryStartScreen behind it
      Input::Current().Press(KeyCode::Escape, true);
      scene.Run(0.1);
      Input::Current().Press(KeyCode::Escape, false);
      scene.Run(2);
    }
    EXPECT_EQ(ButtonsToPress(), buttons);
  }
  EXPECT_TRUE(game.IsIn(RoomType::Lobby));
  EXPECT_EQ(Seen(), "") << "once";
  EXPECT_EQ(scene.Errors(), "");
}

}  // namespace
}  // namespace game

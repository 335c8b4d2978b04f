// What one sees of a battle that is over.
#include <gtest/gtest.h>

#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/battle/EndBattleScene.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

TEST(Ending, ShowsOurTeamAndTheirs) {
  TestBattle battle;
  const auto read = [](const char* name) {
    std::string texts;
    for (const Ref<Text>& text : Scenes::FindNamed(name)->FindAllInChildren<Text>())
      if (text->Object().FindInParents<CanvasGroup>()->Alpha() > 0) texts += text->text + " ";
    return texts;
  };
  for (const bool isBlue : {true, false}) {
    auto result = std::make_unique<BattleFinishedData>();
    result->Mode = GameModeType::TeamDeathmatch;
    result->isLocalTeamBlue = isBlue;
    for (const char* name : {"Ann", "Bob", "Eve"}) {
      const bool isFirst = result->AllPlayers.empty(), isRed = name == std::string("Eve");
      result->AllPlayers.push_back(
          {.Name = name,
           .Scores = {{ScoreType::Points, 20}, {ScoreType::Kills, 2}, {ScoreType::Assists, 0}, {ScoreType::Deaths, 1}},
           .Team = isRed ? Team::red : Team::blue,
           .IsLocalPlayer = isBlue ? isFirst : isRed,
           .IsPlayer = true});
    }
    result->Judge(/*blue=*/40, /*red=*/10);
    EndBattleScene::SetData(std::move(result));
    const Ref<SceneObject> scene = SceneObject::Copy(*Resources::Load<SceneObject>("Gui/Winners"));
    battle.scene.Run(8);
    Scenes::FindNamed("intro")->Find<Button>()->clicked.Raise();
    battle.scene.Run(4);
    const auto winners = EndBattleScene::LastBattleFinishedData()->PotentialPlayersToShow();
    EXPECT_EQ(winners.size(), 2u) << "Ann and Bob";
    std::string marked;
    for (const Ref<Image>& mark : scene->FindAllInChildren<Image>())
      if (mark->IsEnabled() && mark->Object().name == "own")
        marked += mark->Object().Parent()->FindChild("NickName")->Find<Text>()->text;
    EXPECT_EQ(marked, isBlue ? "Ann" : "Eve");
    EXPECT_EQ(read("friendRows"), isBlue ? "Ann 20 Bob 20 " : "Eve 20 ");
    EXPECT_EQ(read("enemyRows"), isBlue ? "Eve 20 " : "Ann 20 Bob 20 ");
    EXPECT_EQ(read("friendScore"), isBlue ? "40 " : "10 ");
    EXPECT_EQ(read("enemyScore"), isBlue ? "10 " : "40 ");
    scene->DestroyNow();
  }
}

}  // namespace
}  // namespace game

#include <gmock/gmock.h>

#include <set>

#include "game/battle/score/IKillsController.h"
#include "game/battle/score/IPointsController.h"
#include "game/hud/TestHud.h"
#include "game/hud/death/PanelDeathScreen.h"
#include "game/hud/score/TableScoreController.h"
#include "tests/Signs.h"

namespace game {
namespace {

TEST_F(HudTest, KnowsOursFromTheirs) {
  battle.hub.AddTeamScore(Team::blue, 10);
  for (const auto& [more, leader] : {std::pair(15, "_enemyWin"), {-10, "_friendWin"}}) {
    battle.hub.AddTeamScore(Team::red, more);
    for (const char* glow : {"_friendWin", "_enemyWin"})
      EXPECT_EQ(IsSeen(*Scenes::FindNamed(glow)->FindInChildren<Graphic>()), glow == std::string(leader));
  }
  EXPECT_EQ(ReadAll(screen->Object(), "friendScoreLabel"), "10 ");
  EXPECT_EQ(ReadAll(screen->Object(), "enemyScoreLabel"), "5 ");
  for (const auto& [bar, share] : {std::pair("friendScoreFill", 0.5f), {"enemyScoreFill", 0.25f}})
    EXPECT_EQ(Scenes::FindNamed(bar)->Find<Image>()->FillAmount(), share) << "of what ends the battle";

  StatPlayer& bobs = battle.mate->PointsController()->StatInfo();
  bobs.points = 10;
  bobs.kills = 3;
  bobs.assists = 2;
  bobs.deaths = 1;
  battle.opponent->PointsController()->StatInfo().points = 30;
  for (const auto& [player, ping] : {std::pair(battle.mate, 20), {battle.me, 120}, {battle.opponent, 400}})
    player->PointsController()->StatInfo().ping = static_cast<std::int16_t>(ping);
  Key('\t', true);
  battle.scene.Frames(2);
  EXPECT_EQ(ReadAll(Gui().TryGet<TableScoreController>()->Object(), "nickName"), "Bob Ann Eve ");
  EXPECT_EQ(battle.Faces(Gui().TryGet<TableScoreController>()->Object()), "Bob Ann Eve ");
  EXPECT_EQ(Scenes::FindNamed("dmTable")->Find<CanvasGroup>()->Alpha(), 0) << "of who fights for himself";
  for (const auto& [column, text] :
       {std::pair("score", "10 0 30 "), {"kills", "3 0 0 "}, {"assists", "2 0 0 "}, {"deaths", "1 0 0 "}})
    EXPECT_EQ(ReadAll(Gui().TryGet<TableScoreController>()->Object(), column), text) << column;
  std::string bars;
  for (const Ref<Image>& bar : Gui().TryGet<TableScoreController>()->Object().FindAllInChildren<Image>())
    if (bar->Object().Parent()->name == "pingView" && IsSeen(*bar)) bars += bar->color.a == 1 ? '|' : '.';
  EXPECT_EQ(bars, "|||||.|..") << "three tell how good each one's connection is";
  EXPECT_EQ(ReadAll(*Scenes::FindNamed("_myInfoBar")->Parent(), "nickName"), "Ann ");
  battle.hub.RemovePlayer(*battle.mate->model);
  battle.hub.PlayerInfoChanged.Raise();
  EXPECT_EQ(ReadAll(Gui().TryGet<TableScoreController>()->Object(), "nickName"), "Ann Eve ") << "he has left";

  battle.mate->avatar = 6;
  battle.mate->AvatarUpdated.Raise();
  const Ref<Sprite> face = Resources::Load<AvatarContainer>("Data/AvatarContainer")->At(6);
  EXPECT_TRUE(std::ranges::any_of(Over("Bob").FindAllInChildren<Image>(Which::All),
                                  [&](const auto& image) { return image->sprite == face; }));

  battle.opponent->health.hp = 250;
  battle.opponent->PlayerHealthUpdated.Raise(true);
  EXPECT_EQ(FillOf(Over("Eve"), "info/hpBar/m_ActualFill"), 0.25f);
  EXPECT_EQ(FillOf(Over("Eve"), "info/armorBar/m_ActualFill"), 1);
  for (const Ref<EnemyInfoController>& info : Scenes::FindAll<EnemyInfoController>()) {
    const SceneObject& over = info->Object();
    const auto name = over.FindChild("info/labelName")->Find<Text>();
    const bool isTheirs = name->text == "Eve";
    EXPECT_EQ(IsRed(name->color), isTheirs);
    EXPECT_EQ(IsRed(over.FindChild("info/hpBar/m_ActualFill")->Find<Image>()->color), isTheirs);
  }
}

TEST_F(HudTest, LeadsToScoreAndMenuUntilOneDies) {
  const auto tap = [&](const std::string& button) {
    Input::Current().Tap(MiddleOf(*screen->Object().FindChild("_screenCanvas/edges/" + button)));
    battle.scene.Run(0.6);
  };
  const auto escape = [&] {
    for (const bool down : {true, false}) Input::Current().Press(KeyCode::Escape, down), battle.scene.Run(0.6);
  };
  tap("top/openTable");
  EXPECT_TRUE(Gui().TryGet<TableScoreController>());
  escape();
  EXPECT_FALSE(Gui().ModalWindowOpened());
  tap("pause");
  EXPECT_EQ(Gui().LastOpenedGui(), "PauseScreen");
  escape();
  EXPECT_FALSE(Gui().ModalWindowOpened());
  escape();
  EXPECT_TRUE(Gui().ModalWindowOpened()) << "the same menu";
  Die();
  battle.scene.Run(1);
  EXPECT_FALSE(Gui().ModalWindowOpened()) << "it would be another life's";
}

TEST_F(HudTest, TheTableGoesWithTheScreenOfABattleThatEnds) {
  IGuiManager& gui = *TheGame::ioc().getClass<IGuiManager>();
  Key('\t', true);
  battle.scene.Frames(2);
  EXPECT_TRUE(gui.TryGet<TableScoreController>());
  screen->CloseImmediate();
  Key('\t', false);
  battle.scene.Run(1);
  EXPECT_FALSE(gui.TryGet<TableScoreController>());
}

TEST_F(HudTest, AMenuHasTabForItselfButTheDeadSeeTheScore) {
  const auto isMarked = [] { return bool(Scenes::FindNamed("KeyMark")); };
  const auto showsTable = [&] {
    battle.scene.Run(1);
    Key('\t', true);
    battle.scene.Run(1);
    const bool isShown = bool(Gui().TryGet<TableScoreController>());
    EXPECT_FALSE(isMarked()) << "it would shine through the table";
    Key('\t', false);
    battle.scene.Run(1);
    EXPECT_TRUE(isMarked()) << "keys alone can press it";
    return isShown;
  };
  Gui().Show<PanelDeathScreen>(DisplayMode::DialogHideScreen)->Init(*battle.me, {.KillerName = "Eve", .Seconds = 9});
  EXPECT_TRUE(showsTable());
  Gui().Show("PauseScreen");
  EXPECT_FALSE(showsTable());
}

TEST_F(HudTest, TheDeadSeeInTheScoreWhoDidItUntilTheirNextLife) {
  ControllersManager::Instance().AddController(battle.me);
  const auto death = Gui().Show<PanelDeathScreen>(DisplayMode::DialogHideScreen);
  death->Init(*battle.me, {.Killer = battle.opponent, .KillerName = "Eve", .Seconds = 9});
  const SceneObject& button = *Scenes::FindNamed("_scoreButton");
  const Vec2 place = MiddleOf(button);
  for (int press = 0; press < 3; ++press) {
    if (press == 2) EXPECT_EQ(MiddleOf(button), place) << "where one has found it";
    death->OnScorePressed();
    battle.scene.Run(1);
  }
  battle.mate->model->Team = battle.opponent->model->Team;
  battle.opponent->PointsController()->StatInfo().points = 30;
  battle.hub.PlayerInfoChanged.Raise();
  EXPECT_EQ(ReadAll(*Scenes::FindNamed("_killerInfoBar")->Parent(), "nickName"), "Eve ");
  battle.hub.RemovePlayer(*battle.opponent->model);
  battle.hub.PlayerInfoChanged.Raise();
  EXPECT_FALSE(Scenes::FindNamed("_killerInfoBar")) << "Bob, who moves up when she leaves, hasn't done it";
  battle.me->LocalPlayerRespawned.Raise(*battle.me);
  battle.scene.Run(1);
  EXPECT_FALSE(Gui().TryGet<TableScoreController>());
}

TEST_F(HudTest, TellsEverythingThatAKillWasWorth) {
  const std::vector<ComboInfo>& all = battle.hub.GetComboInfo().combos;
  battle.me->KillsController()->ComboInfoCalculated.Raise({all[0], all[1], all[2]});
  std::set<std::string> told;
  const Text& words = *Scenes::FindNamed("labelInfoAction")->Find<Text>();
  for (int frame = 0; frame < 8 * 60; ++frame, battle.scene.Frames()) told.insert(words.text);
  EXPECT_EQ(told.size(), 4u) << "besides what stood there";

  const ComboInfo &grenade = *battle.hub.GetComboInfo().GetInfoCombo(ComboType::GrenadeKill),
                  &help = *battle.hub.GetComboInfo().GetInfoCombo(ComboType::Assist);
  for (const ComboInfo& deed : {grenade, help}) {
    for (int times = 0; times < 2; ++times) battle.me->KillsController()->ComboInfoCalculated.Raise({deed});
    battle.scene.Run(1);
    const bool isKill = deed.trigger == ComboType::GrenadeKill;
    EXPECT_EQ(Scenes::FindNamed("_skullImage")->Find<Image>()->IsEnabled(), isKill) << "who helps kills nobody";
    const int points = deed.addedPoints * (isKill ? 2 : 1);  // the grenade has killed two players
    EXPECT_THAT(words.text, testing::HasSubstr("+ " + std::to_string(points)));
    EXPECT_EQ(words.text.ends_with(" x2"), isKill);
    battle.scene.Run(8);
  }
}

struct HudOfEachForHimself : HudTest {
  HudOfEachForHimself() : HudTest(/*hasTouchScreen=*/true, GameModeType::Deathmatch) {}
};

TEST_F(HudOfEachForHimself, ShowsWhoLeadsAndOneself) {
  for (const auto& [player, points, place] :
       {std::tuple(battle.opponent, 15, 1), {battle.mate, 10, 2}, {battle.me, 5, 3}}) {
    player->PointsController()->StatInfo().points = static_cast<std::int16_t>(points);
    player->PointsController()->StatInfo().position = static_cast<std::uint8_t>(place);
  }
  battle.hub.PlayerInfoChanged.Raise();
  const SceneObject& scores = *screen->Object().FindChild("_screenCanvas/edges/top/alone");
  EXPECT_EQ(ReadAll(scores, "labelPos"), "1 3 ");
  EXPECT_EQ(ReadAll(scores, "labelName"), "Eve Ann ");
  EXPECT_EQ(ReadAll(scores, "labelScore"), "15 5 ");
  EXPECT_EQ(Scenes::FindNamed("fillScoreSprite")->Find<Image>()->FillAmount(), 0.75f) << "of 20";
  std::vector<float> blue;  // how blue each row is: only the local player's is
  for (const Ref<Image>& back : scores.FindAllInChildren<Image>())
    if (back->Object().name == "spriteMainSprite") blue.push_back(back->color.b);
  EXPECT_THAT(blue, testing::ElementsAre(testing::Lt(0.2f), testing::Gt(0.2f)));
  battle.me->PointsController()->StatInfo().points = 19;
  battle.hub.PlayerInfoChanged.Raise();
  EXPECT_EQ(ReadAll(scores, "labelName"), "Ann Eve ") << "who leads sees who follows";
}

TEST_F(HudOfEachForHimself, LooksAsBeforeWhileTheyScore) {
  Signs::TakeScreen(1024, 768);
  battle.scene.Run(0.3);
  Signs signs;
  signs.Look("it begins");
  const auto score = [&](const Ref<TestPlayer>& player, int points) {
    StatPlayer& row = player->PointsController()->StatInfo();
    row.points = static_cast<std::int16_t>(points);
    row.kills = static_cast<std::uint8_t>(points / 5);
    for (int place = 0; const Ref<StatPlayer>& each : battle.hub.PlayersStats())
      each->position = static_cast<std::uint8_t>(++place);
    battle.hub.PlayerInfoChanged.Raise();
    battle.scene.Run(0.3);
    signs.Look(player->NickName() + " has " + std::to_string(points));
  };
  score(battle.opponent, 10);
  score(battle.me, 15);
  Key('\t', true);
  score(battle.mate, 20);
  signs.ExpectStored("tests/signs/alone.txt");
}

}  // namespace
}  // namespace game

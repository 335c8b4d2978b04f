// What a player sees once a battle is over.
#include <gtest/gtest.h>

#include <set>

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widgets.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/EndBattleScene.h"
#include "game/battle/ending/EndBattleScreen.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "tests/Signs.h"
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
      const int place = static_cast<int>(result->AllPlayers.size()) + 1;
      const bool isFirst = place == 1, isRed = name == std::string("Eve");
      const bool isBot = name == std::string("Bob");  // a bot that this client runs
      result->AllPlayers.push_back({.Name = name,
                                    .Scores = {{ScoreType::Points, 20},
                                               {ScoreType::Kills, isBlue ? 9 - place : 0},
                                               {ScoreType::Assists, place},
                                               {ScoreType::Deaths, place}},
                                    .Team = isRed ? Team::red : Team::blue,
                                    .IsLocalPlayer = isBot || (isBlue ? isFirst : isRed),
                                    .IsPlayer = !isBot,
                                    .AvatarIndex = place + 1});
    }
    result->Judge(/*blue=*/40, /*red=*/10);
    EXPECT_EQ(EnumName(result->Result), isBlue ? "Win" : "Fail");
    EndBattleScene::SetData(std::move(result));
    const Ref<SceneObject> scene = SceneObject::Copy(*Resources::Load<SceneObject>("Gui/Winners"));
    battle.scene.Run(8);
    EXPECT_TRUE(Scenes::FindNamed("pressToContinueText")->Find<Text>()->IsEnabled());
    const Ref<Button> intro = Scenes::FindNamed("intro")->Find<Button>();
    intro->clicked.Raise();
    if (!isBlue) {
      intro->clicked.Raise();
      EXPECT_EQ(scene->FindChild("table")->Find<CanvasGroup>()->Alpha(), 1) << "who taps again doesn't wait";
    }
    battle.scene.Run(4);
    const auto winners = EndBattleScene::LastBattleFinishedData()->PotentialPlayersToShow();
    EXPECT_EQ(winners.size(), 2u) << "Ann and Bob";
    const auto marked = [&](std::string_view sign) {
      std::string names;
      for (const Ref<Image>& mark : scene->FindAllInChildren<Image>())
        if (mark->IsEnabled() && mark->Object().name == sign)
          names += mark->Object().Parent()->FindChild("NickName")->Find<Text>()->text;
      return names;
    };
    EXPECT_EQ(marked("own"), isBlue ? "Ann" : "Eve");
    EXPECT_EQ(marked("icon_winner"), "Ann");
    std::string best;
    std::set<std::string> medals;
    for (const Ref<Text>& text : scene->FindAllInChildren<Text>())
      if (text->Object().Parent()->FindChild("medal") &&
          text->color != text->Object().Parent()->FindChild("what")->Find<Text>()->color)
        best += text->text + " ";
    EXPECT_EQ(best, isBlue ? "20 Ann 8 Ann 3 Eve 1 Ann " : "20 Ann 3 Eve 1 Ann ") << "points, kills, help and deaths";
    for (const Ref<Image>& image : scene->FindAllInChildren<Image>())
      if (image->Object().name == "medal") medals.insert(image->sprite->name);
    EXPECT_EQ(medals.size(), isBlue ? 4u : 3u) << "one tells them apart";
    EXPECT_EQ(battle.Faces(*Scenes::FindNamed("bests")), isBlue ? "Ann Ann Eve Ann " : "Ann Eve Ann ");
    EXPECT_EQ(battle.Faces(*Scenes::FindNamed("friendRows")), isBlue ? "Ann Bob " : "Eve ");
    EXPECT_EQ(read("friendRows"), isBlue ? "Ann 20 Bob 20 " : "Eve 20 ");
    EXPECT_EQ(read("enemyRows"), isBlue ? "Eve 20 " : "Ann 20 Bob 20 ");
    EXPECT_EQ(read("friendScore"), isBlue ? "40 " : "10 ");
    EXPECT_EQ(read("enemyScore"), isBlue ? "10 " : "40 ");
    scene->DestroyNow();
  }
}

TEST(Ending, FreesTheMouseAndGoesOnAlsoWithoutAReward) {
  TestBattle battle;
  SceneObject::Copy(*Resources::Load<SceneObject>("Gui/StaticCanvas"));
  Scenes::KeepForever(*Scenes::FindNamed("SkinsCollection"));  // as the game does
  const EndBattlePresenter presenter;
  EndBattleScene::SetData(std::make_unique<BattleFinishedData>());
  Input::Current().cursorLocked = true;
  Broadcaster::Raise(BattleFinished{EndBattleScene::LastBattleFinishedData()});
  EXPECT_FALSE(Input::Current().cursorLocked);
  EXPECT_TRUE(battle.scene.RunUntil([] { return bool(Scenes::FindNamed("pressToContinueText")); }, 30));
  battle.scene.Run(2);
  EXPECT_EQ(Scenes::FindNamed("_rewardButton")->Parent()->Find<CanvasGroup>()->Alpha(), 1) << "there are no winners";
  EndBattleScene::Unload();
  battle.scene.Frames(2);
}

TEST(Ending, LooksAsBefore) {
  Signs signs;
  for (const GameModeType mode : {GameModeType::Deathmatch, GameModeType::TeamDeathmatch}) {
    TestBattle battle;
    SceneObject::Copy(*Resources::Load<SceneObject>("Gui/StaticCanvas"));
    Scenes::KeepForever(*Scenes::FindNamed("SkinsCollection"));  // as the game does
    const EndBattlePresenter presenter;
    if (HasTeams(mode)) Signs::TakeScreen(1024, 768);
    const std::string name(EnumName(mode));
    auto result = std::make_unique<BattleFinishedData>();
    result->Mode = mode;
    for (const char* who : {"Ann", "Eve", "Bob"}) {
      const int place = static_cast<int>(result->AllPlayers.size()) + 1;
      result->AllPlayers.push_back({.Name = who,
                                    .Scores = {{ScoreType::Points, 100 - 10 * place},
                                               {ScoreType::Kills, 9 - place},
                                               {ScoreType::Assists, place},
                                               {ScoreType::Deaths, place}},
                                    .Team = place == 2 ? Team::red : Team::blue,
                                    .IsLocalPlayer = place == 2,
                                    .AvatarIndex = place});
    }
    result->Judge(/*blue=*/170, /*red=*/80);
    EndBattleScene::SetData(std::move(result));
    Broadcaster::Raise(BattleFinished{EndBattleScene::LastBattleFinishedData()});
    battle.scene.Run(1);
    signs.Look(name + " is over");
    EXPECT_TRUE(battle.scene.RunUntil([] { return bool(Scenes::FindNamed("pressToContinueText")); }, 30));
    battle.scene.Run(3);
    signs.Look("who has won");
    Scenes::FindNamed("intro")->Find<Button>()->clicked.Raise();
    battle.scene.Run(3);
    signs.Look("and how");
  }
  signs.ExpectStored("tests/signs/ending.txt");
}

TEST(Ending, WinnersHoldTheGunThatTheyHeldLast) {
  TestBattle battle{R"("PlayerWeaponController": {}, "PointsController": {})"};
  battle.me->model->Weapons.MainWeapons[1].SkinId = "Moss";
  battle.me->PlayerWeaponController()->TrySelectMainWeapon(1);
  battle.scene.Run(1);
  StatPlayer& row = battle.me->PointsController()->StatInfo();
  row.points = 40;
  row.kills = 3;
  row.assists = 2;
  row.deaths = 1;
  const auto end = BattleFinishedData::Of(/*blue=*/1, /*red=*/0, battle.hub, battle.mode);
  const BattleFinishedPlayer& mine = *end->LocalPlayerData();
  EXPECT_EQ(mine.WeaponId, TestPlayer::equipment.MainWeapons[1].Id());
  EXPECT_EQ(mine.WeaponSkinId, "Moss") << "painted as it was";
  EXPECT_EQ(mine.AvatarIndex, battle.me->avatar);
  using enum ScoreType;
  EXPECT_EQ(mine.Scores, (std::map<ScoreType, int>{{Points, 40}, {Kills, 3}, {Assists, 2}, {Deaths, 1}}));
}

// Expects each winner in the picture, head included, and the first one highest.
void ExpectInPicture(std::initializer_list<const char*> winners) {
  const Camera& eye = *Scenes::FindNamed("Main Camera")->Find<Camera>();
  float highest = 1;  // the top of the picture
  for (const char* winner : winners) {
    const Ref<SceneObject> body = Scenes::FindNamed(winner);
    const Vec3 head =
        eye.ToViewport(body->FindChild("Character/Body/Rig/Root/Pelvis/Spine/Chest/Neck/Head")->Position());
    EXPECT_TRUE(head.z > 0 && std::abs(head.x - 0.5f) < 0.4f && head.y > 0) << winner;
    EXPECT_LT(head.y, std::exchange(highest, head.y)) << winner;
    for (const Ref<Renderer>& part : body->FindAllInChildren<Renderer>())
      EXPECT_FALSE(part->IsVisible() && part->Object().name.ends_with("_Far")) << "his coarse body is for afar";
  }
}

TEST(Ending, WinnersStandThereAsTheyWereDressedAndArmed) {
  TestBattle battle;
  Camera::Main()->Object().tag = "Untagged";  // the battle's camera, which in the game has gone by now
  for (const int winner : {20, 0}) {          // the winner's points; 0: nobody has won
    auto result = std::make_unique<BattleFinishedData>();
    result->Mode = GameModeType::Deathmatch;
    for (const PlayerAppearance& look : {PlayerAppearance{"", "HeadF3", "BodyF3", BodyType::HumanFemale},
                                         PlayerAppearance{"", "HeadM2", "BodyM2", BodyType::HumanMale}})
      result->AllPlayers.push_back({.Scores = {{ScoreType::Points, result->AllPlayers.empty() ? winner : 0},
                                               {ScoreType::Kills, 0},
                                               {ScoreType::Assists, 0},
                                               {ScoreType::Deaths, 0}},
                                    .IsLocalPlayer = result->AllPlayers.empty(),
                                    .WeaponId = TestPlayer::equipment.MainWeapons[result->AllPlayers.size()].Id(),
                                    .WeaponSkinId = "Ember",
                                    .SkinConfiguration = look});
    result->Judge(/*blue=*/0, /*red=*/0);
    EndBattleScene::SetData(std::move(result));
    Scenes::Load("Winners_Scene", LoadMode::Additive);
    battle.scene.Run(1);
    std::string worn;
    for (const char* place : {"Winner1", "Winner2", "Winner3"}) {
      const Ref<SceneObject> body = Scenes::FindNamed(place);
      for (const std::string look : {"BodyF3", "BodyM2", TestEquipment::Rifle, TestEquipment::Sniper, "Shadow"})
        if (body && std::ranges::any_of(body->FindAllInChildren<Renderer>(), [&](const auto& part) {
              return part->IsVisible() && part->Object().Path().find("/" + look) != std::string::npos;
            }))
          worn += look + " ";
    }
    EXPECT_EQ(worn, winner > 0 ? "BodyF3 S1_Rifle Shadow BodyM2 S3_Sniper Shadow " : "");
    if (winner > 0) {
      ExpectInPicture({"Winner1", "Winner2"});
    } else {
      const float podium = Camera::Main()->ToViewport(Scenes::FindNamed("Ceremony")->Position()).x;
      EXPECT_NEAR(podium, 0.5f, 0.01f) << "it stands in the middle, also when it stays empty";
    }
    const Ref<SceneObject> gun = Scenes::FindNamed("S1_Rifle_SHP");
    EXPECT_EQ(gun && gun->FindInChildren<Renderer>()->FirstMaterial()->HasKeyword(ShaderKeywords::PAINT), winner > 0);
    EndBattleScene::Unload();
    battle.scene.Frames(2);
  }
}

}  // namespace
}  // namespace game

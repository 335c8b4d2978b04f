#include <gmock/gmock.h>

#include <set>

#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/battle/Objectives.h"
#include "game/battle/modes/ModeController.h"
#include "game/battle/pickups/StuffController.h"
#include "game/data/texts/Locale.h"
#include "game/hud/TestHud.h"
#include "game/player/PlayerTags.h"
#include "game/presentation/CameraInfoModel.h"
#include "tests/Signs.h"

namespace game {
namespace {

struct HudOfPoints : HudTest {
  HudOfPoints() : HudTest(/*hasTouchScreen=*/true, GameModeType::TeamDeathmatchTakePoint) {}
};

TEST_F(HudOfPoints, TellsWhoseEachIs) {
  std::set<std::string> letters;
  for (const Ref<Image>& sign : screen->Object().FindAllInChildren<Image>())
    if (sign->Object().name == "m_ZoneNumberImage") letters.insert(sign->sprite->name);
  EXPECT_EQ(letters.size(), FindController<IControlPointCollection>()->ControlPoints().size());
  const Ref<IControlPoint> point = FindController<IControlPointCollection>()->ControlPoints().front();
  for (const Ref<TestPlayer>& holder : {battle.mate, battle.opponent}) {
    for (const Ref<TestPlayer>& player : {battle.me, battle.mate, battle.opponent})
      player->Object().SetPosition(player == holder ? point->Position() : Vec3(99));
    battle.scene.Run(8);
    const char* whose = holder == battle.opponent ? "Red" : "Blue";
    EXPECT_EQ(Scenes::FindNamed("m_Fill")->Find<Image>()->FillAmount(), 1) << "all of it";
    for (const char* sign : {"m_PointImage", "m_Fill"})
      EXPECT_THAT(Scenes::FindNamed(sign)->Find<Image>()->sprite->name, testing::HasSubstr(whose)) << sign;
    const SceneObject& ground = dynamic_cast<Component&>(*point).Object();
    const auto color = ground.FindInChildren<Renderer>()->FirstMaterial()->Get<Vec4>("_Color");
    EXPECT_EQ(color.x > color.z, holder == battle.opponent);
  }
}

TEST_F(HudOfPoints, TellsWhoStandsInOneThatItIsContested) {
  const Vec3 point = FindController<IControlPointCollection>()->ControlPoints().front()->Position();
  battle.mate->model->IsLocal = true;  // makes it a bot of this client
  battle.mate->model->IsPlayer = false;
  for (const bool isThere : {false, true}) {
    for (const Ref<TestPlayer>& player : {battle.mate, battle.opponent}) player->Object().SetPosition(point);
    battle.me->Object().SetPosition(isThere ? point : Vec3(99));
    battle.scene.Run(1.5);
    EXPECT_EQ(Scenes::FindNamed("contested")->Find<Text>()->IsEnabled(), isThere);
  }
}

// Compares all signs on the screen with stored ones, also signs that no other test checks.
TEST_F(HudOfPoints, LooksAsBeforeWhileOneIsTaken) {
  const Vec3 point = FindController<IControlPointCollection>()->ControlPoints().front()->Position();
  Signs signs;
  const struct {
    const char* moment;
    bool me, mate, eve;  // who stands at the point
    double seconds;
  } steps[] = {{"it begins", false, false, false, 0.3},        {"Bob takes a point", false, true, false, 2},
               {"it is ours", false, true, false, 2},          {"Eve comes to us", true, true, true, 2},
               {"she drives us out", false, false, true, 1.5}, {"it is hers", false, false, true, 6}};
  for (const auto& step : steps) {
    battle.me->Object().SetPosition(point + (step.me ? Vec3(0, 0.9f, 0) : Vec3(0, 0.9f, -9)));
    battle.mate->Object().SetPosition(point + (step.mate ? Vec3(1, 0.9f, 1) : Vec3(-3, 0.9f, 12)));
    battle.opponent->Object().SetPosition(point + (step.eve ? Vec3(-1, 0.9f, 1) : Vec3(3, 0.9f, 12)));
    battle.scene.Run(step.seconds);
    signs.Look(step.moment);
  }
  signs.LeaveTo("fight.txt");
  signs.ExpectStored("tests/signs/points.txt");
}

struct HudOfWagon : HudTest {
  HudOfWagon() : HudTest(/*hasTouchScreen=*/true, GameModeType::TeamWagonCapture) {}
};

TEST_F(HudOfWagon, TellsBlueToPushItAndWhenTheTimeIsUp) {
  EXPECT_EQ(Scenes::FindNamed("wagonMark")->FindInChildren<Text>()->text, Locale::TryGet("capture_text"));
  EXPECT_EQ(Read("top/wagon/told/_message"), Locale::TryGet("payload_push"));
  for (const float seconds : {5, 300}) {  // near the end the countdown takes the message's place
    battle.mode.timeToEnd = seconds;
    battle.scene.Frames(2);
    EXPECT_EQ(IsSeen("edges/top/wagon/told"), seconds > 5);
    EXPECT_FALSE(IsSeen(*Scenes::FindNamed("_captureProgressBarText")->Find<Text>())) << "nor have the same words";
  }
  const auto shareOf = [](const char* bar) {
    const UiRect& whole = *RectOf(*Scenes::FindNamed(bar));
    return RectOf(*whole.Object().FindChild("_progressLine"))->Size().x / whole.Size().x;
  };
  for (const bool rolls : {false, true}) {
    ByteWriter state;
    state.Put(/*distance=*/rolls ? 9.0f : 0.0f, /*captured=*/rolls ? 1.0f : 0.5f, /*sinceLeft=*/0.0f);
    ByteReader told(state.Written());
    dynamic_cast<NetState&>(*FindController<IWagonController>()).ReadState(told);
    battle.scene.Frames(2);
    EXPECT_EQ(IsSeen("edges/top/wagon/track/_mainGroup"), rolls) << "how far it has come";
    EXPECT_NEAR(shareOf("_captureProgressBar"), rolls ? 1 : 0.5f, 0.05f);
  }
  EXPECT_NEAR(shareOf("_wagonProgressBar"), FindController<IWagonController>()->DistanceRatio(), 0.05f);
  std::string crowd;
  for (const auto& [blue, red] : {std::pair(true, false), {true, true}, {true, false}, {false, false}}) {
    const Vec3 wagon = FindController<IWagonController>()->Wagon()->Position();
    for (const Ref<TestPlayer>& player : {battle.me, battle.mate, battle.opponent})
      player->Object().SetPosition((player == battle.opponent ? red : blue) ? wagon : Vec3(99));
    battle.scene.Frames(3);
    for (const Ref<Graphic>& sign : Scenes::FindNamed("_stateTransorm")->FindAllInChildren<Graphic>()) {
      const auto text = sign->Object().Find<Text>();
      if (IsSeen(*sign)) crowd += (text ? text->text : sign->Object().name) + " ";
    }
  }
  EXPECT_EQ(crowd, "2 fight 2 cart ") << "who is at it";
  const auto isOvertimeTold = [&] { return IsSeen("edges/top/wagon/_overtime"); };
  EXPECT_FALSE(isOvertimeTold());
  FindController<IOvertimeController>()->OvertimeStarted.Raise();
  EXPECT_TRUE(isOvertimeTold());
}

struct HudOfWagonForRed : HudTest {
  HudOfWagonForRed() : HudTest(/*hasTouchScreen=*/true, GameModeType::TeamWagonCapture, Team::red) {}
};

TEST_F(HudOfWagonForRed, TellsToStopIt) {
  ByteWriter state;
  state.Put(/*distance=*/9.0f, /*captured=*/1.0f, /*sinceLeft=*/0.0f);
  ByteReader told(state.Written());
  dynamic_cast<NetState&>(*FindController<IWagonController>()).ReadState(told);
  battle.scene.Frames(2);
  EXPECT_EQ(Scenes::FindNamed("wagonMark")->FindInChildren<Text>()->text, Locale::TryGet("defend_text"));
}

void LookAtTheWagon(HudTest& hud, const char* file) {
  const auto wagon = FindController<IWagonController>();
  Signs signs;
  const struct {
    const char* moment;
    bool blue, red;  // which team stands at the wagon
    double seconds;
  } steps[] = {{"it begins", false, false, 0.3},
               {"blue comes to the wagon", true, false, 0.6},
               {"it rolls", true, false, 3},
               {"red stops it", true, true, 2},
               {"blue leaves it", false, false, 8}};
  for (const auto& step : steps) {
    for (int frame = 0; frame < step.seconds * 60; ++frame, hud.battle.scene.Frames()) {
      const auto put = [&](const Ref<TestPlayer>& player, Vec3 there, Vec3 elsewhere) {
        const bool isThere = player->model->Team == Team::blue ? step.blue : step.red;
        player->Object().SetPosition(wagon->Wagon()->Position() + (isThere ? there : elsewhere));
      };
      put(hud.battle.me, {0, 0.9f, -1}, {0, 0.9f, -9});
      put(hud.battle.mate, {1, 0.9f, 0}, {-3, 0.9f, 12});
      put(hud.battle.opponent, {-1, 0.9f, 0}, {3, 0.9f, 12});
    }
    signs.Look(step.moment);
  }
  PhotonEventsManager::Invoke<PhotonEventsCode::StartOvertime>(To::AllKept, 0);
  hud.battle.scene.Run(1);
  signs.Look("the time is up");
  signs.LeaveTo("fight.txt");
  signs.ExpectStored(file);
}

TEST_F(HudOfWagon, LooksAsBeforeWhileItRolls) { LookAtTheWagon(*this, "tests/signs/wagonForBlue.txt"); }
TEST_F(HudOfWagonForRed, LooksAsBeforeWhileItRolls) { LookAtTheWagon(*this, "tests/signs/wagonForRed.txt"); }

struct HudOfThings : HudTest {
  HudOfThings() : HudTest(/*hasTouchScreen=*/true, GameModeType::TeamCAC) {}
  void Give(const TestPlayer& player, int more) {
    Room& room = Room::Current();
    room.SetMaster(*room.Player(battle.opponent->View()->Owner()));  // only the room's master counts what players carry
    battle.scene.Frames(8);
    const SceneObject& manager = dynamic_cast<Component&>(*FindController<IStuffManager>()).Object();
    battle.room.other.Call(manager.Find<NetObject>()->netId, To::All, "UpdateInfo",
                           {player.View()->Owner().number, static_cast<std::int16_t>(more)});
    battle.scene.Frames(5);
  }
};

TEST_F(HudOfThings, TellsHowManyOneHasAndNeeds) {
  for (const int count : {5, 2}) {
    FindController<IStuffManager>()->LocalStuffCountUpdated.Raise(count);
    EXPECT_EQ(Read("top/teams/mine/carried/labelCurrent"), std::to_string(count));
  }
  EXPECT_EQ(Read("top/teams/mine/carried/labelMax"), "20");
  EXPECT_EQ(Scenes::FindNamed("lostText")->Find<Text>()->text, "-3");
  const SceneObject& number = *Scenes::FindNamed("carried")->FindChild("labelCurrent");
  EXPECT_TRUE(battle.scene.RunUntil([&] { return number.LocalScale().x > 1; }, 1));
  battle.scene.Run(2);
  EXPECT_EQ(number.LocalScale(), Vec3(1)) << "it swells only for a moment";
}

TEST_F(HudOfThings, TellsWhatAFriendHasAndThroughWallsIfNobodyHasMore) {
  const SceneObject& eye = battle.me->CameraInfo()->mainCamera->Object();
  battle.mate->Object().SetPosition(eye.Position() + eye.Forward() * 6.0f);
  const SceneObject& carried = *Over("Bob").FindChild("_playerStuffCountView/_group");
  const struct {
    Ref<TestPlayer> who;
    int more;
    bool isVisible, isTold;
  } steps[] = {{battle.mate, 3, false, true}, {battle.me, 5, false, false}, {battle.me, 1, true, true}};
  for (const auto& [who, more, isVisible, isTold] : steps) {
    battle.mate->isVisible = isVisible;
    Give(*who, more);
    EXPECT_EQ(IsSeen(*carried.FindChild("icon")->Find<Image>()), isTold) << who->NickName() << " " << more;
  }
  EXPECT_EQ(carried.FindChild("_text")->Find<Text>()->text, "3");
}

TEST_F(HudOfThings, TellsThroughWallsWhichOpponentHasTheMost) {
  TestPlayer& eve = *battle.opponent;
  eve.isVisible = false;
  const auto seen = [&] {
    battle.scene.Frames(5);
    std::string signs;
    for (const Ref<Graphic>& sign : Over("Eve").FindAllInChildren<Graphic>())
      if (IsSeen(*sign)) signs += sign->Object().name + " ";
    return signs;
  };
  Give(*battle.me, 2);
  Give(eve, 2);
  EXPECT_EQ(seen(), "") << "I have as many";
  Give(eve, 1);
  EXPECT_EQ(seen(), "icon _text ") << "neither her name nor her health";
  const SceneObject& number = *Over("Eve").FindChild("_playerStuffCountView");
  EXPECT_NEAR(MiddleOf(number).x, MiddleOf(Over("Eve")).x, 1) << "one sees where she is";
  battle.mate->Object().SetPosition(eve.Object().Position() + Vec3(0, 0, 0.2f));
  battle.scene.Frames(5);
  EXPECT_TRUE(Over("Bob").FindChild("info/labelName")->Find<Text>()->IsEnabled()) << "a hidden name takes no place";
  eve.isInvisible = true;
  EXPECT_EQ(seen(), "");
  eve.isInvisible = false;
  eve.isBot = true;
  EXPECT_EQ(seen(), "") << "her host has them";
  eve.isBot = false;
  Give(*battle.mate, 4);
  EXPECT_EQ(seen(), "") << "Bob has more";
}

TEST_F(HudOfThings, LooksAsBeforeWhileTheyAreCarried) {
  Signs::TakeScreen(1560, 720, /*notch=*/88);
  ControllersManager::Instance().AddController(battle.me);
  const auto rules = ModeController::Create(GameModeType::TeamCAC, {.MaxScore = 2});
  Signs signs;
  const auto look = [&](const char* moment, double seconds) {
    battle.scene.Run(seconds);
    rules->Update(battle.hub);
    battle.scene.Frames(2);
    signs.Look(moment);
  };
  look("it begins", 6);
  const auto pickUp = [&] {
    const Vec3 place = Scenes::FindAll<StuffController>().front()->Object().Position();
    battle.me->Object().SetPosition(place + Vec3(0, 0.9f, 0));
  };
  pickUp();
  look("I have one", 0.2);
  look("and look at it", 2);
  pickUp();
  look("I have two", 0.2);
  battle.me->Object().tag = PlayerTags::DEAD;
  battle.me->isDead = true;
  look("I fall", 0.3);
  signs.ExpectStored("tests/signs/things.txt");
}

}  // namespace
}  // namespace game

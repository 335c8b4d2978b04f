#include "engine/render/Camera.h"
#include "engine/ui/UiRect.h"
#include "game/bots/BotController.h"
#include "game/bots/TestBots.h"
#include "game/bots/recording/PathPanel.h"
#include "game/data/players/PlayerContainer.h"
#include "game/data/settings/SettingsModel.h"
#include "game/devtools/Console.h"
#include "game/devtools/ConsoleView.h"
#include "game/devtools/DebugOptions.h"
#include "game/devtools/DeveloperConsole.h"
#include "game/devtools/FreeCamera.h"
#include "game/devtools/SettingsScreen.h"
#include "game/devtools/Tuning.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/gui/Presenters.h"
#include "game/screens/TestLobby.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

struct Veteran : LobbyTest {
  Veteran() : LobbyTest("veteran") {}
};

struct Look {
  Color color;
  CameraStyleData camera;
  static void Fields(auto&& field) { field(Names<&Look::color, &Look::camera>); }
};

TEST(TunedRecord, TakesWhatOneTypes) {
  const TestScene scene;
  Look record;
  TunedRecord tuned(record);
  const auto after = [&](std::string_view field, std::string_view text) {
    return tuned.Set(field, text) ? tuned.Get(field) : "refused";
  };
  EXPECT_EQ(after("color", "#FF800040"), "#FF800040");
  EXPECT_EQ(after("color", "00FF00"), "#00FF00FF");
  EXPECT_EQ(after("color", "green"), "refused");
  EXPECT_EQ(after("camera.Type", "Direct"), "Direct");
  EXPECT_EQ(after("camera.DeltaMin", "0.25"), "0.25");
  EXPECT_EQ(after("camera.DeltaMin", "much"), "refused");
}

TEST_F(Veteran, TunesTheRunningGame) {
  ShowSettings();
  scene.Run(1);
  Tap("developer");
  const Ref<SettingsScreen> screen = Gui().TryGet<SettingsScreen>();
  ASSERT_TRUE(screen);
  const auto& players = *Resources::Load<PlayerContainer>("Data/PlayerContainer");
  const float designed = players.speedRun;
  const auto search = screen->Object().FindChild("panel/_search")->Find<InputField>();
  search->changed.Raise("speed m");
  scene.Run(1);
  Scenes::FindNamed("_rows")->FindInChildren<InputField>()->ended.Raise("7.25");
  EXPECT_EQ(players.speedRun, 7.25f);
  const std::string& set = SettingsModel::Instance().CurrentConfig().Id;
  Tuning::Current().Save();
  EXPECT_TRUE(PlayerPrefsWrapper::HasKey(set));
  screen->ResetPreset();
  EXPECT_EQ(players.speedRun, designed);
  Tuning::Current().Save();
  EXPECT_FALSE(PlayerPrefsWrapper::HasKey(set)) << "or designers' next values would never come";
}

TEST(Options, ChangeWhatIsThereInABattle) {
  TestBattle battle{R"("PlayerWeaponController": {}, "CharacterController": {}, "PlayerMoveController": {})"};
  battle.scene.Run(2);
  for (const DebugOption& option : DebugOptions()) {
    TunedRecord record = option.source.find();
    ASSERT_TRUE(record) << option.name;
    const std::string value = record.Get(option.field);
    EXPECT_TRUE(record.Set(option.field, value)) << option.name;
    EXPECT_EQ(record.Get(option.field), value) << option.name;
  }
}

TEST_F(Veteran, TalksToTheEngine) {
  Input::Current().Press(KeyCode::BackQuote, true);
  scene.Run(1);
  ASSERT_TRUE(Gui().TryGet<ConsoleView>());
  scene.Log();
  const auto answer = [&](std::string_view command) {
    DeveloperConsole::Command(command);
    return Console::Instance()->Logs().back().record.text;
  };
  EXPECT_EQ(answer("disable component LobbyFooter"), "Disable 1 components");
  EXPECT_EQ(answer("edit component Camera fieldOfView 40"),
            "Editing " + std::to_string(Scenes::FindAll<Camera>(Which::All).size()) + " components");
  EXPECT_EQ(answer("callfunction No//such Open"), "Object with name No such not found");
  EXPECT_EQ(answer("join"), "Wrong syntax");
  EXPECT_EQ(answer("disable everything"), "Can't find correct argument for disable");
  EXPECT_EQ(answer("dance"), "Command to found");
  DeveloperConsole::Command("clear");
  EXPECT_TRUE(Console::Instance()->Logs().empty());
  scene.Log();
  EXPECT_FALSE(Console::Instance()->ExportToFile().empty());
  EXPECT_TRUE(Console::Instance()->ExportToFile().empty());
}

TEST_F(Veteran, FliesAroundAndBack) {
  const Vec3 eyes = Scenes::FindTagged("MainCamera")->Position();
  FlyFreely();
  scene.Run(1);
  const Ref<SceneObject> camera = Scenes::FindNamed("FlyCamera");
  EXPECT_EQ(camera->Position(), eyes);
  EXPECT_FALSE(Scenes::Find<LobbyScreen>());
  const Vec3 forward = camera->Forward();
  const auto corners = RectOf(*camera->FindChild("Sticks/sticks/move"))->WorldCorners();
  const Vec2 middle = Vec2(corners[0] + corners[2]) / 2.0f;
  Input::Current().Land(0, middle);
  for (const float up : {50, 200}) {
    scene.Frames();
    Input::Current().Move(0, middle + Vec2(0, up));
  }
  scene.Run(1);
  EXPECT_GT(glm::dot(camera->Position() - eyes, forward), 4);
  Input::Current().Lift(0);
  Tap("back");
  EXPECT_FALSE(camera);
  EXPECT_TRUE(Scenes::Find<LobbyScreen>());
}

TEST_F(Veteran, LooksAtBotsAsDressed) {
  Gui().Show("StartBattleDialog", DisplayMode::DialogAddFront);
  scene.Run(1);
  Scenes::FindNamed("dropdownMode")->Find<Dropdown>()->Set(6);
  scene.Frames();
  Tap("settingsTestBotsButton");
  Scenes::FindNamed("dropdown")->Find<Dropdown>()->Set(1);
  Tap("CharacterSkinsSelection/_body/more");
  Tap("buttons/save");
  const std::vector<BotSettingsData> bots = BotsSettingsData::Load().data;
  ASSERT_EQ(bots.size(), 2u);
  EXPECT_NE(bots[0].BodyPart.BodyId, bots[1].BodyPart.BodyId);
  Tap("buttons/start");
  const auto bodies = [] {
    std::vector<std::string> looks;
    for (const auto& bot : Scenes::FindAll<BotController>()) {
      const auto player = bot->Object().Find<IGamePlayerController>();
      if (player->IsInitialized()) looks.push_back(player->PlayerInitializationData().SkinConfiguration.BodyId);
    }
    return looks;
  };
  EXPECT_TRUE(scene.RunUntil([&] { return bodies().size() == 2; }));
}

TEST_F(Veteran, WalksPathsForBots) {
  Gui().Show("StartBattleDialog", DisplayMode::DialogAddFront);
  scene.Run(1);
  Scenes::FindNamed("dropdownMode")->Find<Dropdown>()->Set(5);
  scene.Frames();
  Tap("buttons/start");
  EXPECT_TRUE(scene.RunUntil([] { return bool(Scenes::Find<PathPanel>()); }));
}

TEST_F(LobbyTest, PlayersFindNoDevelopersTools) {
  ShowSettings();
  scene.Run(1);
  EXPECT_NE(TapOn("developer"), "");
  Input::Current().Press(KeyCode::BackQuote, true);
  scene.Run(1);
  EXPECT_EQ(Seen(), "NewSettingsScreen ");
  EXPECT_TRUE(Console::Instance()->Logs().empty());
}

}  // namespace
}  // namespace game

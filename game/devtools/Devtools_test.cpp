#include <algorithm>

#include "content/make/Build.h"
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"
#include "game/battle/BattleEvents.h"
#include "game/battle/RespawnController.h"
#include "game/bots/BotController.h"
#include "game/bots/BotPool.h"
#include "game/bots/TestBots.h"
#include "game/bots/recording/PathPanel.h"
#include "game/data/MapInfoContainer.h"
#include "game/data/players/PlayerContainer.h"
#include "game/data/settings/SettingsModel.h"
#include "game/data/texts/Locale.h"
#include "game/devtools/CharacterSkinsSelection.h"
#include "game/devtools/Console.h"
#include "game/devtools/ConsoleView.h"
#include "game/devtools/DebugOptions.h"
#include "game/devtools/DeveloperConsole.h"
#include "game/devtools/FreeCamera.h"
#include "game/devtools/SettingsScreen.h"
#include "game/devtools/Tuning.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/gui/Canvases.h"
#include "game/gui/Presenters.h"
#include "game/presentation/skin/ISkinsSceneController.h"
#include "game/rendering/GraphicsManager.h"
#include "game/screens/TestLobby.h"
#include "game/session/match/LocalMatch.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/IWeaponController.h"
#include "tests/Hands.h"

namespace game {
namespace {

struct Veteran : LobbyTest {
  Veteran() : LobbyTest("veteran") {}
  void TestBody() override {}

  void Choose(std::string_view mode) {
    Gui().Show("StartBattleDialog", DisplayMode::DialogAddFront);
    scene.Run(1);
    SwitchTo(mode);
  }
  void SwitchTo(std::string_view mode) {
    const auto modes = Scenes::FindNamed("dropdownMode")->Find<Dropdown>();
    modes->Set(static_cast<int>(std::ranges::find(modes->options, mode) - modes->options.begin()));
    scene.Frames();
  }
  void Enter(std::string_view mode) {
    Choose(mode);
    Tap("buttons/start");
  }
  // The bots that are there, in the order in which they came.
  std::vector<Ref<BotController>> WaitForBots(std::size_t count) {
    std::vector<Ref<BotController>> bots;
    EXPECT_TRUE(scene.RunUntil(
        [&] {
          bots = Scenes::FindAll<BotController>();
          std::erase_if(bots, [](const auto& bot) {
            return !bot->Object().template Find<IGamePlayerController>()->IsInitialized();
          });
          return bots.size() == count;
        },
        60));
    std::ranges::sort(bots, {}, [](const auto& bot) { return bot->Player().PlayerInitializationData().sUserId; });
    return bots;
  }
};

struct Look : Component {
  Color color;
  CameraStyleData camera;
  Ref<TextAsset> words;
  static void Fields(auto&& field) { field(Names<&Look::color, &Look::camera, &Look::words>); }
};
const Registered<Look> registeredLook;

TEST(TunedRecord, TakesWhatOneTypes) {
  TestScene::Put("Words.txt", "Hello");
  TestScene scene;
  Look& look = scene.Add<Look>();
  TunedRecord tuned(look);
  const auto after = [&](std::string_view field, std::string_view text) {
    return tuned.Set(field, text) ? tuned.Get(field) : "refused";
  };
  EXPECT_EQ(after("color", "#FF800040"), "#FF800040");
  EXPECT_EQ(after("color", "00FF00"), "#00FF00FF");
  EXPECT_EQ(after("color", "green"), "refused");
  EXPECT_EQ(after("camera.Type", "Direct"), "Direct");
  EXPECT_EQ(after("camera.DeltaMin", "0.25"), "0.25");
  EXPECT_EQ(after("camera.DeltaMin", "much"), "refused");
  EXPECT_EQ(scene.Log(), "") << "who types it sees that";
  EXPECT_EQ(after("words", "Words"), "Words");
  EXPECT_EQ(after("words", "Sounds"), "refused");
  EXPECT_EQ(after("enabled", "false"), "false");
  EXPECT_FALSE(look.IsActiveAndEnabled()) << "it has heard of it";
}

TEST_F(Veteran, TunesTheRunningGame) {
  ShowSettings();
  scene.Run(1);
  Tap("developer");
  const Ref<SettingsScreen> screen = Gui().TryGet<SettingsScreen>();
  ASSERT_TRUE(screen);
  const auto& players = *Resources::Load<PlayerContainer>("Data/PlayerContainer");
  const float designed = players.speedRun;
  const auto type = [&](const char* option, const char* value) {
    screen->Object().FindChild("panel/_search")->Find<InputField>()->changed.Raise(option);
    scene.Run(1);
    Scenes::FindNamed("_rows")->FindInChildren<InputField>()->ended.Raise(value);
  };
  SettingsModel& model = SettingsModel::Instance();
  type("Death time", "7");
  EXPECT_EQ(model.CurrentConfig().DeathTime, 5);
  type("match duration", "-20");
  EXPECT_EQ(model.CurrentConfig().MatchDuration, 0);
  type("speed m", "7.25");
  EXPECT_EQ(players.speedRun, 7.25f);
  model.SetDownloadPresets(true);
  type("speed m", "3");
  EXPECT_EQ(players.speedRun, 7.25f) << "the designers' tables decide it";
  model.SetDownloadPresets(false);
  const std::string& set = model.CurrentConfig().Id;
  Tuning::Current().Save();
  EXPECT_TRUE(PlayerPrefsWrapper::HasKey(set));
  const auto sets = Scenes::FindNamed("_sets")->Find<Dropdown>();
  sets->Set(1);
  EXPECT_FALSE(SettingsModel::Instance().CurrentConfig().BattleUIEnabled) << "for films";
  EXPECT_EQ(players.speedRun, designed);
  sets->Set(0);
  EXPECT_EQ(players.speedRun, 7.25f);
  screen->ResetPreset();
  EXPECT_EQ(players.speedRun, designed);
  Tuning::Current().Save();
  EXPECT_FALSE(PlayerPrefsWrapper::HasKey(set)) << "or designers' next values would never come";
  type("speed m", "7.25");
  screen->CloseImmediate();
  EXPECT_TRUE(PlayerPrefsWrapper::HasKey(set)) << "kept until the next time";
  Tuning::Current().ResetAll();
  EXPECT_EQ(players.speedRun, designed);
  EXPECT_FALSE(PlayerPrefsWrapper::HasKey(set));
}

TEST_F(Veteran, SeesWhatIsSwitchedOn) {
  Gui().Show("SettingsScreen");
  scene.Run(1);
  Scenes::FindNamed("_search")->Find<InputField>()->changed.Raise("outline");
  scene.Run(1);
  const Ref<Slider> grip = Scenes::FindNamed("OptionSwitch")->FindInChildren<Slider>();
  EXPECT_EQ(grip->Value(), 1);
  Tap("OptionSwitch");
  EXPECT_EQ(grip->Value(), 0);
  SettingsModel& model = SettingsModel::Instance();
  EXPECT_FALSE(model.CurrentConfig().Outline);
  model.CurrentConfig().OutlineAlpha = 0.25f;
  model.CurrentConfig().StrokeAlpha = 0.5f;
  model.SelectConfig(model.CurrentConfig());
  EXPECT_EQ(GraphicsManager::Instance()->OutlineAlpbha(), 0.25f);
  EXPECT_EQ(GraphicsManager::Instance()->StrokesAlpbha(), 0.5f);
}

TEST_F(Veteran, ChoosesAnArmourAbilityOrNone) {
  TestScene::Put(
      "Part.ui",
      R"(Part 600x200 Canvas CharacterEditorBodyPartView m_BodyPart=Helmet parts=names abilityContainer=abilities
  names left DevChoice
  abilities right DevChoice
)");
  SceneObject& row = SceneObject::Copy(*Resources::Load<SceneObject>("Part"));
  auto helmets = FindController<ISkinsSceneController>()
                     ->GetSkinContainer(BodyType::HumanMale)
                     ->GetCollectionByBodyPart(BodyPart::Helmet);
  PlayerSkinContainer::Helmet nothing;
  nothing.id = "None";
  helmets.push_back(&nothing);
  std::string chosen;
  row.Find<CharacterEditorBodyPartView>()->Init(
      "HelmetM1", "", [](BodyPart, const std::string&) {},
      [&](BodyPart, const std::string& ability) { chosen += ability + ", "; }, helmets);
  for (const char* arrow : {"more", "more", "less", "less", "less", "more"})
    row.FindChild("abilities")->FindChild(arrow)->Find<Button>()->clicked.Raise();
  EXPECT_EQ(chosen, "Antidote, Fireproof, Antidote, , Runner, , ");
  row.Find<CharacterEditorBodyPartView>()->UpdateCurrentValues("None", "");
  EXPECT_FALSE(row.FindChild("abilities")->FindChild("more")->Find<Button>()->interactable) << "on nothing";
}

TEST_F(Veteran, ShakesTheConsoleInAndOutOfSight) {
  for (const bool isSeen : {true, false, true}) {
    Input::Current().acceleration = {0, 2, 0};
    scene.Frames(6);
    Input::Current().acceleration = {0, 1, 0};
    scene.Run(1);
    EXPECT_EQ(bool(Gui().TryGet<ConsoleView>()), isSeen);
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
  for (const char* least : {"logfilter Warning", "logfilter Error"}) DeveloperConsole::Command(least);
  EXPECT_EQ(answer("disable component LobbyFooter"), "Disable 1 components") << "it still answers";
  EXPECT_EQ(answer("edit component Camera fieldOfView 40"),
            "Editing " + std::to_string(Scenes::FindAll<Camera>(Which::All).size()) + " components");
  EXPECT_EQ(answer("callfunction No//such Open"), "Object with name No such not found");
  EXPECT_EQ(answer("join"), "Wrong syntax");
  EXPECT_EQ(answer("disable everything"), "Can't find correct argument for disable");
  EXPECT_EQ(answer("dance"), "Command to found");
  scene.Frames(2);
  const auto newest = Scenes::FindNamed("_list")->FindAllInChildren<Text>();
  EXPECT_TRUE(std::ranges::any_of(newest, [](const auto& line) { return line->text.ends_with("Command to found"); }))
      << "one sees the answer also below a full window";
  std::string address;
  while (address.size() < 250) address += "%D0%96";
  Log::Error(address);
  scene.Frames(2);
  std::size_t rows = 0, characters = 0;
  for (const auto& line : Scenes::FindNamed("_list")->FindAllInChildren<Text>()) {
    if (line->text.find("%96%") == std::string::npos) continue;
    EXPECT_TRUE(line->Fits()) << line->text;
    ++rows;
    characters += line->text.size() - line->text.find_last_of(' ') - 1;
  }
  EXPECT_EQ(rows, 3u) << "a long word breaks, too";
  EXPECT_EQ(characters, address.size());
  scene.Log();
  EXPECT_EQ(answer("edit component Image fieldOfView 40"), "Editing 0 components");
  EXPECT_EQ(answer("edit component Image sprite Gui/Art/gear"),
            "Editing " + std::to_string(Scenes::FindAll<Image>(Which::All).size()) + " components");
  EXPECT_EQ(answer("edit component Console ExceptionToLog true"), "Editing 1 components");
  EXPECT_TRUE(answer("callfunction TextureDumper DumpResource Gui/Art/gear").ends_with("Textures/Gui/Art/gear.png"));
  for (const char* model : {"Gun", "Gun", "Knife"}) SceneObject::Create(model, Scenes::FindNamed("WeaponAtlas"));
  EXPECT_TRUE(answer("callfunction WeaponAtlas CreateAtlas").ends_with("WeaponAtlas/Knife.png"));
  EXPECT_TRUE(std::filesystem::exists(Folders::Data() / "WeaponAtlas/Gun_1.png"));
  EXPECT_EQ(scene.Errors(), "");
  DeveloperConsole::Command("clear");
  EXPECT_TRUE(Console::Instance()->Logs().empty());
  scene.Frames(2);
  for (const Ref<Text>& line : Scenes::FindNamed("_list")->FindAllInChildren<Text>()) EXPECT_EQ(line->text, "");
  Log::Write(LogType::Exception, "Oops");
  EXPECT_TRUE(Console::Instance()->Logs().back().record.text.starts_with("Log path: "));
  EXPECT_TRUE(Console::Instance()->ExportToFile().empty()) << "one for each minute";
  EXPECT_NE(scene.Errors(), "");
}

TEST_F(Veteran, TriesEverythingInABattle) {
  Enter("Test");
  const std::vector<Ref<BotController>> bots = WaitForBots(3);
  ASSERT_EQ(bots.size(), 3u);
  const auto isBotsPlace = [&](const Ref<RespawnController>& place) {
    return place->BotSpawnPoint() && glm::distance(place->Object().Position(), bots[0]->Object().Position()) < 1;
  };
  EXPECT_TRUE(std::ranges::any_of(FindController<RespawnsCollection>()->All(), isBotsPlace));
  int toldGun = 0;
  FindController<IPlayerWeaponController>()->CurrentWeapon()->Preset().PresetUpdated += [&toldGun] { ++toldGun; };
  for (const DebugOption& option : DebugOptions()) {
    TunedRecord record = option.source.find();
    ASSERT_TRUE(record) << option.name;
    const std::string value = record.Get(option.field);
    EXPECT_TRUE(record.Set(option.field, value)) << option.name;
    EXPECT_EQ(record.Get(option.field), value) << option.name;
    option.source.changed();
    scene.Frames();
    EXPECT_EQ(scene.Errors(), "") << option.name;
  }
  EXPECT_EQ(toldGun, std::ranges::count(DebugOptions(), "Weapon", &DebugOption::category));
  for (const DebugAction& action : DebugActions()) {
    action.act();
    scene.Run(1);
    EXPECT_EQ(scene.Errors(), "") << action.name;
  }
  for (const std::string& command : DeveloperConsole::Examples()) {
    DeveloperConsole::Command(command);
    scene.Run(1);
    const std::string log = scene.Log();
    for (const char* trouble : {"Error: ", "Exception: ", "not found", " 0 components"})
      EXPECT_EQ(log.find(trouble), log.npos) << log;
  }
  EXPECT_TRUE(std::filesystem::exists(Folders::Data() / "WeaponAtlas/S1_Rifle.png"));
  DeveloperConsole::Command("health 90 40");
  EXPECT_EQ(FindController<IGamePlayerController>()->Health().hp, 90);
}

TEST_F(Veteran, FliesAroundAndBack) {
  const Vec3 eyes = Scenes::FindTagged("MainCamera")->Position();
  const Ref<Canvas> screens = StaticCanvas::Instance()->CanvasObject();
  FlyFreely();
  scene.Run(1);
  const Ref<SceneObject> camera = Scenes::FindNamed("FlyCamera");
  EXPECT_EQ(camera->Position(), eyes);
  EXPECT_FALSE(screens->IsEnabled());
  EXPECT_TRUE(Scenes::Find<LobbyScreen>()) << "screens go on unseen: one that opens now may lead out of the battle";
  const Vec3 forward = camera->Forward();
  const Vec2 middle = MiddleOf(*camera->FindChild("Sticks/sticks/move"));
  Input::Current().Land(0, middle);
  for (const float up : {50, 200}) {
    scene.Frames();
    Input::Current().Move(0, middle + Vec2(0, up));
  }
  scene.Run(1);
  EXPECT_GT(glm::dot(camera->Position() - eyes, forward), 4);
  Input::Current().Lift(0);
  const std::pair<const char*, const char*> speeds[] = {
      {"faster", "9 m/s, 90°/s"}, {"slower", "8 m/s, 90°/s"}, {"wilder", "8 m/s, 91°/s"}, {"calmer", "8 m/s, 90°/s"}};
  for (const auto& [button, told] : speeds) {
    Tap("Sticks/sticks/buttons/" + std::string(button));
    EXPECT_EQ(Scenes::FindNamed("said")->FindInChildren<Text>()->text, told);
  }
  camera->SetRotation(AngleAxis(80, {0, 1, 0}));
  scene.Frames();
  const auto back = RectOf(*camera->FindChild("Sticks/back"))->WorldCorners();
  EXPECT_GT(back[2].x - back[0].x, 50) << "it doesn't turn with the camera";
  Tap("Sticks/back");
  EXPECT_FALSE(camera);
  EXPECT_TRUE(screens->IsEnabled());
  FlyFreely();
  scene.Run(1);
  EXPECT_FALSE(screens->IsEnabled());
  const Ref<BattleFinishedData> result;
  Broadcaster::Raise(BattleFinished{result});
  scene.Frames();
  EXPECT_TRUE(screens->IsEnabled()) << "or nobody sees the result";
}

TEST_F(Veteran, IsOfferedTheMapsOfEachMode) {
  Gui().Show("StartBattleDialog");
  scene.Run(1);
  for (const ModeData& mode : ModeData::All()) {
    SwitchTo(Locale::TryGet(mode.title));
    std::vector<std::string> fitting;
    for (const auto& map : Resources::Load<MapInfoContainer>("Data/MapInfoContainer")->maps) {
      if (IsLocal(mode.type) || std::ranges::count(map.avaliableModes, mode.type))
        fitting.push_back(Locale::TryGet(map.nameMap));
    }
    EXPECT_EQ(Scenes::FindNamed("dropdownMap")->Find<Dropdown>()->options, fitting) << mode.title;
  }
  SwitchTo("Team battle");
  Heard();
  Tap("togglesBot");
  Tap("buttons/start");
  EXPECT_NE(Heard().find("false"), std::string::npos) << "without bots";
}

TEST_F(Veteran, LooksAtBotsAsDressed) {
  Choose("Sightseeing");
  Scenes::FindNamed("dropdownMap")->Find<Dropdown>()->Set(1);
  Tap("settingsTestBotsButton");
  Scenes::FindNamed("dropdown")->Find<Dropdown>()->Set(1);
  Tap("CharacterSkinsSelection/body/names/more");
  Tap("CharacterSkinsSelection/_type/types/more");
  Tap("buttons/clear");
  Scenes::FindNamed("dropdown")->Find<Dropdown>()->Set(1);
  Tap("CharacterSkinsSelection/body/names/more");
  Tap("CharacterSkinsSelection/_weapon/more");
  Tap("buttons/save");
  const std::vector<BotSettingsData> bots = BotsSettingsData::Load().data;
  Tap("settingsTestBotsButton");
  Tap("buttons/save");
  EXPECT_EQ(WriteJson(BotsSettingsData::Load().data), WriteJson(bots)) << "as one left them";
  ASSERT_EQ(bots.size(), 2u);
  EXPECT_EQ(bots[0].BodyPart.Type, BodyType::HumanMale) << "cleared";
  EXPECT_NE(bots[0].BodyPart.BodyId, bots[1].BodyPart.BodyId);
  Tap("buttons/start");
  const std::vector<Ref<BotController>> shown = WaitForBots(2);
  ASSERT_EQ(shown.size(), 2u);
  const Vec3 place = shown[0]->Object().Position();
  DeveloperConsole::Command("edit component TestBotAnimation type Run");
  scene.Run(2);
  EXPECT_EQ(shown[0]->Object().FindInChildren<Animator>()->GetFloat("SpeedStraight"), 1);
  EXPECT_EQ(shown[0]->Object().Position(), place);
  DeveloperConsole::Command("edit component TestBotAnimation type Hit");
  scene.Frames(2);
  EXPECT_EQ(shown[0]->Object().FindInChildren<Animator>()->GetFloat("SpeedStraight"), 0);
  Gui().Show("StartBattleDialog");
  scene.Frames();
  EXPECT_EQ(Scenes::FindNamed("dropdownMap")->Find<Dropdown>()->Value(), 1) << "the last one";
}

TEST(PathsOfBots, GoFromWhoWalksThemThroughTheContentToABot) {
  const std::string path = "BotPath/BattleScene_Foundry/path_1.json";
  std::string recorded;
  {
    Veteran developer;
    TestScene& scene = developer.scene;
    developer.Enter("Bot paths");
    ASSERT_TRUE(scene.RunUntil([] { return bool(Scenes::Find<PathPanel>()); }, 30));
    const auto panel = Scenes::Find<PathPanel>();
    const auto spawns = panel->Object().FindChild("panel/allRespawnPointDropdown")->Find<Dropdown>();
    EXPECT_EQ(spawns->options.front(), "Blue1");
    spawns->Set(1);
    Hands hands(scene);
    hands.Press(KeyCode{'z'});
    hands.Hold(KeyCode{'w'});
    scene.Run(2);
    hands.LetGo();
    hands.Press(KeyCode{'z'});
    panel->Object().Call("Save");
    recorded = ReadFile(Folders::Data() / "Resources" / path).value_or("");
  }
  make::Sources sources = make::ReadSources("content");
  sources["resources/" + path] = {"resources/" + path, recorded};
  const make::Product built = make::MakeAll(sources);
  EXPECT_EQ(built.faults, std::vector<std::string>());
  TestScene::Put(path, built.files.at("resources/" + path));

  Veteran player;
  player.Enter("Test");
  const std::vector<Ref<BotController>> bots = player.WaitForBots(3);
  const auto walked = BotPath::FromJson(recorded);
  ASSERT_TRUE(walked && walked->branches[0].points.size() == 2 && bots.size() == 3);
  const Ref<BotController> walker = bots[2];  // the other bots stand
  walker->Object().SetPosition(walked->Start());
  walker->Feet().TakePath();
  for (const BranchPoint& point : walked->branches[0].points) {
    const auto isThere = [&] { return glm::distance(walker->Object().Position(), point.getPoint()) < 1.5f; };
    EXPECT_TRUE(player.scene.RunUntil(isThere, 5));
  }
  EXPECT_EQ(WriteJson(*FindController<BotPool>()->GetBotPath(walked->Start())), recorded);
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

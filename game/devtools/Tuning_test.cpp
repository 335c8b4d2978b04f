#include "game/data/players/PlayerContainer.h"
#include "game/data/settings/SettingsModel.h"
#include "game/devtools/DebugOptions.h"
#include "game/devtools/SettingsScreen.h"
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
  IoCHelper::instantiate<SettingsPresenter, IGuiManager>()->Show();
  scene.Run(1);
  Tap("developer");
  const Ref<SettingsScreen> screen = Gui().TryGet<SettingsScreen>();
  ASSERT_TRUE(screen);
  const auto& players = *Resources::Load<PlayerContainer>("Data/PlayerContainer");
  const float designed = players.speedRun;
  const auto search = screen->Object().FindChild("panel/_search")->Find<InputField>();
  search->changed.Raise("speed m");
  scene.Run(1);
  Tap("_rows/OptionSlider/slider");
  EXPECT_EQ(players.speedRun, 5);
  screen->ResetPreset();
  EXPECT_EQ(players.speedRun, designed);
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

TEST_F(LobbyTest, PlayersFindNoDevelopersTools) {
  IoCHelper::instantiate<SettingsPresenter, IGuiManager>()->Show();
  scene.Run(1);
  EXPECT_NE(TapOn("developer"), "");
}

}  // namespace
}  // namespace game

#include "game/bots/recording/PathPanel.h"

#include "engine/core/Files.h"
#include "engine/input/Input.h"
#include "game/battle/RespawnController.h"
#include "tests/TestBattle.h"

namespace game {
namespace {

TEST(PathPanel, SavesWhatOneHasWalked) {
  TestBattle battle;
  TestScene::Put("Spawns.prefab", R"({"components": {"RespawnsCollection": {"main": ["A", "B"]}}, "children": [
      {"name": "A", "components": {"RespawnController": {"team": "red"}}},
      {"name": "B", "position": [7, 1, 0], "components": {"RespawnController": {"team": "blue"}}}]})");
  SceneObject::Copy(*Resources::Load<SceneObject>("Spawns"));
  const auto panel = SceneObject::Copy(*Resources::Load<SceneObject>("Gui/Screens/BotPathPanel")).Find<PathPanel>();
  panel->Init(*battle.me);
  const auto spawns = panel->Object().FindChild("panel/allRespawnPointDropdown")->Find<Dropdown>();
  EXPECT_EQ(spawns->options, (std::vector<std::string>{"Red1", "Blue1"}));
  spawns->Set(1);
  EXPECT_EQ(battle.me->Object().Position(), Vec3(7, 1, 0));
  for (int i = 0; i < 2; ++i) {
    battle.me->Object().SetPosition({float(i), 0, 0});
    Input::Current().Press(KeyCode{'z'}, true);
    battle.scene.Frames();
    Input::Current().Press(KeyCode{'z'}, false);
    battle.scene.Frames();
  }
  panel->Object().Call("Save");
  const auto saved = ReadFile(Folders::Data() / "Resources/BotPath" / Scenes::Active().name / "path_1.json");
  ASSERT_TRUE(saved);
  const auto path = BotPath::FromJson(*saved);
  ASSERT_TRUE(path);
  EXPECT_EQ(path->Start(), Vec3(7, 1, 0));
  EXPECT_EQ(path->branches[0].points.size(), 2);
}

}  // namespace
}  // namespace game

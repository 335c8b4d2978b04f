#include "game/data/sheets/RuntimePresetUpdater.h"

#include <gtest/gtest.h>

#include "engine/net/Link.h"
#include "engine/testing/TestScene.h"
#include "game/data/Config.h"
#include "game/data/settings/SettingsModel.h"

namespace game {
namespace {

// Serves the designers' tables, of which only one is there.
struct Tables : Server {
  std::string asked;

  void Opened(int) override {}
  void Received(int, const Packet&) override {}
  void Closed(int) override {}
  void Step(double, double) override {}
  Answer Get(std::string_view target) override {
    asked += std::string(target.substr(target.find("&sheet=") + 7)) + "\n";
    if (!target.ends_with("Character%20settings")) return {};
    return {.status = 200, .body = "\"\",\"\"\n\"run\",\"6\""};
  }
};

TEST(RuntimePresetUpdater, RefreshesPresetsWhileADeveloperWantsIt) {
  TestScene::Put("General.asset", R"({"GeneralContainer": {}})");
  TestScene::Put("Player.asset", R"({"PlayerContainer": {"speedRun": 5}})");
  TestScene scene(R"([{"name": "Updater", "components": {"RuntimePresetUpdater": {
      "generalSettings": "General", "updateRate": 10, "playerContainers": ["Player"]}}}])");
  const auto tables = std::make_shared<Tables>();
  Servers::Set("tables", tables);
  Config::Instance().SheetsUrl = "server://tables";
  scene.Run(15);
  EXPECT_EQ(tables->asked, "");

  SettingsModel::Instance().SetDownloadPresets(true);
  scene.Run(5);
  EXPECT_EQ(tables->asked, "Balance%20model\nAuto%20aim%20and%20Auto%20shoot\nCharacter%20settings\n");
  EXPECT_EQ(Resources::Load<PlayerContainer>("Player")->speedRun, 6);
  tables->asked.clear();
  scene.Run(10);
  EXPECT_EQ(std::ranges::count(tables->asked, '\n'), 3);
}

}  // namespace
}  // namespace game

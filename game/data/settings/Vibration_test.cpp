#include "game/data/settings/Vibration.h"

#include <gtest/gtest.h>

#include "engine/core/Device.h"
#include "engine/testing/TestScene.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"

namespace game {
namespace {

TEST(Vibration, OnlyIfThePlayerWantsIt) {
  TestScene::Put("Settings/ClientSettingsPreset.asset", R"({"ClientSettingsPreset": {}})");
  TestScene scene;
  int felt = 0;
  Device::Current().vibrate = [&](int milliseconds) { felt += milliseconds; };
  Vibration::Vibrate(10);
  EXPECT_EQ(felt, 0) << "there are no settings yet";
  ClientSettingsInit(TheGame::ioc());
  Vibration::Vibrate(20);
  TheGame::ioc().getClass<IClientSettings>()->Controls().Vibration.SetValue(false);
  Vibration::Vibrate(40);
  EXPECT_EQ(felt, 20);
}

TEST(Vibration, PatternsRestFirstAndRepeatUntilTheyAreCancelled) {
  TestScene scene;
  std::vector<int> felt;
  Device::Current().vibrate = [&](int milliseconds) { felt.push_back(milliseconds); };
  Vibration::Vibrate({100, 200, 100, 300}, -1);
  EXPECT_TRUE(felt.empty());
  scene.Run(2);
  EXPECT_EQ(felt, (std::vector<int>{200, 300}));
  Vibration::Vibrate({0, 400, 500}, 1);
  scene.Run(2);
  Vibration::Cancel();
  scene.Run(2);
  EXPECT_EQ(felt, (std::vector<int>{200, 300, 400, 400, 400}));
}

}  // namespace
}  // namespace game

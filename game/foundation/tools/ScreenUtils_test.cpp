#include "game/foundation/tools/ScreenUtils.h"

#include <gtest/gtest.h>

#include "engine/core/Device.h"
#include "engine/render/Camera.h"
#include "engine/testing/TestScene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/TheGame.h"
#include "game/startup/ServiceTables.h"

namespace game {
namespace {

TEST(ScreenUtils, Angles) {
  const Vec3 ahead(0, 0, 1), right(1, 0, 0);
  EXPECT_NEAR(AngleUtils::angle360(ahead, ahead, right), 0, 0.1f);
  EXPECT_NEAR(AngleUtils::angle360(ahead, right, right), 90, 0.1f);
  EXPECT_NEAR(AngleUtils::angle360(ahead, -right, right), 270, 0.1f);
}

TEST(ScreenUtils, WhereThingsStandOnTheScreen) {
  TestScene scene;
  Camera& camera = scene.Add<Camera>();
  SceneObject& canvas = scene.Add<Canvas>().Object();
  UiRect& rect = SceneObject::Create("Mark", canvas).Add<UiRect>();
  rect.SetSize({800, 400});
  EXPECT_EQ(UIUtils::WorldToCanvas(rect, {0, 0, 10}, camera), Vec2(0));
  EXPECT_GT(UIUtils::WorldToCanvas(rect, {1, 0, 10}, camera).x, 0);
  EXPECT_EQ(UIUtils::WorldToCanvas(rect, {0, 0, -10}, camera), Vec2(-900));

  EXPECT_TRUE(UIUtils::InScreen(rect));
  rect.SetAnchoredPosition({600, 0});
  EXPECT_FALSE(UIUtils::InScreen(rect)) << "its right edge is outside";
}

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

}  // namespace
}  // namespace game

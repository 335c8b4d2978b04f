#include <gtest/gtest.h>

#include <filesystem>
#include <regex>
#include <set>

#include "engine/assets/Asset.h"
#include "engine/audio/Sounds.h"
#include "engine/core/Device.h"
#include "engine/core/Files.h"
#include "engine/input/Input.h"
#include "engine/testing/TestScene.h"
#include "engine/ui/Hand.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/ServiceTables.h"
#include "game/gui/GuiController.h"

namespace game {
namespace {

struct SettingsTest : testing::Test {
  SettingsTest() {
    ControllersManager::Init();
    TheGame::SetServices(ServiceInitializers);
    SceneObject::Copy(*Resources::Load<SceneObject>("Gui/StaticCanvas"));
    screen = Gui().Show("NewSettingsScreen");
    scene.Run(1);
  }
  void Tap(const char* path, float across = 0.5f) {
    const auto corners = RectOf(*screen->Object().FindChild(path))->WorldCorners();
    Input::Current().Tap(Vec2(Lerp(corners[0].x, corners[2].x, across), (corners[0].y + corners[2].y) / 2));
    scene.Frames(3);
  }
  TestScene scene{"[]", "build/content"};
  Ref<GuiControllerBase> screen;
  IClientSettings& Settings() { return *TheGame::ioc().getClass<IClientSettings>(); }
};

TEST_F(SettingsTest, AChangeIsStoredAtOnce) {
  Tap("controlsTab");
  const bool before = Settings().Controls().AutoShoot;
  Tap("controls/page/row2/autoShoot");
  EXPECT_EQ(Settings().Controls().AutoShoot, !before);
  Tap("controls/page/camerSens/steps/slider", 0.2f);
  const float dragged = Settings().Controls().CameraSens;
  EXPECT_NEAR(dragged, 4, 0.4f);
  Tap("controls/page/camerSens/steps/more");
  EXPECT_NEAR(Settings().Controls().CameraSens, dragged + 0.5f, 0.1f);
  Tap("graphicsTab");
  Tap("graphics/page/quality/low");
  EXPECT_EQ(Settings().Graphics().QualityLevel.Value(), "low");
  Gui().Close(*screen, false);
  screen = Gui().Show("NewSettingsScreen");
  scene.Run(1);
  const auto shown = [&](const char* path) { return screen->Object().FindChild(path); };
  EXPECT_EQ(shown("controls/page/camerSens/steps/slider")->Find<Slider>()->Value(), Settings().Controls().CameraSens);
  EXPECT_TRUE(shown("graphics/page/quality/low")->Find<Toggle>()->IsOn());
  EXPECT_EQ(shown("controls/page/row2/autoShoot")->Find<Toggle>()->IsOn(), !before);
  EXPECT_EQ(shown("controls/page/row1/autoAim")->Find<Toggle>()->IsOn(), Settings().Controls().AutoAim);
}

TEST_F(SettingsTest, EachHasItsControl) {
  // Some settings have a control elsewhere, others have none yet.
  const std::set<std::string> elsewhere{"SETTINGS_LAYOUT_CONFIG", "SETTINGS_USE_60FPS", "SETTINGS_PUSH_NOTIFY"};
  const std::string screens = *ReadFile("content/resources/Gui/Screens/Settings/NewSettingsScreen.ui");
  const std::string values = *ReadFile("game/data/settings/IClientSettings.h");
  static const std::regex value("SettingValue<[\\w:]+> \\w+\\{\"(\\w+)\"");
  for (std::sregex_iterator found(values.begin(), values.end(), value), end; found != end; ++found) {
    const std::string key = found->str(1);
    const bool hasControl = screens.find("setting=" + key) != screens.npos;
    EXPECT_TRUE(hasControl || elsewhere.contains(key)) << key << " has no control in NewSettingsScreen.ui";
  }
  EXPECT_EQ(scene.Errors(), "") << "and each control its setting";
}

TEST_F(SettingsTest, ControlsAreThoseOfTheDevice) {
  const auto seenWith = [&](bool fingers, bool keys) {
    Device::Current().hasTouchScreen = fingers;
    Device::Current().hasKeyboard = keys;
    Gui().Close(*screen, false);
    screen = Gui().Show("NewSettingsScreen");
    scene.Frames(2);
    std::string seen;
    for (const std::string path : {"row1/autoAim", "row2/autoShoot", "row4/vibration", "row4/layout", "keys"})
      if (screen->Object().FindChild("controls/page/" + path)->IsActive()) seen += path + " ";
    return seen;
  };
  EXPECT_EQ(seenWith(/*fingers=*/true, /*keys=*/false), "row1/autoAim row2/autoShoot row4/vibration row4/layout ");
  EXPECT_EQ(seenWith(/*fingers=*/false, /*keys=*/true), "keys ");
}

TEST_F(SettingsTest, LeadFurther) {
  std::string opened;
  Device::Current().openUrl = [&](std::string_view url) { opened += url.substr(url.rfind('/')); };
  EXPECT_EQ(TapOn("support"), "");
  scene.Frames(3);
  Tap("socialTab");
  for (const char* page : {"community", "news"}) {
    EXPECT_EQ(TapOn(page), "");
    scene.Frames(3);
  }
  EXPECT_EQ(opened, "/support/community/news");
  Tap("controlsTab");
  Tap("controls/page/row4/layout");
  EXPECT_EQ(Gui().LastOpenedGui(), "ButtonConfiguratorScreen");
}

TEST_F(SettingsTest, NoSoundIsLoudForWhoWantsNone) {
  SceneObject::Copy(*Resources::Load<SceneObject>("Audio/Board"));
  scene.Run(1);
  Settings().Sound().SoundLevel.SetValue(0);
  int count = 0;
  for (const auto& file : std::filesystem::recursive_directory_iterator("build/content/resources/Audio/AudioGroups")) {
    if (!file.is_regular_file()) continue;
    const std::string path = file.path().lexically_relative("build/content/resources").replace_extension();
    const Ref<SceneObject> group = SceneObject::Copy(*Resources::Load<SceneObject>(path));
    EXPECT_LE(Sounds::Loudness(group->Find<SoundGroup>()->bus), 0.011f) << path;
    ++count;
  }
  EXPECT_GT(count, 0);
}

TEST_F(SettingsTest, OnePageIsSeenAtATime) {
  const auto seen = [&] {
    std::string pages;
    for (const std::string page : {"common", "controls", "graphics", "sound", "social"})
      if (screen->Object().FindChild(page)->Find<Canvas>()->IsEnabled()) pages += page + " ";
    return pages;
  };
  EXPECT_EQ(seen(), "common ");
  EXPECT_FALSE(Scenes::FindNamed("onlyInLobby")) << "one is there";
  Tap("soundTab");
  EXPECT_EQ(seen(), "sound ");
}

}  // namespace
}  // namespace game

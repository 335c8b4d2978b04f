#include <gtest/gtest.h>
#include <thread>

#include <csignal>
#include <filesystem>

#include "engine/audio/Sounds.h"
#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/Preferences.h"
#include "engine/testing/TestScene.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/tools/Format.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"

namespace game {
namespace {

constexpr IServiceInitializer Services[] = {ClientSettingsInit};

struct ClientSettingsTest : testing::Test {
  ClientSettingsTest() {
    TestScene::Put("Settings/ClientSettingsPreset.asset", R"({"ClientSettingsPreset": {"cameraSens": 6}})");
    TestScene::Put("Audio/Mixer.asset", R"({"Mixer": {"parameters": {"SFX": -3}}})");
    m_scene = std::make_unique<TestScene>(R"([{"name": "Sounds", "components": {"SoundBoard": {
        "buses": [{"name": "SFX", "mixer": "Audio/Mixer"}]}}}])");
    ControllersManager::Init();
    TheGame::SetServices(Services);
  }
  IClientSettings& Settings() { return *TheGame::ioc().getClass<IClientSettings>(); }
  float Loudness() { return Resources::Load<Mixer>("Audio/Mixer")->Heard("SFX"); }

  std::unique_ptr<TestScene> m_scene;
};

TEST_F(ClientSettingsTest, AChangeIsStoredThenTold) {
  std::string story;
  IClientSettings& settings = Settings();
  EXPECT_EQ(settings.Controls().CameraSens, 6);
  EXPECT_TRUE(settings.Controls().AutoShoot);
  EXPECT_FALSE(Preferences::Has("SETTINGS_AUTO_SHOOT"));

  IClientSettings::OptionStored() +=
      [&](std::string_view key, std::string_view value) { story += Format("{0}={1} ", key, value); };
  settings.Changed += [&] { story += "settings "; };
  Broadcaster::On<SettingsChanged>() += [&]() { story += "bus "; };
  settings.Controls().AutoShoot.Changed += [&](bool on) { story += on ? "on " : "off "; };
  settings.Controls().AutoShoot.SetValue(false);
  settings.Controls().AutoShoot.SetValue(false);
  EXPECT_EQ(story, "SETTINGS_AUTO_SHOOT=False settings bus off ");
  EXPECT_EQ(Preferences::GetInt("SETTINGS_AUTO_SHOOT"), 1);
}

TEST_F(ClientSettingsTest, OutlastTheServices) {
  Settings().Common().Language.SetValue("ru");
  Settings().Controls().CameraSens.SetValue(2.5f);
  TheGame::ioc().RemoveAll();
  EXPECT_EQ(Settings().Common().Language.Value(), "ru");
  EXPECT_EQ(Settings().Controls().CameraSens, 2.5f);
}

// Players' devices have their settings stored under these keys.
TEST_F(ClientSettingsTest, EachIsAsPlayersHaveLeftIt) {
  using Controls = IClientSettings::ControlsGroup;
  const std::pair<const char*, SettingValue<bool> Controls::*> switches[] = {
      {"SETTINGS_AUTO_SHOOT", &Controls::AutoShoot},
      {"SETTINGS_AUTO_AIM", &Controls::AutoAim},
      {"SETTINGS_AUTO_SWAP_WEAPONS", &Controls::AutoChangeWeapon},
      {"SETTINGS_DO_NET_AUTO_CHANGE_TO_SNIPER", &Controls::DoNotAutoChangeToSniper},
      {"SETTINGS_SHOW_OTHER_KILLS", &Controls::ShowOtherKills},
      {"SETTING_VIBRATION", &Controls::Vibration},
      {"SETTING_AUTO_KNIFE", &Controls::AutoKnife}};
  for (const auto& [key, value] : switches) {
    const bool before = Settings().Controls().*value;
    PlayerPrefsWrapper::SetBool(key, !before);
    TheGame::ioc().RemoveAll();
    EXPECT_EQ(Settings().Controls().*value, !before) << key;
  }
  for (const char* key : {"SETTINGS_LAYOUT_CONFIG", "SETTINGS_LANG", "SETTINGS_QUALITY"})
    PlayerPrefsWrapper::SetString(key, key);
  PlayerPrefsWrapper::SetFloat("SETTINGS_MUSUC_LEVEL", 0.25f);
  PlayerPrefsWrapper::SetBool("SETTINGS_USE_60FPS", true);
  PlayerPrefsWrapper::SetBool("SETTINGS_PUSH_NOTIFY", false);
  TheGame::ioc().RemoveAll();
  EXPECT_EQ(Settings().Controls().LayoutConfiguration.Value(), "SETTINGS_LAYOUT_CONFIG");
  EXPECT_EQ(Settings().Common().Language.Value(), "SETTINGS_LANG");
  EXPECT_EQ(Settings().Graphics().QualityLevel.Value(), "SETTINGS_QUALITY");
  EXPECT_EQ(Settings().Sound().MusicLevel, 0.25f);
  EXPECT_TRUE(Settings().Graphics().Use60FPS);
  EXPECT_FALSE(Settings().Common().Notifications);
}

TEST_F(ClientSettingsTest, VolumesWaitForTheSounds) {
  Preferences::Set("SETTINGS_SOUND_LEVEL", 0.5f);
  Settings();
  EXPECT_EQ(Loudness(), -3);
  m_scene->Frames(2);
  EXPECT_EQ(Loudness(), -20);
  float atChange = 0;
  Settings().Changed += [&] { atChange = Loudness(); };
  Settings().Sound().SoundLevel.SetValue(0);
  EXPECT_EQ(atChange, -40);
  Settings().Sound().MusicLevel.SetValue(0.25f);
  EXPECT_EQ(Sounds::Board()->musicVolume, 0.25f);
}

// The game in a process of its own, killed six seconds after a change.
[[noreturn]] void ChangeAndDie(const std::filesystem::path& data) {
  Engine engine({.content = data, .data = data, .fixedFrame = 1 / 60.0});
  Services[0](TheGame::ioc());
  ControllersManager::Init();
  TheGame::ioc().getClass<IClientSettings>()->Controls().CameraSens.SetValue(3.7f);
  for (int i = 0; i < 6 * 60; ++i) engine.Step(1 / 60.0);
  std::this_thread::sleep_for(std::chrono::milliseconds(500));  // the disk needs real time, unlike the frames
  raise(SIGKILL);
  std::abort();
}

TEST(ClientSettingsDeathTest, OutlastAKill) {
  const TemporaryFolder data;
  EXPECT_EXIT(ChangeAndDie(data.Path()), testing::KilledBySignal(SIGKILL), "");
  Engine engine({.content = data.Path(), .data = data.Path(), .fixedFrame = 1 / 60.0});
  EXPECT_EQ(Preferences::GetFloat("SETTINGS_CAMERA_SENS"), 3.7f);
}

}  // namespace
}  // namespace game

#include "game/data/settings/SettingsModel.h"

#include <gtest/gtest.h>

#include "engine/core/Preferences.h"
#include "engine/testing/TestScene.h"
#include "game/data/players/InputSettingsContainer.h"

namespace game {
namespace {

struct SettingsModelTest : testing::Test {
  SettingsModelTest() {
    TestScene::Put("SettingsPresets/A.asset", R"({"SettingsConfigPreset": {"Id": 10, "MaxHp": 10}})");
    TestScene::Put("SettingsPresets/B.asset", R"({"SettingsConfigPreset": {"Id": 2, "MaxHp": 2, "SpeedMove": 3,
        "FOVWeapon": 0, "OutlineFill": true, "PistolData": {"Damage": 7}}})");
    m_scene = std::make_unique<TestScene>();
  }
  std::unique_ptr<TestScene> m_scene;
};

TEST_F(SettingsModelTest, SetsComeFromPresetsInTheirOrder) {
  const SettingsData& current = SettingsModel::Instance().CurrentConfig();
  EXPECT_EQ(current.MaxHp, 2);
  EXPECT_EQ(current.SpeedRun, 3);
  EXPECT_EQ(current.PistolData.Damage, 7);
  EXPECT_FALSE(current.OutlineFill);
  EXPECT_EQ(current.Id, "SavedSettingsConfig0");
  EXPECT_EQ(Preferences::GetInt("SelectedSettingsConfig", -1), 0);
}

TEST_F(SettingsModelTest, WhatIsSavedComesBackAndDamageDoesNot) {
  SettingsModel model;
  model.SelectConfig(1);
  model.CurrentConfig().KnifeData.Damage = 5;
  model.SaveSettings();
  EXPECT_EQ(model.DefaultConfigs()[1].KnifeData.Damage, 700);
  EXPECT_EQ(SettingsModel().CurrentConfig().KnifeData.Damage, 5);

  Preferences::Set("SavedSettingsConfig1", std::string_view("{\"MaxHp\": \"many\"}"));
  Preferences::Set("SelectedSettingsConfig", 1);
  EXPECT_EQ(SettingsModel().CurrentConfig().MaxHp, 10);
  const std::string log = m_scene->Log();
  EXPECT_EQ(std::ranges::count(log, '\n'), 1) << log;
  Preferences::Set("SelectedSettingsConfig", 7);
  EXPECT_EQ(SettingsModel().CurrentConfig().MaxHp, 2);
  Preferences::Set("SavedSettingsConfig0", std::string_view("{\"FOVWeapon\": 30}"));
  SettingsModel renewed;
  EXPECT_EQ(renewed.CurrentConfig().FOVWeapon, 0) << "the standard of old sets had no effect";
  renewed.CurrentConfig().FOVWeapon = 30;
  renewed.SaveSettings();
  EXPECT_EQ(SettingsModel().CurrentConfig().FOVWeapon, 30) << "which today somebody may want";
}

TEST_F(SettingsModelTest, AResetTouchesOneSet) {
  SettingsModel& model = SettingsModel::Instance();
  model.SetDownloadPresets(true);
  model.CurrentConfig().MaxHp = 50;
  model.SelectConfig(1);
  model.CurrentConfig().JoystickHDeadZone = 25;
  EXPECT_EQ(JoystickContainer().DeadZoneHAngle(), 25);
  model.ResetConfig();
  EXPECT_EQ(JoystickContainer().DeadZoneHAngle(), 10);
  EXPECT_EQ(model.SavedConfigs()[0].MaxHp, 50);
  EXPECT_FALSE(model.DownloadPresets());
}

}  // namespace
}  // namespace game

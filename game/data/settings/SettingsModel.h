#pragma once
#include <string>
#include <vector>

#include "game/data/SerializableContainer.h"

namespace game {

// Tuning of the pistol and the knife in a settings set.
struct WeaponData {
  int Damage = 0;
  float AttackSpeed = 0, AutoAimDistance = 0, AutoAimRadius = 0;
  bool InfiniteAmmo = false;
  float EffectiveDistance = 0, MaxDistance = 0, AccuracyDefault = 0, AccuracyMove = 0, AccuracyAim = 0;
  int ClipAmmo = 0, MaxAmmo = 0;
  float SpeedPenaltyMove = 0, SpeedPenaltyAim = 0, ReloadSpeed = 0;

  static void Fields(auto&& field) {
    using T = WeaponData;
    field("Damage", &T::Damage);
    field("AttackSpeed", &T::AttackSpeed);
    field("AutoAimDistance", &T::AutoAimDistance);
    field("AutoAimRadius", &T::AutoAimRadius);
    field("InfiniteAmmo", &T::InfiniteAmmo);
    field("EffectiveDistance", &T::EffectiveDistance);
    field("MaxDistance", &T::MaxDistance);
    field("AccuracyDefault", &T::AccuracyDefault);
    field("AccuracyMove", &T::AccuracyMove);
    field("AccuracyAim", &T::AccuracyAim);
    field("ClipAmmo", &T::ClipAmmo);
    field("MaxAmmo", &T::MaxAmmo);
    field("SpeedPenaltyMove", &T::SpeedPenaltyMove);
    field("SpeedPenaltyAim", &T::SpeedPenaltyAim);
    field("ReloadSpeed", &T::ReloadSpeed);
  }
};
struct MeleeData {
  int Damage = 700;
  float ActivationDistance = 2.5f, DeactivationDistance = 3.5f, ActivationAngle = 45, DeactivationAngle = 70;

  static void Fields(auto&& field) {
    using T = MeleeData;
    field("Damage", &T::Damage);
    field("ActivationDistance", &T::ActivationDistance);
    field("DeactivationDistance", &T::DeactivationDistance);
    field("ActivationAngle", &T::ActivationAngle);
    field("DeactivationAngle", &T::DeactivationAngle);
  }
};

enum class CameraStyle { Direct, Inertial };
struct CameraStyleData {
  CameraStyle Type = CameraStyle::Inertial;
  float DeltaMax = 150, DeltaMin = 0.05f, DeltaToReact = 0.01f, SmallNumbersMultipler = 1;

  static void Fields(auto&& field) {
    using T = CameraStyleData;
    field("Type", &T::Type);
    field("DeltaMax", &T::DeltaMax);
    field("DeltaMin", &T::DeltaMin);
    field("DeltaToReact", &T::DeltaToReact);
    field("SmallNumbersMultipler", &T::SmallNumbersMultipler);
  }
};

// One set of a developer's tuning, stored as JSON in this order.
struct SettingsData {
  std::string Id;
  int FOVPlayer = 60, FOVWeapon = 30;
  float SpeedRun = 4;
  bool Blur = false;
  float Gravity = 100;
  int AidKit = 1, ExtraWeapon = 1;
  bool BattleUIEnabled = true, ShootOnRightSideClick = true, DynamicJoystick = true;
  bool NewWeaponSelection = false, DownloadPresets = false;
  int MaxHp = 1000, MaxArmor = 500;
  float StrafePenalty = 0.2f, BackPenalty = 0.3f;
  bool Invincibility = false;
  float Jump = 0, SpeedBuff = 0.2f, JoystickForwardAngle = 50;
  bool Outline = true, OutlineFill = true;
  float OutlineAlpha = 1, StrokeAlpha = 1;
  int MatchDuration = 300, ProbabilityHit = 50;
  bool IsBackupWeaponActive = true;
  float InterpolationDistance = 5;
  int AfkTime = 120;
  float DeathTime = 1.2f;
  bool SyncTracers = true;
  float Camera60Sens = 10, Camera60SpeedChange = 19, Camera60SpeedRotate = 34, CameraDropSens = 10;
  float CameraDropSpeedChange = 19, CameraDropSpeedRotate = 34;
  bool SettingsBotPreset = false;
  float CreateBotsMinTime = 5, CreateBotsDuration = 120;
  bool ReloadOnChangeWeapon = true;
  WeaponData PistolData;
  MeleeData KnifeData;
  CameraStyleData CameraStyle;
  float JoystickHDeadZone = 10, JoystickVDeadZone = 0;
  bool ShowWeaponSparksGraphics = false;
  float UIKillAnimationDelay = 0;

  static void Fields(auto&& field) {
    using T = SettingsData;
    field("Id", &T::Id);
    field("FOVPlayer", &T::FOVPlayer);
    field("FOVWeapon", &T::FOVWeapon);
    field("SpeedRun", &T::SpeedRun);
    field("Blur", &T::Blur);
    field("Gravity", &T::Gravity);
    field("AidKit", &T::AidKit);
    field("ExtraWeapon", &T::ExtraWeapon);
    field("BattleUIEnabled", &T::BattleUIEnabled);
    field("ShootOnRightSideClick", &T::ShootOnRightSideClick);
    field("DynamicJoystick", &T::DynamicJoystick);
    field("NewWeaponSelection", &T::NewWeaponSelection);
    field("DownloadPresets", &T::DownloadPresets);
    field("MaxHp", &T::MaxHp);
    field("MaxArmor", &T::MaxArmor);
    field("StrafePenalty", &T::StrafePenalty);
    field("BackPenalty", &T::BackPenalty);
    field("Invincibility", &T::Invincibility);
    field("Jump", &T::Jump);
    field("SpeedBuff", &T::SpeedBuff);
    field("JoystickForwardAngle", &T::JoystickForwardAngle);
    field("Outline", &T::Outline);
    field("OutlineFill", &T::OutlineFill);
    field("OutlineAlpha", &T::OutlineAlpha);
    field("StrokeAlpha", &T::StrokeAlpha);
    field("MatchDuration", &T::MatchDuration);
    field("ProbabilityHit", &T::ProbabilityHit);
    field("IsBackupWeaponActive", &T::IsBackupWeaponActive);
    field("InterpolationDistance", &T::InterpolationDistance);
    field("AfkTime", &T::AfkTime);
    field("DeathTime", &T::DeathTime);
    field("SyncTracers", &T::SyncTracers);
    field("Camera60Sens", &T::Camera60Sens);
    field("Camera60SpeedChange", &T::Camera60SpeedChange);
    field("Camera60SpeedRotate", &T::Camera60SpeedRotate);
    field("CameraDropSens", &T::CameraDropSens);
    field("CameraDropSpeedChange", &T::CameraDropSpeedChange);
    field("CameraDropSpeedRotate", &T::CameraDropSpeedRotate);
    field("SettingsBotPreset", &T::SettingsBotPreset);
    field("CreateBotsMinTime", &T::CreateBotsMinTime);
    field("CreateBotsDuration", &T::CreateBotsDuration);
    field("ReloadOnChangeWeapon", &T::ReloadOnChangeWeapon);
    field("PistolData", &T::PistolData);
    field("KnifeData", &T::KnifeData);
    field("CameraStyle", &T::CameraStyle);
    field("JoystickHDeadZone", &T::JoystickHDeadZone);
    field("JoystickVDeadZone", &T::JoystickVDeadZone);
    field("ShowWeaponSparksGraphics", &T::ShowWeaponSparksGraphics);
    field("UIKillAnimationDelay", &T::UIKillAnimationDelay);
  }
};

// A set as the build brings it. Its lists of fields and defaults differ a little.
struct SettingsConfigPreset : SerializableContainer, SettingsData {
  SettingsConfigPreset();

  static void Fields(auto&& field) {
    SettingsData::Fields(field);
    field("SpeedMove", &SettingsData::SpeedRun);
  }
};

// The sets, each as the build brings it and as a developer left it, and the one in force.
class SettingsModel {
 public:
  static SettingsModel& Instance();
  SettingsModel();

  // The selected one. Changed a field: call SelectConfig with it.
  SettingsData& CurrentConfig() { return m_saved[static_cast<std::size_t>(m_selected)]; }
  Event<> SettingsChanged;
  bool ShowNewArsenal = true;  // false: weapons are chosen on the simple screen. Not kept

  const std::vector<SettingsData>& DefaultConfigs() const { return m_defaults; }
  const std::vector<SettingsData>& SavedConfigs() const { return m_saved; }
  int SelectedConfigIndex() const { return m_selected; }
  bool DownloadPresets() const { return m_downloadPresets; }
  void SetDownloadPresets(bool);

  void SelectConfig(const SettingsData&);
  void SelectConfig(int index);
  void OverwriteConfig(const SettingsData&);  // the selected one
  void ResetConfig();                         // to what the build brings
  void SaveSettings();

 private:
  std::vector<SettingsData> m_defaults, m_saved;  // never empty
  int m_selected = 0;
  bool m_downloadPresets = false;
};

}  // namespace game

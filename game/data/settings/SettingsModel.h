#pragma once
#include <string>
#include <vector>

#include "game/data/SerializableContainer.h"

namespace game {

enum class CameraStyle { Direct, Inertial };
struct CameraStyleData {
  CameraStyle Type = CameraStyle::Inertial;
  float DeltaMax = 150, DeltaMin = 0.05f, DeltaToReact = 0.01f, SmallNumbersMultipler = 1;

  static void Fields(auto&& field) {
    using T = CameraStyleData;
    field(Names<&T::Type, &T::DeltaMax, &T::DeltaMin, &T::DeltaToReact, &T::SmallNumbersMultipler>);
  }
};

// One set of a developer's tuning, stored as JSON in this order.
struct SettingsData {
  std::string Id;
  int FOVPlayer = 60;
  float SpeedRun = 4;
  float Gravity = 100;
  int ExtraWeapon = 1;
  bool BattleUIEnabled = true, ShootOnRightSideClick = true, DynamicJoystick = true;
  bool NewWeaponSelection = false;
  int MaxHp = 1000, MaxArmor = 500;
  float StrafePenalty = 0.2f, BackPenalty = 0.3f;
  float Jump = 0, JoystickForwardAngle = 50;
  bool Outline = true, OutlineFill = true;
  float OutlineAlpha = 1, StrokeAlpha = 1;
  int MatchDuration = 300, ProbabilityHit = 50;
  float DeathTime = 1.2f;
  bool SyncTracers = true;
  float Camera60Sens = 10, Camera60SpeedChange = 19, Camera60SpeedRotate = 34;
  float CameraDropSens = 10, CameraDropSpeedChange = 19, CameraDropSpeedRotate = 34;
  CameraStyleData CameraStyle;
  float JoystickHDeadZone = 10, JoystickVDeadZone = 0;
  bool ShowWeaponSparksGraphics = false;
  float UIKillAnimationDelay = 0;

  static void Fields(auto&& field) {
    using T = SettingsData;
    field(Names<&T::Id, &T::FOVPlayer, &T::SpeedRun, &T::Gravity, &T::ExtraWeapon, &T::BattleUIEnabled,
                &T::ShootOnRightSideClick, &T::DynamicJoystick, &T::NewWeaponSelection, &T::MaxHp, &T::MaxArmor,
                &T::StrafePenalty, &T::BackPenalty, &T::Jump, &T::JoystickForwardAngle, &T::Outline, &T::OutlineFill,
                &T::OutlineAlpha, &T::StrokeAlpha, &T::MatchDuration, &T::ProbabilityHit, &T::DeathTime,
                &T::SyncTracers, &T::Camera60Sens, &T::Camera60SpeedChange, &T::Camera60SpeedRotate, &T::CameraDropSens,
                &T::CameraDropSpeedChange, &T::CameraDropSpeedRotate, &T::CameraStyle, &T::JoystickHDeadZone,
                &T::JoystickVDeadZone, &T::ShowWeaponSparksGraphics, &T::UIKillAnimationDelay>);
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

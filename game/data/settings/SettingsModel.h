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
};
struct MeleeData {
  int Damage = 700;
  float ActivationDistance = 2.5f, DeactivationDistance = 3.5f, ActivationAngle = 45, DeactivationAngle = 70;
};

enum class CameraStyle { Direct, Inertial };
struct CameraStyleData {
  CameraStyle Type = CameraStyle::Inertial;
  float DeltaMax = 150, DeltaMin = 0.05f, DeltaToReact = 0.01f, SmallNumbersMultipler = 1;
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

  // The field of view for weapons: FOVWeapon, if that is set, else the given one.
  int FovOf(int weapons) const { return FOVWeapon > 0 ? FOVWeapon : weapons; }

  static void Fields(auto&& field) {
    using T = SettingsData;
    field(Names<&T::Id, &T::FOVPlayer, &T::FOVWeapon, &T::SpeedRun, &T::Blur, &T::Gravity, &T::AidKit, &T::ExtraWeapon,
                &T::BattleUIEnabled, &T::ShootOnRightSideClick, &T::DynamicJoystick, &T::NewWeaponSelection,
                &T::DownloadPresets, &T::MaxHp, &T::MaxArmor, &T::StrafePenalty, &T::BackPenalty, &T::Invincibility,
                &T::Jump, &T::SpeedBuff, &T::JoystickForwardAngle, &T::Outline, &T::OutlineFill, &T::OutlineAlpha,
                &T::StrokeAlpha, &T::MatchDuration, &T::ProbabilityHit, &T::IsBackupWeaponActive,
                &T::InterpolationDistance, &T::AfkTime, &T::DeathTime, &T::SyncTracers, &T::Camera60Sens,
                &T::Camera60SpeedChange, &T::Camera60SpeedRotate, &T::CameraDropSens, &T::CameraDropSpeedChange,
                &T::CameraDropSpeedRotate, &T::SettingsBotPreset, &T::CreateBotsMinTime, &T::CreateBotsDuration,
                &T::ReloadOnChangeWeapon, &T::PistolData, &T::KnifeData, &T::CameraStyle, &T::JoystickHDeadZone,
                &T::JoystickVDeadZone, &T::ShowWeaponSparksGraphics, &T::UIKillAnimationDelay>);
  }
};

// A set of settings as the build brings it. Its fields and defaults differ a little from those of saved sets.
struct SettingsConfigPreset : SerializableContainer, SettingsData {
  SettingsConfigPreset();

  static void Fields(auto&& field) {
    SettingsData::Fields(field);
    field("SpeedMove", &SettingsData::SpeedRun);
  }
};

// A developer's sets of tuning values, one of which is selected. Each set is kept twice: as the build brings it, and as
// the developer left it.
class SettingsModel {
 public:
  static SettingsModel& Instance();
  SettingsModel();

  // The selected set. Whoever changes a field of it then calls SelectConfig(CurrentConfig()).
  SettingsData& CurrentConfig() { return m_saved[static_cast<std::size_t>(m_selected)]; }
  Event<> SettingsChanged;
  bool ShowNewArsenal = true;  // false: weapons are chosen on the simple screen; not saved

  const std::vector<SettingsData>& DefaultConfigs() const { return m_defaults; }
  const std::vector<SettingsData>& SavedConfigs() const { return m_saved; }
  int SelectedConfigIndex() const { return m_selected; }
  bool DownloadPresets() const { return m_downloadPresets; }
  void SetDownloadPresets(bool);

  void SelectConfig(const SettingsData&);
  void SelectConfig(int index);
  void OverwriteConfig(const SettingsData&);  // replaces the selected set
  void ResetConfig();                         // gives the selected set the build's values again
  void ResetAllSettings();                    // resets every set, and deletes all that this device has stored
  void SaveSettings();

 private:
  std::vector<SettingsData> m_defaults, m_saved;  // never empty
  int m_selected = 0;
  bool m_downloadPresets = false;
};

}  // namespace game

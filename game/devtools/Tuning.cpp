#include "game/devtools/Tuning.h"

#include <algorithm>
#include <iterator>

#include "engine/core/Engine.h"
#include "game/data/players/PlayerContainer.h"
#include "game/data/settings/IClientSettings.h"
#include "game/data/weapons/SupportAimSettingsContainer.h"
#include "game/devtools/TunedRecord.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/rendering/CinderPipelineAsset.h"
#include "game/rendering/GraphicsManager.h"

namespace game {
namespace {

// The names that a field has in the developer's set (SettingsData) and in PlayerContainer.
using OfPlayer = std::pair<std::string_view, std::string_view>;
constexpr OfPlayer OfPlayers[] = {
    {"SpeedRun", "speedRun"},
    {"StrafePenalty", "moveSidePenalty"},
    {"BackPenalty", "moveBackPenalty"},
    {"JoystickForwardAngle", "maxForwardAngle"},
    {"MaxHp", "maxHp"},
    {"MaxArmor", "maxArmor"},
    {"Invincibility", "isInvincible"},
    {"Camera60Sens", "camera60fps.cameraSens"},
    {"Camera60SpeedChange", "camera60fps.speedChange"},
    {"Camera60SpeedRotate", "camera60fps.speedRotate"},
    {"CameraDropSens", "cameraDropSettings.cameraSens"},
    {"CameraDropSpeedChange", "cameraDropSettings.speedChange"},
    {"CameraDropSpeedRotate", "cameraDropSettings.speedRotate"},
};

PlayerContainer& Players() { return *Resources::Load<PlayerContainer>("Data/PlayerContainer"); }

// How far away a target must be, in metres, for the help with aiming to have its full speed; nearer it is slower.
float& AimHelpDistance() {
  const auto help = Resources::Load<SupportAimSettingsContainer>("Data/SupportAimSettingsContainer");
  return help->supportAimSharedSettingsContainer.distanceThreshold;
}

SettingsData Design(SettingsData set) {
  for (const auto& [ours, theirs] : OfPlayers) TunedRecord(set).Set(ours, TunedRecord(Players()).Get(theirs));
  set.InterpolationDistance = AimHelpDistance();
  if (const auto graphics = GraphicsManager::Instance()) {
    set.Outline = graphics->OutlineEnabled();
    set.OutlineFill = graphics->StrokesEnabled();
    set.OutlineAlpha = graphics->OutlineAlpbha();
    set.StrokeAlpha = graphics->StrokesAlpbha();
  }
  return set;
}

void ApplyToPicture(const SettingsData& set) {
  if (const auto pipeline = CinderPipelineAsset::Current()) pipeline->DOF = set.Blur;
  const auto graphics = GraphicsManager::Instance();
  if (!graphics) return;
  graphics->SetOutlineEnabled(set.Outline);
  graphics->SetStrokesEnabled(set.OutlineFill);
  graphics->SetOutlineAlpbha(set.OutlineAlpha);
  graphics->SetStrokesAlpbha(set.StrokeAlpha);
}

}  // namespace

Tuning& Tuning::Current() {
  static Global<Tuning> tuning;
  return *tuning;
}

Tuning::Tuning() {
  SettingsModel& model = SettingsModel::Instance();
  std::ranges::transform(model.DefaultConfigs(), std::back_inserter(m_designed), Design);
  Begin();
  Apply();
  model.SettingsChanged += {this, &Tuning::Apply};
}

void Tuning::Begin() {
  SettingsModel& model = SettingsModel::Instance();
  if (!PlayerPrefsWrapper::HasKey(model.CurrentConfig().Id)) model.OverwriteConfig(Designed());
}

const SettingsData& Tuning::Designed() const {
  return m_designed[static_cast<std::size_t>(SettingsModel::Instance().SelectedConfigIndex())];
}

void Tuning::Select(int index) {
  Save();
  SettingsModel::Instance().SelectConfig(index);
  Begin();
}

void Tuning::Save() {
  SettingsModel& model = SettingsModel::Instance();
  SettingsData designed = Designed();
  designed.Id = model.CurrentConfig().Id;
  if (WriteJson(model.CurrentConfig()) != WriteJson(designed)) return model.SaveSettings();
  PlayerPrefsWrapper::Delete(designed.Id);
}

void Tuning::Reset() {
  SettingsModel::Instance().ResetConfig();
  SettingsModel::Instance().OverwriteConfig(Designed());
}

void Tuning::ResetAll() {
  SettingsModel::Instance().ResetAllSettings();
  Begin();
}

bool Tuning::IsFromTables(std::string_view field) {
  return SettingsModel::Instance().DownloadPresets() && std::ranges::count(OfPlayers, field, &OfPlayer::first);
}

void Tuning::Apply() {
  SettingsData& set = SettingsModel::Instance().CurrentConfig();
  AimHelpDistance() = set.InterpolationDistance;
  ApplyToPicture(set);
  if (!SettingsModel::Instance().DownloadPresets()) {
    for (const auto& [ours, theirs] : OfPlayers) TunedRecord(Players()).Set(theirs, TunedRecord(set).Get(ours));
  }
  Broadcaster::Raise(SettingsChanged{});
}

}  // namespace game

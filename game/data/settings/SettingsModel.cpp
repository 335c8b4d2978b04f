#include "game/data/settings/SettingsModel.h"

#include <algorithm>
#include <charconv>

#include "engine/core/Engine.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"

namespace game {
namespace {

constexpr std::string_view SelectedKey = "SelectedSettingsConfig", DownloadKey = "DownloadPresetsSettings";

std::string KeyOf(std::size_t index) { return "SavedSettingsConfig" + std::to_string(index); }
// Exists if the set was saved by a game that reads all its fields.
std::string AllReadKey(const SettingsData& set) { return set.Id + "AllRead"; }

SettingsData Copy(const SettingsData& original, std::string id) {
  SettingsData copy = original;
  copy.Id = std::move(id);
  copy.OutlineFill = false;  // too slow for phones: only a saved set may switch it on
  return copy;
}

int Number(const SettingsData& preset) {
  int number = 0;
  std::from_chars(preset.Id.data(), preset.Id.data() + preset.Id.size(), number);
  return number;
}

std::vector<SettingsData> LoadPresets() {
  std::vector<SettingsData> presets;
  for (const auto& preset : Resources::LoadAll<SettingsConfigPreset>("SettingsPresets")) {
    presets.push_back(Copy(*preset, static_cast<const SettingsData&>(*preset).Id));
  }
  std::ranges::stable_sort(presets, {}, Number);
  if (presets.empty()) presets.emplace_back();
  return presets;
}

// The set as it was saved, or as the build brings it if it was never saved or is damaged.
SettingsData LoadSaved(std::size_t index, const SettingsData& standard) {
  SettingsData saved = Copy(standard, KeyOf(index));
  const std::string json = PlayerPrefsWrapper::GetString(KeyOf(index), "");
  if (!json.empty() && ReadJson(json, saved)) saved.Id = KeyOf(index);
  if (PlayerPrefsWrapper::HasKey(AllReadKey(saved))) return saved;
  // Old saved sets hold these values from a time when nothing read the fields. Today's defaults replace them.
  const auto renew = [&](auto field, auto unread) {
    if (saved.*field == unread) saved.*field = standard.*field;
  };
  renew(&SettingsData::InterpolationDistance, 5.0f);  // metres
  renew(&SettingsData::MatchDuration, 300);           // seconds
  renew(&SettingsData::FOVWeapon, 30);                // degrees
  return saved;
}

}  // namespace

SettingsConfigPreset::SettingsConfigPreset() {
  SpeedRun = 4.5f;
  Gravity = 1;
  OutlineAlpha = StrokeAlpha = 0.5f;
  ProbabilityHit = 0;
}

SettingsModel& SettingsModel::Instance() {
  static Global<SettingsModel> instance;
  return *instance;
}

SettingsModel::SettingsModel()
    : m_defaults(LoadPresets()), m_downloadPresets(PlayerPrefsWrapper::GetBool(DownloadKey, false)) {
  for (const SettingsData& standard : m_defaults) m_saved.push_back(LoadSaved(m_saved.size(), standard));
  const int selected = PlayerPrefsWrapper::GetInt(SelectedKey, -1);
  const bool isThere = selected >= 0 && selected < static_cast<int>(m_saved.size());
  if (isThere) m_selected = selected;
  if (!isThere) PlayerPrefsWrapper::SetInt(SelectedKey, m_selected);
}

void SettingsModel::SetDownloadPresets(bool on) {
  m_downloadPresets = on;
  PlayerPrefsWrapper::SetBool(DownloadKey, on);
  if (!on) SettingsChanged.Raise();
}

void SettingsModel::SelectConfig(const SettingsData& data) {
  CurrentConfig() = data;
  SettingsChanged.Raise();
}

void SettingsModel::SelectConfig(int index) {
  if (index < 0 || index >= static_cast<int>(m_saved.size())) return;
  m_selected = index;
  SettingsChanged.Raise();
  PlayerPrefsWrapper::SetInt(SelectedKey, index);
}

void SettingsModel::OverwriteConfig(const SettingsData& data) { SelectConfig(Copy(data, CurrentConfig().Id)); }

void SettingsModel::ResetConfig() {
  const auto index = static_cast<std::size_t>(m_selected);
  PlayerPrefsWrapper::Delete(KeyOf(index));
  m_saved[index] = Copy(m_defaults[index], KeyOf(index));
  SetDownloadPresets(false);
  SelectConfig(m_selected);
}

void SettingsModel::ResetAllSettings() {
  PlayerPrefsWrapper::DeleteAll();
  m_downloadPresets = false;
  for (std::size_t i = 0; i < m_saved.size(); ++i) m_saved[i] = Copy(m_defaults[i], KeyOf(i));
  SelectConfig(0);
}

void SettingsModel::SaveSettings() {
  PlayerPrefsWrapper::SetBool(DownloadKey, m_downloadPresets);
  PlayerPrefsWrapper::SetString(CurrentConfig().Id, WriteJson(CurrentConfig()));
  PlayerPrefsWrapper::SetBool(AllReadKey(CurrentConfig()), true);
}

static const Registered<SettingsConfigPreset> registered;

}  // namespace game

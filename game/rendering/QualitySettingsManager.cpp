#include <algorithm>
#include <optional>
#include <string>

#include "engine/assets/Record.h"
#include "engine/core/PlainText.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/Collections.h"
#include "game/rendering/CinderPipelineAsset.h"
#include "game/rendering/IQualitySettingsManager.h"

namespace game {
namespace {

void SetEngineLevel(const std::string& name) {
  const int level = FirstIndexOf(
      Rendering::QualityLevels(), [&](const auto& known) { return known == name; }, -1);
  if (level < 0) CinderLog::Log("Engine quality setting with name {0} not found. Set low", name);
  Rendering::SetQualityLevel(std::max(level, 0));
}

}  // namespace

// Keeps the graphics at the preset that the player's settings name. Who hasn't chosen yet gets the one that the device
// deserves.
class QualitySettingsManager : public BaseGameObject, public IQualitySettingsManager {
 public:
  const std::vector<QualitySettingMeta>& Settings() const override { return m_settingMeta; }
  const QualitySetting* SelectedQuality() const override { return m_selected ? &*m_selected : nullptr; }

  void ActivatePreset(std::string_view name, bool firstTime) override {
    if (name == m_currentPreset) return;
    m_currentPreset = name;
    const QualitySetting* preset = FindPreset(name);
    if (!preset) return;
    m_selected = *preset;
    SetEngineLevel(m_selected->engineQualityLevel);
    const Ref<CinderPipelineAsset> pipeline = CinderPipelineAsset::Current();
    if (pipeline && m_selected->cpaQualitySettings) pipeline->SetQuality(m_selected->cpaQualitySettings);

    // The settings change last, so that whoever listens to them finds the preset in force.
    IClientSettings::GraphicsGroup& graphics = m_settings->Graphics();
    if (firstTime) graphics.Use60FPS.SetValue(m_selected->is60Fps);
    graphics.QualityLevel.SetValue(m_selected->qualityName);
  }

  void ChangeDebugInfoVisible(bool on) override {
    if (const Ref<DeviceRating> rating = Object().Find<DeviceRating>()) rating->overlay = on;
  }

  void OnCreate() override {
    ControllersManager& registry = ControllersManager::Instance();
    if (!registry.GetController<IQualitySettingsManager>()) registry.AddController(*this);
  }

  void OnStart() override {
    OnSettingsChanaged();
    // Listens to the broadcaster, not to m_settings, which ends when the services are reset.
    Broadcaster::On<SettingsChanged>() += {this, [this] { OnSettingsChanaged(); }};
  }

  static void Fields(auto&& field) {
    using T = QualitySettingsManager;
    field(Names<&T::m_containerSettings, &T::m_settingMeta>);
  }

 private:
  void OnSettingsChanaged() {
    const std::string chosen = m_settings->Graphics().QualityLevel;
    const bool isFirstTime = IsBlank(chosen);
    if (!isFirstTime && FindPreset(chosen)) return ActivatePreset(chosen, false);
    ActivatePreset(GetDefaultQuality(), isFirstTime);
  }

  const QualitySetting* FindPreset(std::string_view name) const {
    if (!m_containerSettings) return nullptr;
    const auto found = std::ranges::find(m_containerSettings->settings, name, &QualitySetting::qualityName);
    return found == m_containerSettings->settings.end() ? nullptr : &*found;
  }

  std::string GetDefaultQuality() const {
    if (m_settingMeta.empty()) return "";
    const Ref<DeviceRating> rating = Object().Find<DeviceRating>();
    if (rating) rating->Detect();
    const float score = rating ? rating->Average() : 0;
    if (score == 0) {
      CinderLog::Log("Can't calculate Device Rating. Set low settings");
      return m_settingMeta.front().qualityName;
    }
    const auto fits = [&](const QualitySettingMeta& meta) { return score <= meta.deviceRating; };
    const auto found = std::ranges::find_if(m_settingMeta, fits);
    const bool isNamed = found != m_settingMeta.end() && !found->qualityName.empty();
    return isNamed ? found->qualityName : m_settingMeta.back().qualityName;
  }

  Ref<QualityContainer> m_containerSettings;
  std::vector<QualitySettingMeta> m_settingMeta;  // from weak to strong devices
  std::optional<QualitySetting> m_selected;
  std::string m_currentPreset;  // the preset that was asked for last, known or not
  LazyInjection<IClientSettings> m_settings;
};

static const Registered<QualitySettingsManager> registered;
static const Registered<QualityContainer> qualityContainer;

}  // namespace game

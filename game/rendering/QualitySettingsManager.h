#pragma once
#include <optional>
#include <string>

#include "engine/assets/Record.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/TheGame.h"
#include "game/rendering/IQualitySettingsManager.h"

namespace engine {
struct DeviceRating;
}

namespace game {

// Keeps the graphics at the preset that the player's settings name. Who hasn't chosen yet gets the one that the device
// deserves.
class QualitySettingsManager : public BaseGameObject, public IQualitySettingsManager {
 public:
  const std::vector<QualitySettingMeta>& Settings() const override { return m_settingMeta; }
  const QualitySetting* SelectedQuality() const override { return m_selected ? &*m_selected : nullptr; }
  void ActivatePreset(std::string_view name, bool firstTime) override;
  void ChangeDebugInfoVisible(bool) override;

  void OnCreate() override;
  void OnStart() override;
  static void Fields(auto&& field) {
    using T = QualitySettingsManager;
    field(Names<&T::m_containerSettings, &T::m_settingMeta>);
  }

 private:
  void OnSettingsChanaged();
  const QualitySetting* FindPreset(std::string_view name) const;
  std::string GetDefaultQuality() const;

  Ref<QualityContainer> m_containerSettings;
  std::vector<QualitySettingMeta> m_settingMeta;  // from weak to strong devices
  std::optional<QualitySetting> m_selected;
  std::string m_currentPreset;  // last asked for, known or not
  LazyInjection<IClientSettings> m_settings;
};

}  // namespace game

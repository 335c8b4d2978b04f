#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "game/rendering/QualityContainer.h"

namespace game {

struct QualitySettingMeta {
  std::string qualityName;
  float deviceRating = 0;  // up to which a device gets it
};

struct IQualitySettingsManager {  // in the registry
  virtual ~IQualitySettingsManager() = default;
  virtual const std::vector<QualitySettingMeta>& Settings() const = 0;
  virtual const QualitySetting* SelectedQuality() const = 0;  // null: none yet
  virtual void ActivatePreset(std::string_view name, bool firstTime) = 0;
  virtual void ChangeDebugInfoVisible(bool) = 0;
};

}  // namespace game

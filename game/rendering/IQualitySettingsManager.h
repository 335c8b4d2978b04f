#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "game/rendering/QualityContainer.h"

namespace game {

struct QualitySettingMeta {
  std::string qualityName;
  float deviceRating = 0;  // devices up to this rating get the preset
};

struct IQualitySettingsManager {  // found by FindController
  virtual ~IQualitySettingsManager() = default;
  virtual const std::vector<QualitySettingMeta>& Settings() const = 0;
  virtual const QualitySetting* SelectedQuality() const = 0;  // null: none was chosen yet
  virtual void ActivatePreset(std::string_view name, bool firstTime) = 0;
  virtual void ChangeDebugInfoVisible(bool) = 0;
};

}  // namespace game

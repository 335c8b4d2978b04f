#pragma once
#include <string>
#include <vector>

#include "game/data/SerializableContainer.h"

namespace game {

struct CinderPipelineQualitySettings;

struct QualitySetting {
  std::string qualityName;  // what the player's setting holds
  std::string engineQualityLevel;
  bool isActiveLensFlayers = true, is60Fps = true;
  Ref<CinderPipelineQualitySettings> cpaQualitySettings;
};

struct QualityContainer : SerializableContainer {
  std::vector<QualitySetting> settings;  // weakest first
  static void Fields(auto&& field) { field(Names<&QualityContainer::settings>); }
};

}  // namespace game

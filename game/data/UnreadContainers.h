#pragma once
#include <string>
#include <vector>

#include "engine/ui/Graphic.h"
#include "game/data/SerializableContainer.h"
#include "game/foundation/SingletoneScriptableObject.h"

// What designers may write down already, though the game doesn't read it yet.
namespace game {

// Places for the battle's buttons, for the player to choose from.
struct LayoutPreset : Asset {
  struct LayoutConfig {
    std::string Name;
    std::string Json;  // where the buttons stand, written like the setting LayoutConfiguration
  };
  const std::vector<LayoutConfig>& GetDefaults() const { return defaultLayouts; }
  const std::vector<LayoutConfig>& GetExtras() const { return extraLayouts; }
  const LayoutConfig& GetDefault(std::size_t index) const { return defaultLayouts.at(index); }
  const LayoutConfig& GetExtra(std::size_t index) const { return extraLayouts.at(index); }

  static void Fields(auto&& field) { field(Names<&LayoutPreset::defaultLayouts, &LayoutPreset::extraLayouts>); }

 private:
  std::vector<LayoutConfig> defaultLayouts, extraLayouts;
};

// How the picture grows used to light and dark.
struct AutoExposureContainer : SingletoneScriptableObject<AutoExposureContainer> {
  float grayLevel = 0.5f, exposureMin = 0.2f, exposureMax = 2.5f, adaptationSpeed = 0.1f;
  Event<> eOnChangeProperty;

  static void Fields(auto&& field) {
    using T = AutoExposureContainer;
    field(Names<&T::grayLevel, &T::exposureMin, &T::exposureMax, &T::adaptationSpeed>);
  }
};

// A path that bots walk.
struct TrajectoryContainer : SerializableContainer {
  std::vector<Vec3> points;

  Vec3 GetPoint(int index, Vec3 defaultValue) const {
    const auto place = static_cast<std::size_t>(index);
    return place < points.size() ? points[place] : defaultValue;
  }
  static void Fields(auto&& field) { field(Names<&TrajectoryContainer::points>); }
};

// Paints that players can choose for their weapons.
struct WeaponPainterContainer : Asset {
  struct Paint {
    std::string id;
    Ref<Sprite> sprite;
  };
  std::vector<Paint> paints;
  static void Fields(auto&& field) { field(Names<&WeaponPainterContainer::paints>); }
};

}  // namespace game

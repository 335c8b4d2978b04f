#pragma once
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "game/meta/GameModeType.h"

namespace game {

struct MapInfoContainer : Asset {
  struct MapInfo {
    std::string nameMap;  // key of the map's name
    std::string projectScene;
    std::vector<GameModeType> avaliableModes;
  };
  std::string defaultMapName;
  std::vector<MapInfo> maps;
  static void Fields(auto&& field) { field(Names<&MapInfoContainer::defaultMapName, &MapInfoContainer::maps>); }
};

}  // namespace game

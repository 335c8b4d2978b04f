#include "game/data/ModeData.h"

#include <algorithm>

#include "game/data/MapInfoContainer.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

struct GameModesContainer : Asset {
  std::vector<ModeData> modes;
  static void Fields(auto&& field) { field(Names<&GameModesContainer::modes>); }
};
const Registered<GameModesContainer> registered;

}  // namespace

std::vector<GameModeType> BattleModes() {
  std::vector<GameModeType> modes;
  for (int number = 0; !EnumName(GameModeType{number}).empty(); ++number) modes.push_back(GameModeType{number});
  return modes;
}

const std::vector<ModeData>& ModeData::All() {
  static const std::vector<ModeData> none;
  static Ref<GameModesContainer> all;
  if (!all) all = Resources::Load<GameModesContainer>("Data/GameModes");
  return all ? all->modes : none;
}

const ModeData& ModeData::Of(GameModeType type) {
  static const ModeData unknown;
  const ModeData* mode = FindBy(All(), type, &ModeData::type);
  return mode ? *mode : unknown;
}

std::string FindScene(GameModeType mode, int number) {
  std::vector<MapInfoContainer::MapInfo> maps = Resources::Load<MapInfoContainer>("Data/MapInfoContainer")->maps;
  std::erase_if(maps, [mode](const auto& map) { return std::ranges::count(map.avaliableModes, mode) == 0; });
  if (!maps.empty()) return maps[static_cast<std::size_t>(number) % maps.size()].projectScene;
  CinderLog::LogError("No map has the mode {0}: its row in the catalogue names them", EnumName(mode));
  return {};
}

}  // namespace game

#include "game/session/match/LocalMatch.h"

#include "game/meta/weapons/IPlayerEquipment.h"

namespace game {

MatchStartData LocalMatch(GameModeType mode, std::string scene) {
  MatchStartData match{.GameMode = std::string(EnumName(mode)), .SceneName = std::move(scene), .GameModeType = mode};
  for (const EquippedWeaponData& weapon : Equipment().MainWeapons()) {
    match.CurrentRoomWeapons.push_back(weapon.ServerData.ResourceName());
  }
  return match;
}

}  // namespace game

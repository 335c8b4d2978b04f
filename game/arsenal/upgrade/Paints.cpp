/*
 * Finds which of a weapon's paints the player owns, and asks the server to put one on. Ownership
 * is stored as numbers, so the game configuration translates each into the text id that the
 * weapon's paints use.
 */
#include "game/arsenal/upgrade/Paints.h"

#include <algorithm>

#include "engine/assets/Json.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/RemoteGameConfig.h"
#include "game/meta/server/Request.h"

namespace game {

std::vector<SkinData> OwnedPaints(const WeaponSkinContainer& ofWeapon) {
  IGameModel& model = Model();
  const std::vector<SkinData> known = ofWeapon.All();
  std::vector<SkinData> owned;
  for (const int id : model.Player().PlayerDynamicInfo().WeaponSkins) {
    const RemoteSkinConfig* config = FindBy(model.GameConfig().weaponSkin, id, &RemoteSkinConfig::id);
    // Two owned numbers with the same text id give one paint; numbers without a configuration are
    // skipped.
    if (!config || FindBy(owned, config->sid, &SkinData::skinId)) continue;
    if (const SkinData* paint = FindBy(known, config->sid, &SkinData::skinId)) owned.push_back(*paint);
  }
  return owned;
}

void WearPaint(int weaponId, std::string_view skinId) {
  const Json wish = {{"i", weaponId}, {"s", skinId}};
  ClientServerController::Request().Command(ClientServerCommands::player_set_wpnskin, wish.dump());
}

}  // namespace game

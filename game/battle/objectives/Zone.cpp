#include "game/battle/Objectives.h"

#include "game/battle/IBattleSceneController.h"
#include "game/foundation/ControllersManager.h"

namespace game {

ZoneCrowd WhoIsWithin(Vec3 center, float radius) {
  ZoneCrowd crowd;
  const auto scene = FindController<IBattleSceneController>();
  if (!scene) return crowd;
  for (const Ref<PlayerModel>& player : scene->AllPlayerModels()) {
    if (player->Controller->IsDead() || glm::distance(player->PlayerTransform->Position(), center) > radius) continue;
    ++(player->Team == Team::red ? crowd.red : crowd.blue);
    crowd.hasLocalPlayer |= player->IsLocal && player->IsPlayer;
  }
  return crowd;
}

}  // namespace game

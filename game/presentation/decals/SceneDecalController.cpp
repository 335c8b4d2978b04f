#include "game/presentation/decals/SceneDecalController.h"

#include "game/presentation/decals/DecalController.h"

namespace game {

Ref<DecalController> SceneDecalController::CreateDecal(Vec3 position, Vec3 direction, Ref<SceneObject> hit,
                                                       const SceneObject& prefab, Vec3 lookDirection) {
  return DecalController::Show(prefab, position, {direction, hit, this}, lookDirection);
}

static const Registered<SceneDecalController> registered;
static const Registered<RemoteDecalController> remote;

}  // namespace game

#include "game/gui/widgets/Pool.h"

#include <unordered_map>

#include "game/foundation/GameObjectExtensions.h"

namespace game {
namespace {

struct Pooled : Component {
  Ref<const SceneObject> prefab;
};

// Ends with its scene, and all that it keeps with it.
struct Pools : Component {
  std::unordered_map<Ref<const SceneObject>, std::vector<Ref<SceneObject>>> free;
};
Ref<Pools> pools;

}  // namespace

SceneObject& PoolManager::SpawnInParent(const SceneObject& prefab, SceneObject& parent) {
  if (!pools) pools = SceneObject::Create("PoolManager").Add<Pools>();
  std::vector<Ref<SceneObject>>& free = pools->free[prefab];
  if (free.empty()) {
    SceneObject& made = SceneObject::Copy(prefab, {.parent = parent});
    made.Add<Pooled>().prefab = prefab;
    GameObjectExtensions::ResetPose(made);
    return made;
  }
  SceneObject& object = *free.back();
  free.pop_back();
  GameObjectExtensions::InitializeParent(object, parent);
  object.SetActive(true);
  return object;
}

void PoolManager::Unspawn(SceneObject& object) {
  object.SetActive(false);
  object.SetParent(pools->Object(), Keep::LocalPose);
  pools->free[object.Find<Pooled>()->prefab].push_back(object);
}

}  // namespace game

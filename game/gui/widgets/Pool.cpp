#include "game/gui/widgets/Pool.h"

#include <memory>
#include <unordered_map>

#include "engine/assets/Record.h"
#include "game/foundation/GameObjectExtensions.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

// All pools. They end with their scene.
struct PoolsOfScene : Component {
  std::unordered_map<Ref<const SceneObject>, std::unique_ptr<Pool>> pools;
};
Ref<PoolsOfScene> pools;

}  // namespace

void PoolableUtils::NotifySpawn(const SceneObject& root) {
  for (const Ref<IPoolable>& item : root.FindAllInChildren<IPoolable>(Which::All)) item->OnSpawn();
}

void PoolableUtils::NotifyUnspawn(const SceneObject& root) {
  for (const Ref<IPoolable>& item : root.FindAllInChildren<IPoolable>(Which::All)) item->OnUnspawn();
}

void Pool::Allocate(int count) {
  for (; count > 0; --count) {
    SceneObject& made = SceneObject::Copy(m_prefab, {.parent = m_parent});
    made.Add<PoolComponent>().Pool = this;
    PutAway(made);
  }
}

void Pool::PutAway(SceneObject& object) {
  GameObjectExtensions::ResetPose(object);
  object.SetActive(false);
  m_freeObjects.emplace_back(object);
}

SceneObject& Pool::Spawn() {
  std::erase_if(m_freeObjects, [](const Ref<SceneObject>& object) { return !object; });
  if (m_freeObjects.empty()) Allocate(1);
  SceneObject& object = *m_freeObjects.back();
  m_freeObjects.pop_back();
  m_spawnedObjects.insert(object);
  object.SetActive(true);
  return object;
}

SceneObject& Pool::SpawnInParent(SceneObject& parent, bool saveOffests) {
  SceneObject& object = Spawn();
  object.SetParent(parent, Keep::LocalPose);
  GameObjectExtensions::ResetPose(object);
  if (saveOffests) GameObjectExtensions::CopyOffsets(m_prefab, object);
  return object;
}

void Pool::Unspawn(SceneObject& object) {
  if (m_spawnedObjects.erase(object) == 0) {
    return CinderLog::LogError("Trying to unspawn object from another pool");
  }
  object.SetParent(m_parent, Keep::LocalPose);
  PutAway(object);
}

Pool& PoolManager::GetPool(const SceneObject& prefab) {
  if (!pools) pools = SceneObject::Create("PoolManager").Add<PoolsOfScene>();
  std::unique_ptr<Pool>& pool = pools->pools[prefab];
  if (!pool) pool = std::make_unique<Pool>(prefab, pools->Object());
  return *pool;
}

void PoolManager::Unspawn(SceneObject& object) {
  const Ref<PoolComponent> maker = object.Find<PoolComponent>();
  if (maker && maker->Pool) {
    maker->Unspawn();
  } else {
    object.Destroy();
  }
}

static const Registered<PoolComponent> registered;

}  // namespace game

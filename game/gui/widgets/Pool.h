#pragma once
#include <unordered_set>
#include <vector>

#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// A component that is told when its view closes but is kept, and when that view is shown again. The copies that a Pool
// makes aren't told.
struct IPoolable {
  virtual ~IPoolable() = default;
  virtual void OnSpawn() = 0;
  virtual void OnUnspawn() = 0;
};
struct PoolableUtils {
  static void NotifySpawn(const SceneObject& root);
  static void NotifyUnspawn(const SceneObject& root);
};

// Copies of one template, for lists that change often.
class Pool : public Tracked {
 public:
  Pool(const SceneObject& prefab, SceneObject& parent) : m_prefab(prefab), m_parent(parent) {}

  void Allocate(int count);
  SceneObject& Spawn();
  // saveOffests: keeps the margins of the template's rectangle.
  SceneObject& SpawnInParent(SceneObject& parent, bool saveOffests = false);
  template <class T> T& SpawnInParent(SceneObject& parent, bool saveOffests = false) {
    return *SpawnInParent(parent, saveOffests).Find<T>();
  }
  void Unspawn(SceneObject&);

 private:
  void PutAway(SceneObject&);

  const SceneObject& m_prefab;
  SceneObject& m_parent;  // of the copies that aren't in use
  std::vector<Ref<SceneObject>> m_freeObjects;
  std::unordered_set<Ref<SceneObject>> m_spawnedObjects;
};

// On every object that a pool has made.
struct PoolComponent : Component {
  Ref<game::Pool> Pool;
  void Unspawn() { Pool->Unspawn(Object()); }
};

// One pool for each template.
struct PoolManager {
  static Pool& GetPool(const SceneObject& prefab);
  static SceneObject& Spawn(const SceneObject& prefab) { return GetPool(prefab).Spawn(); }
  static void Unspawn(SceneObject&);  // returns an object to its pool; if it has none, destroys it
};

}  // namespace game

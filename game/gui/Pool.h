#pragma once
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// On a pooled object or anywhere below it.
struct IPoolable {
  virtual ~IPoolable() = default;
  virtual void OnSpawn() = 0;
  virtual void OnUnspawn() = 0;
};

// Copies for lists that change often.
struct PoolManager {
  static SceneObject& Spawn(const SceneObject& prefab);
  template <class T> static T& SpawnInParent(const SceneObject& prefab, SceneObject& parent, bool saveOffests = false);
  static void Unspawn(SceneObject&);
};

}  // namespace game

#pragma once
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// Copies of templates, for lists that change often.
struct PoolManager {
  template <class T> static T& SpawnInParent(const SceneObject& prefab, SceneObject& parent) {
    return *SpawnInParent(prefab, parent).Find<T>();
  }
  static SceneObject& SpawnInParent(const SceneObject& prefab, SceneObject& parent);
  static void Unspawn(SceneObject&);  // to be shown again
};

}  // namespace game

#pragma once
#include <string_view>
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

struct GameObjectExtensions {
  // An active copy at the parent's origin, turned and scaled like it. saveOffests: keeps the template's rectangle offsets.
  static SceneObject& InstantiateInParent(const SceneObject& prefab, SceneObject& parent, bool saveOffests = false);
  template <class T>
  static Ref<T> InstantiateInParent(const SceneObject& prefab, SceneObject& parent, bool saveOffests = false);
  static void InitializeParent(SceneObject&, SceneObject& parent);

  static Ref<SceneObject> FindRecursive(SceneObject& from, std::string_view name);  // itself too, depth first
  static void DestroyWithMaterials(SceneObject&);  // and the materials that were copied for it
};

struct SceneManagerHelper {
  static bool IsSceneLoaded(std::string_view part);  // of a scene's name: "Lobby" finds "LobbyScene"
};

}  // namespace game

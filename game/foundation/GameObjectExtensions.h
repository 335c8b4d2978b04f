#pragma once
#include <functional>
#include <string_view>

#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

struct BehaviourTimer {
  float delaySeconds = 0;
  bool repeatable = false;
  bool ignoreTimeScale = false;  // real time: goes on while the game stands still
};

struct GameObjectExtensions {
  // An active copy at the parent's origin, turned and scaled like it. saveOffests: keeps the template's rectangle offsets.
  static SceneObject& InstantiateInParent(const SceneObject& prefab, SceneObject& parent, bool saveOffests = false);
  template <class T>
  static Ref<T> InstantiateInParent(const SceneObject& prefab, SceneObject& parent, bool saveOffests = false) {
    return InstantiateInParent(prefab, parent, saveOffests).template Find<T>();
  }
  static void InitializeParent(SceneObject& object, SceneObject& parent);   // at its origin, turned and scaled like it
  static void ResetPose(SceneObject& object);                               // the same below the parent that it has
  static void CopyOffsets(const SceneObject& from, const SceneObject& to);  // of rectangles; one has none: nothing

  static void SetLayer(SceneObject& object, int layer);   // and of everything below it
  static void DestroyWithMaterials(SceneObject& object);  // and the materials that were copied for it

  // Ends with the component, and when its object is deactivated. Repeats at most once a frame.
  static RoutineHandle StartBehaviourTimer(Component& host, BehaviourTimer timer, std::function<void()> action);
};

struct SceneManagerHelper {
  static bool IsSceneLoaded(std::string_view part);  // of a scene's name: "Lobby" finds "LobbyScene"
};

}  // namespace game

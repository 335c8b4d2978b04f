#pragma once
#include <functional>
#include <string>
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
  // An active copy at the parent's origin, turned and scaled like the parent. saveOffests: keeps the template's
  // rectangle offsets.
  static SceneObject& InstantiateInParent(const SceneObject& prefab, SceneObject& parent, bool saveOffests = false);
  template <class T>
  static Ref<T> InstantiateInParent(const SceneObject& prefab, SceneObject& parent, bool saveOffests = false) {
    return InstantiateInParent(prefab, parent, saveOffests).template Find<T>();
  }
  static void InitializeParent(SceneObject& object, SceneObject& parent);   // changes the parent and resets the pose
  static void ResetPose(SceneObject& object);                               // to the parent's origin, turn and scale
  static void CopyOffsets(const SceneObject& from, const SceneObject& to);  // only if both are UI rectangles

  static Ref<SceneObject> FindRecursive(SceneObject& from, std::string_view name);  // `from` itself too; depth first
  static std::string GetFullHierarchyName(const SceneObject& object, std::string_view separator);  // from its root down
  // Goes from the last child to the first. The action may remove the child that it gets.
  static void GetChildren(const SceneObject& parent, const std::function<bool(SceneObject&)>& isMeant,
                          const std::function<void(SceneObject&)>& action);
  static void ClearChilds(const SceneObject& parent, bool destroyImmediate = false);  // false: at the frame's end
  template <class T> static T& EnsureComponent(SceneObject& object) {
    const Ref<T> found = object.Find<T>();
    return found ? *found : object.Add<T>();
  }

  static void SetLayer(SceneObject& object, int layer);   // of the object and all below it
  static void DestroyWithMaterials(SceneObject& object);  // also destroys the materials that were copied for it

  // The timer ends with `host`, and when its object is deactivated. It repeats at most once a frame.
  static RoutineHandle StartBehaviourTimer(Component& host, BehaviourTimer timer, std::function<void()> action);
  static void StopBehaviourTimer(RoutineHandle& timer);  // also empties the handle
};

struct SceneManagerHelper {
  static bool IsSceneLoaded(std::string_view part);  // "Lobby" finds "LobbyScene"
};

}  // namespace game

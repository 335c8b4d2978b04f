#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Scene.h"

namespace engine {

// For whoever builds objects outside a scene: templates, scene documents, copies. Nothing there is active and no hook
// runs; poses, names, parents and activity flags are set with the ordinary methods.
struct Branch {
  static SceneObject& Make(std::string name, SceneObject* parent = nullptr);
  // Gives the object a component that was just made with `new`.
  static void Attach(SceneObject& object, Component& component, const ComponentKind& kind);
  // Puts a finished branch under a parent, or as a root into the active scene, and wakes it.
  static void Enter(SceneObject& top, Ref<SceneObject> parent);
  // Puts finished branches into an open scene as roots, and wakes them: every OnCreate comes before the first OnEnable.
  static void EnterScene(const std::vector<SceneObject*>& roots, int scene);
  static void MoveToScene(SceneObject& root, int scene);
  // `top` and all objects below it, depth first.
  static std::vector<SceneObject*> All(SceneObject& top);
  // The first of All(top) with that name; null: none.
  static SceneObject* Find(SceneObject& top, std::string_view name);
  // Ends a branch that never entered a scene.
  static void Discard(SceneObject& top);
};

}  // namespace engine

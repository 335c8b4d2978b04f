#pragma once
#include <functional>
#include <vector>

#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class SkinnedMeshRenderer;
}

namespace game {

// Puts parts of a character, each made on its own, on the character's bones. Bones are matched by their names.
struct SkinnedMeshUtils {
  using PostProcess = std::function<void(SkinnedMeshRenderer&)>;
  using Bones = std::vector<Ref<SceneObject>>;

  // Copies the skinned meshes right below `model` to `root`. If `model` is a helmet with bones of its own, hangs copies
  // of these on the head, and returns them; the caller destroys them. removeComponents: they don't swing.
  static Bones SetSkinnedMesh(const SceneObject& model, Ref<SceneObject> root, Ref<SceneObject> headBone,
                              bool removeComponents, const PostProcess& postProcess = {});
  static void BindBones(SkinnedMeshRenderer& renderer, SceneObject& root);  // finds the bones below `root` by name
  static void RemoveCurrentSkinObjects(Ref<SceneObject> root);
};

}  // namespace game

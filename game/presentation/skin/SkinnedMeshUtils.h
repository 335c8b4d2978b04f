#pragma once
#include <functional>
#include <vector>

#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class SkinnedMeshRenderer;
}

namespace game {

// Puts parts of a character, each made on its own, on the character's bones. Bones belong together by their names.
struct SkinnedMeshUtils {
  using PostProcess = std::function<void(SkinnedMeshRenderer&)>;
  using Bones = std::vector<Ref<SceneObject>>;

  // Copies the skinned meshes right below the template's top. Gives the bones that a helmet has put on the head; their
  // owner destroys them. removeComponents: these bones hang still.
  static Bones SetSkinnedMesh(const SceneObject& model, Ref<SceneObject> root, Ref<SceneObject> headBone,
                              bool removeComponents, const PostProcess& postProcess = {});
  static void BindBones(SkinnedMeshRenderer& renderer, SceneObject& root);  // finds them below `root` by their names
  static void RemoveCurrentSkinObjects(Ref<SceneObject> root);
};

}  // namespace game

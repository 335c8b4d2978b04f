#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// The object and all below it, parents first.
std::vector<Ref<SceneObject>> BranchOf(SceneObject& top, Which which);

// Stands on the topmost bone of a character, and on templates that hold the additional bones of a body type.
class Skeleton : public Component {
 public:
  // Copies the other's additional bones, each below the bone with its parent's name.
  // First removes the bones of the last merge.
  void TryMergeWith(Ref<Skeleton> other);
  void CleanUp();

  static void Fields(auto&& field) { field(Names<&Skeleton::m_bonesDiff>); }

 private:
  Ref<SceneObject> FindBone(std::string_view name);

  std::vector<Ref<SceneObject>> m_bonesDiff;  // parents first
  std::vector<Ref<SceneObject>> m_allBones;   // the character's own; added bones hang on these
  std::vector<Ref<SceneObject>> m_currentAdditionalBones;
};

struct HelmetModel {
  bool substituteHead = false;
  bool forceKeepBones = false;  // true: the helmet's bones always swing
  std::vector<Ref<SceneObject>> additionalBones;
  Ref<SceneObject> headBone;  // the helmet's own; joints tie the swinging bones to it
};

class HelmetModelBehaviour : public Component {
 public:
  const HelmetModel& GetHelmetModel() const { return m_helmetModel; }
  static void Fields(auto&& field) { field(Names<&HelmetModelBehaviour::m_helmetModel>); }

 private:
  HelmetModel m_helmetModel;
};

}  // namespace game

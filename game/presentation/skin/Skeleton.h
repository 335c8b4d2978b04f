#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// The object and all below it, parents first.
std::vector<Ref<SceneObject>> BranchOf(SceneObject& top, Which which);

// On the top of a character's bones, and on templates with the bones that a body type has besides.
class Skeleton : public Component {
 public:
  // Adds the other's own bones, each below the bone of the same name as its parent. Those of the last merge go first.
  void TryMergeWith(Ref<Skeleton> other);
  void CleanUp();

  static void Fields(auto&& field) { field(Names<&Skeleton::m_bonesDiff>); }

 private:
  Ref<SceneObject> FindBone(std::string_view name);

  std::vector<Ref<SceneObject>> m_bonesDiff;  // parents first
  std::vector<Ref<SceneObject>> m_allBones;   // as they were at first use, so an added bone is nobody's parent
  std::vector<Ref<SceneObject>> m_currentAdditionalBones;
};

// What a helmet brings along to hang on the head.
struct HelmetModel {
  bool substituteHead = false;
  bool forceKeepBones = false;  // its bones always swing
  std::vector<Ref<SceneObject>> additionalBones;
  Ref<SceneObject> headBone;  // the helmet's own, which swinging bones are tied to
};

class HelmetModelBehaviour : public Component {
 public:
  const HelmetModel& GetHelmetModel() const { return m_helmetModel; }
  static void Fields(auto&& field) { field(Names<&HelmetModelBehaviour::m_helmetModel>); }

 private:
  HelmetModel m_helmetModel;
};

}  // namespace game

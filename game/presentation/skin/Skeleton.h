#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// The object and all below it, parents first.
std::vector<Ref<SceneObject>> BranchOf(SceneObject& top, Which which);

// On the top of a character's bones. Also on templates, with the additional bones that a body type has.
class Skeleton : public Component {
 public:
  // Copies the other's additional bones, each below the bone with its parent's name. First removes the last merge's.
  void TryMergeWith(Ref<Skeleton> other);
  void CleanUp();

  static void Fields(auto&& field) { field(Names<&Skeleton::m_bonesDiff>); }

 private:
  Ref<SceneObject> FindBone(std::string_view name);

  std::vector<Ref<SceneObject>> m_bonesDiff;  // parents first
  std::vector<Ref<SceneObject>> m_allBones;   // as they were at first use, so an added bone never becomes a parent
  std::vector<Ref<SceneObject>> m_currentAdditionalBones;
};

// A helmet, and what comes with it.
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

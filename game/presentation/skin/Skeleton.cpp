#include "game/presentation/skin/Skeleton.h"

#include <algorithm>

namespace game {
namespace {

void AddBranch(SceneObject& top, Which which, std::vector<Ref<SceneObject>>& all) {
  if (which == Which::Active && !top.IsActive()) return;
  all.push_back(top);
  for (SceneObject* child : top.Children()) AddBranch(*child, which, all);
}

}  // namespace

std::vector<Ref<SceneObject>> BranchOf(SceneObject& top, Which which) {
  std::vector<Ref<SceneObject>> all;
  AddBranch(top, which, all);
  return all;
}

Ref<SceneObject> Skeleton::FindBone(std::string_view name) {
  if (m_allBones.empty()) m_allBones = BranchOf(Object(), Which::All);
  const auto found = std::ranges::find_if(m_allBones, [&](const auto& bone) { return bone && bone->name == name; });
  return found == m_allBones.end() ? nullptr : *found;
}

void Skeleton::TryMergeWith(Ref<Skeleton> other) {
  if (!other) return;
  CleanUp();
  for (const Ref<SceneObject>& bone : other->m_bonesDiff) {
    if (!bone || !bone->Parent()) continue;
    const Ref<SceneObject> parent = FindBone(bone->Parent()->name);
    if (!parent) return;
    SceneObject& added = SceneObject::Create(bone->name, parent);
    added.SetLocalScale(bone->LocalScale());
    added.SetLocalPosition(bone->LocalPosition());
    added.SetLocalRotation(bone->LocalRotation());
    added.SetSiblingIndex(bone->SiblingIndex());
    m_currentAdditionalBones.push_back(added);
  }
}

void Skeleton::CleanUp() {
  for (const Ref<SceneObject>& bone : m_currentAdditionalBones) {
    if (bone) bone->DestroyNow();
  }
  m_currentAdditionalBones.clear();
}

static const Registered<Skeleton> skeleton;
static const Registered<HelmetModelBehaviour> helmetModelBehaviour;

}  // namespace game

#include "game/presentation/BoneAnimationBlocker.h"

#include <utility>

namespace game {

void BoneAnimationBlocker::OnAnimate() {
  if (targetBones.empty()) return;
  if (!std::exchange(m_initialized, true)) {
    for (const Ref<SceneObject>& bone : targetBones)
      if (bone) m_trackedBones.push_back({bone, bone->LocalPosition(), bone->LocalRotation()});
  }
  for (const BoneData& held : m_trackedBones) {
    if (!held.bone) continue;
    held.bone->SetLocalPosition(Lerp(held.bone->LocalPosition(), held.referencePosition, weight));
    held.bone->SetLocalRotation(Nlerp(held.bone->LocalRotation(), held.referenceRotation, weight));
  }
}

static const Registered<BoneAnimationBlocker> registered;

}  // namespace game

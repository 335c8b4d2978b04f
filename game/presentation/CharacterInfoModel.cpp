#include "game/presentation/CharacterInfoModel.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/render/ParticleSystem.h"
#include "game/presentation/AnimatorEvents.h"
#include "game/presentation/IKAimController.h"
#include "game/presentation/skin/Skeleton.h"

namespace game {

void CharacterInfoModel::OnStart() {
  m_activeColliders = Object().FindAllInChildren<Collider>();
  m_allBones = BranchOf(Object(), Which::Active);
  std::erase_if(m_allBones, [](const Ref<SceneObject>& object) { return object->tag != "Bone"; });
}

void CharacterInfoModel::FindCollisions() {
  playerCollisions = Object().FindAllInChildren<Collider>(Which::All);
  std::erase_if(playerCollisions,
                [](const Ref<Collider>& collider) { return Layers::Name(collider->Object().layer) == "Shootable"; });
}

void CharacterInfoModel::EnableColliders(bool on) {
  if (colliderAim) colliderAim->Enable(on);
  for (const Ref<Collider>& collider : m_activeColliders) {
    if (collider) collider->Enable(on);
  }
}

static const Registered<CharacterInfoModel> registered;

}  // namespace game

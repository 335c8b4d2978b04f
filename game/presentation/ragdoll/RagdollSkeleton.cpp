#include "game/presentation/ragdoll/RagdollSkeleton.h"

#include <algorithm>

#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"

namespace game {

void RagdollSkeleton::OnCreate() {
  for (const Ref<Body>& bone : m_data.bones)
    m_defaultPoses.push_back({bone->Object().LocalPosition(), bone->Object().LocalRotation()});
}

void RagdollSkeleton::SetActive(bool falls) {
  for (const Ref<Body>& bone : m_data.bones) bone->kinematic = !falls;
}

void RagdollSkeleton::SyncFrom(const std::vector<Ref<SceneObject>>& bones) {
  for (std::size_t i = 0; i < std::min(bones.size(), m_data.bones.size()); ++i) {
    if (!bones[i]) continue;
    m_data.bones[i]->Object().SetPosition(bones[i]->Position());
    m_data.bones[i]->Object().SetRotation(bones[i]->Rotation());
  }
}

void RagdollSkeleton::SetDefault() {
  for (std::size_t i = 0; i < m_defaultPoses.size(); ++i) {
    m_data.bones[i]->Object().SetLocalPosition(m_defaultPoses[i].position);
    m_data.bones[i]->Object().SetLocalRotation(m_defaultPoses[i].rotation);
  }
}

// Pulls some bodies down faster. Those that lie still are left alone: a force would keep them awake.
void RagdollSkeleton::OnStep() {
  constexpr float Lying = 0.5f;  // metres a second
  for (const Ref<Body>& body : m_data._constantForceRigidBodies)
    if (glm::length(body->Velocity()) > Lying) body->AddForce(Physics::Gravity() * gravityScale);
}

static const Registered<RagdollSkeleton> registered;

}  // namespace game

#include "game/presentation/ragdoll/RagdollController.h"

#include <algorithm>

#include "engine/physics/Body.h"
#include "game/data/players/TackleContainer.h"
#include "game/presentation/CharacterInfoModel.h"
#include "game/presentation/ragdoll/RagdollSkeleton.h"

namespace game {
namespace {

void PoseAs(SceneObject& bone, const SceneObject& other) {
  bone.SetPosition(other.Position());
  bone.SetRotation(other.Rotation());
}

void CopyPose(const CharacterInfoModel& from, const CharacterInfoModel& to) {
  const auto &bones = to.AllBones(), &others = from.AllBones();
  for (std::size_t i = 0; i < std::min(bones.size(), others.size()); ++i) {
    if (bones[i] && others[i]) PoseAs(*bones[i], *others[i]);
  }
}

}  // namespace

void RagdollController::Init(IGamePlayerController& player, const PlayerCreationData& creationData) {
  m_playerController = player;
  const bool isFemale = creationData.BaseBodyType == BodyType::HumanFemale;
  const RagdollSkeleton& skeleton = isFemale ? *m_femaleRagdoll : *m_maleRagdoll;
  m_skeleton = SceneObject::Copy(skeleton.Object(), {.parent = Object()}).Find<RagdollSkeleton>();
  SetActiveRagdoll(false);
}

void RagdollController::SetActiveRagdoll(bool falls) {
  if (m_skeleton) m_skeleton->SetActive(falls);
  m_isActivated = falls;
}

void RagdollController::Sync() {
  const Ref<CharacterInfoModel> living = m_playerController->CharacterInfo();
  if (!living || !m_skeleton) return;
  SetActiveRagdoll(false);
  // Skips the local player's own body: nobody sees it, and its hands may be far from their place.
  if (!m_playerController->IsCurrentPlayer()) CopyPose(*living, *Info());
  m_skeleton->SyncFrom(living->targetBones);
}

void RagdollController::SetDefault() {
  if (!m_skeleton) return;
  m_skeleton->SetDefault();
  FollowSkeleton();
}

void RagdollController::AddForce(BodyPoints point, Vec3 impulse) { StartRoutine(Push(point, impulse)); }

Routine RagdollController::Push(BodyPoints point, Vec3 impulse) {
  co_await nextStep();
  SetActiveRagdoll(true);
  const RagdollData& data = m_skeleton->Data();
  (point == BodyPoints::Head ? data.headRigidbody : data.bodyRigidbody)->AddImpulse(impulse);
}

void RagdollController::OnLateFrame() {
  if (m_isActivated) FollowSkeleton();
}

void RagdollController::FollowSkeleton() {
  const std::vector<Ref<Body>>& bodies = m_skeleton->Data().bones;
  for (std::size_t i = 0; i < std::min(bodies.size(), Info()->targetBones.size()); ++i)
    PoseAs(*Info()->targetBones[i], bodies[i]->Object());
}

static const Registered<RagdollController> registered;

}  // namespace game

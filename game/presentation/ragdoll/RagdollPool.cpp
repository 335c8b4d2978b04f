#include "game/presentation/ragdoll/RagdollPool.h"

#include <algorithm>

#include "game/player/IGamePlayerController.h"
#include "game/presentation/ragdoll/RagdollController.h"

namespace game {
namespace {

constexpr Vec3 FarAway(5000);

Ref<RagdollPool> current;

}  // namespace

RagdollPool& RagdollPool::Instance() {
  if (!current) {
    SceneObject& object = SceneObject::Create("RagdollPool");
    object.SetPosition(FarAway);
    current = object.Add<RagdollPool>();
  }
  return *current;
}

RagdollPool::Entry* RagdollPool::Find(const IGamePlayerController& player) {
  const auto found = std::ranges::find(m_ragdolls, player.Object().Id(), &Entry::player);
  return found == m_ragdolls.end() ? nullptr : &*found;
}

void RagdollPool::Add(IGamePlayerController& player, RagdollController& ragdoll) {
  if (Find(player)) return;
  ragdoll.Object().name = "Ragdoll_" + player.NickName();
  ragdoll.Object().SetParent(Object(), Keep::LocalPose);
  m_ragdolls.push_back({player.Object().Id(), ragdoll});
}

void RagdollPool::Remove(const IGamePlayerController& player) {
  Entry* entry = current ? current->Find(player) : nullptr;
  if (!entry) return;
  if (entry->ragdoll) entry->ragdoll->Object().Destroy();
  current->m_ragdolls.erase(current->m_ragdolls.begin() + (entry - current->m_ragdolls.data()));
}

Ref<RagdollController> RagdollPool::Spawn(const IGamePlayerController& player) {
  Entry* entry = Find(player);
  if (!entry) return nullptr;
  SceneObject& object = entry->ragdoll->Object();
  object.SetParent(nullptr);
  object.SetPosition(player.Object().Position());
  object.SetRotation(player.Object().Rotation());
  entry->ragdoll->Sync();
  entry->isSpawned = true;
  return entry->ragdoll;
}

void RagdollPool::Recycle(const IGamePlayerController& player) {
  Entry* entry = Find(player);
  if (!entry) return;
  SceneObject& object = entry->ragdoll->Object();
  object.SetParent(Object());
  object.SetLocalPosition(Vec3(0));
  object.SetLocalRotation(Quat(1, 0, 0, 0));
  entry->ragdoll->SetActiveRagdoll(false);
  entry->ragdoll->SetDefault();
  entry->isSpawned = false;
}

Ref<RagdollController> RagdollPool::GetSpawnedRagdollBy(const IGamePlayerController& player) const {
  const auto found = std::ranges::find(m_ragdolls, player.Object().Id(), &Entry::player);
  return found != m_ragdolls.end() && found->isSpawned ? found->ragdoll : nullptr;
}

static const Registered<RagdollPool> registered;

}  // namespace game

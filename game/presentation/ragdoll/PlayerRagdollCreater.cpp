#include "game/presentation/ragdoll/PlayerRagdollCreater.h"

#include "game/player/IGamePlayerController.h"
#include "game/presentation/ragdoll/RagdollController.h"
#include "game/presentation/ragdoll/RagdollPool.h"
#include "game/presentation/ragdoll/RagdollSkinController.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"

namespace game {

void PlayerRagdollCreater::OnInstantiated(const PlayerCreationData& creationData) {
  m_playerController = Object().Find<IGamePlayerController>();
  const Ref<RuntimePlayerSkinController> skin = m_playerController->SkinController();
  if (!m_ragdollPrefab || !skin) return;
  SceneObject& copy = SceneObject::Copy(m_ragdollPrefab->Object(), {.parent = RagdollPool::Instance().Object()});
  const Ref<RagdollController> ragdoll = copy.Find<RagdollController>();
  ragdoll->Init(*m_playerController, creationData);
  RagdollPool::Instance().Add(*m_playerController, *ragdoll);
  m_skinController = copy.Find<RagdollSkinController>();
  skin->Updated += {this, &PlayerRagdollCreater::Dress};
  skin->RemoteUpdated += {this, &PlayerRagdollCreater::Dress};
  Dress();
}

void PlayerRagdollCreater::Dress() {
  if (m_skinController) m_skinController->UpdateConfiguration(*m_playerController);
}

void PlayerRagdollCreater::OnDestroy() {
  if (m_skinController) RagdollPool::Instance().Remove(*m_playerController);
}

static const Registered<PlayerRagdollCreater> registered;

}  // namespace game

#include "game/player/IGamePlayerController.h"
#include "game/player/PlayerComponent.h"
#include "game/presentation/ragdoll/RagdollController.h"
#include "game/presentation/ragdoll/RagdollPool.h"
#include "game/presentation/ragdoll/RagdollSkinController.h"
#include "game/presentation/skin/RuntimePlayerSkinController.h"

namespace game {

// Makes the player's ragdoll as the player is created, and keeps it dressed like the player.
class PlayerRagdollCreater final : public PlayerComponent {
 public:
  void OnInstantiated(const PlayerCreationData& creationData) override {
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

  void OnDestroy() override {
    if (m_skinController) RagdollPool::Remove(*m_playerController);
  }

  static void Fields(auto&& field) { field(Names<&PlayerRagdollCreater::m_ragdollPrefab>); }

 private:
  void Dress() {
    if (m_skinController) m_skinController->UpdateConfiguration(*m_playerController);
  }

  Ref<RagdollController> m_ragdollPrefab;
  Ref<IGamePlayerController> m_playerController;
  Ref<RagdollSkinController> m_skinController;
};

static const Registered<PlayerRagdollCreater> registered;

}  // namespace game

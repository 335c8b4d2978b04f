#pragma once
#include "game/player/PlayerComponent.h"

namespace game {

struct IGamePlayerController;
class RagdollController;
class RagdollSkinController;

// Makes the player's ragdoll with the player, and keeps it dressed alike.
class PlayerRagdollCreater final : public PlayerComponent {
 public:
  void OnInstantiated(const PlayerCreationData& creationData) override;
  Routine InitializationImpl() override { co_await nextFrame(); }
  void OnDestroy() override;
  static void Fields(auto&& field) { field(Names<&PlayerRagdollCreater::m_ragdollPrefab>); }

 private:
  void Dress();

  Ref<RagdollController> m_ragdollPrefab;
  Ref<IGamePlayerController> m_playerController;
  Ref<RagdollSkinController> m_skinController;
};

}  // namespace game

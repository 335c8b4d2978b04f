#pragma once
#include "game/foundation/BaseGameObject.h"
#include "game/player/IGamePlayerController.h"

namespace game {

class RagdollController;

// Lays a ragdoll in the place of a player who dies, until the player is back.
class RagdollOnKill final : public BaseGameObject {
 public:
  void OnStart() override;

 private:
  void OnKilledHere(const PlayerWasKilledEventData& kill);
  void OnKillReported(const PlayerWasKilledEventData& kill);
  void OnRespawned(IGamePlayerController& player);
  void Spawn();
  void ShowDeath(const PlayerWasKilledEventData& kill);
  void ShowBody(bool on);

  Ref<IGamePlayerController> m_playerController;
  Ref<RagdollController> m_ragdollController;  // none while the player lives
  bool m_isShown = false;
};

}  // namespace game

#pragma once
#include "game/foundation/BaseGameObject.h"
#include "game/player/IGamePlayerController.h"
#include "game/presentation/portals/PortalContainers.h"

namespace game {

class PortalController;
class RenderersCollection;

// Takes the dead away through a portal, and brings others back through another one. Blue for friends, red for enemies.
class PlayerPortalController final : public BaseGameObject {
 public:
  void OnStart() override;
  static void Fields(auto&& field) {
    using T = PlayerPortalController;
    field(Names<&T::m_preset, &T::m_respawnPreset, &T::m_portalBlueDeathPrefab, &T::m_portalRedDeathPrefab,
                &T::m_portalBlueRespawnPrefab, &T::m_portalRedRespawnPrefab>);
  }

 private:
  void OnDeath();
  void OnRespawn(IGamePlayerController& player);
  void Dissolve();
  Routine Disappear(Ref<RenderersCollection> body);
  Routine Appear(Ref<RenderersCollection> body);
  void Reset(RenderersCollection& body, const PlayerPortalContainer& preset) const;
  const PlayerPortalContainer::PlayerPortalTeam& Side(const PlayerPortalContainer& preset) const;

  Ref<PlayerPortalContainer> m_preset, m_respawnPreset;
  Ref<PortalController> m_portalBlueDeathPrefab, m_portalRedDeathPrefab;
  Ref<PortalController> m_portalBlueRespawnPrefab, m_portalRedRespawnPrefab;
  Ref<IGamePlayerController> m_playerController;
  Ref<RenderersCollection> m_dyingBody;
  RoutineHandle m_dissolveAnimation, m_appearance;
  bool m_deathPortalOpened = false;  // in this life
};

}  // namespace game

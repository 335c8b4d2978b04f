#include <algorithm>

#include "game/data/players/TackleContainer.h"
#include "game/foundation/BaseGameObject.h"
#include "game/player/IGamePlayerController.h"
#include "game/presentation/ragdoll/RagdollController.h"
#include "game/presentation/ragdoll/RagdollPool.h"
#include "game/presentation/renderers/RenderersCollection.h"

namespace game {

// Lays a ragdoll in the place of a player who dies, until the player is back.
class RagdollOnKill final : public BaseGameObject {
 public:
  void OnStart() override {
    m_playerController = Object().Find<IGamePlayerController>();
    if (!m_playerController) return;
    m_playerController->LocalPlayerKilledSomebody += {this, &RagdollOnKill::OnKilledHere};
    m_playerController->PlayerWasKilled += {this, &RagdollOnKill::OnKillReported};
    m_playerController->LocalPlayerRespawned += {this, &RagdollOnKill::OnRespawned};
    m_playerController->RemotePlayerRespawned += {this, &RagdollOnKill::OnRespawned};
    m_playerController->RemotePlayerDeathStateChanged += {this, &RagdollOnKill::OnDeathStateChanged};
  }

 private:
  void OnKilledHere(const PlayerWasKilledEventData& kill) {
    Spawn();
    ShowDeath(kill);
  }

  void OnKillReported(const PlayerWasKilledEventData& kill) {
    Spawn();
    if (m_ragdollController && m_ragdollController->Preset()->remoteRagdoll) ShowDeath(kill);
  }

  // A client that came after the death gets no report of it, and so lays no ragdoll. It only hides the dead player's
  // body, which would stand there.
  void OnDeathStateChanged() {
    constexpr float Report = 0.3f;  // seconds: by then the report of a death has come
    Call(Report, [this] {
      if (!m_ragdollController) ShowBody(!m_playerController->IsDead());
    });
  }

  void OnRespawned() {
    ShowBody(true);
    m_isShown = false;
    if (std::exchange(m_ragdollController, nullptr)) RagdollPool::Instance().Recycle(*m_playerController);
  }

  void Spawn() {
    if (!m_ragdollController) m_ragdollController = RagdollPool::Instance().Spawn(*m_playerController);
  }

  void ShowDeath(const PlayerWasKilledEventData& kill) {
    if (!m_ragdollController || m_isShown) return;
    m_isShown = true;
    ShowBody(false);
    const float grenadeForce = m_ragdollController->Preset()->grenadeForce;
    const bool byAbility = kill.Killer && kill.WeaponSlotType == WeaponSlotType::Ability;
    // Another client may tell any push, so nobody flies further than from a grenade.
    const float force = byAbility ? grenadeForce : std::min(glm::length(kill.KillData.direction), grenadeForce);
    m_ragdollController->AddForce(kill.KillData.isHead ? BodyPoints::Head : BodyPoints::Body,
                                  Normalized(kill.KillData.direction) * force);
  }

  // For other players only: nobody sees the local player's own body.
  void ShowBody(bool on) {
    const Ref<RenderersCollection> body = Object().Find<RenderersCollection>();
    if (body && !m_playerController->IsCurrentPlayer()) body->Show(on);
  }

  Ref<IGamePlayerController> m_playerController;
  Ref<RagdollController> m_ragdollController;  // null while the player lives
  bool m_isShown = false;
};

static const Registered<RagdollOnKill> registered;

}  // namespace game

#include "game/presentation/ragdoll/RagdollOnKill.h"

#include <algorithm>

#include "engine/render/Renderer.h"
#include "game/data/players/TackleContainer.h"
#include "game/presentation/ragdoll/RagdollController.h"
#include "game/presentation/ragdoll/RagdollPool.h"
#include "game/presentation/renderers/RendererManager.h"
#include "game/presentation/renderers/RenderersCollection.h"

namespace game {

void RagdollOnKill::OnStart() {
  m_playerController = Object().Find<IGamePlayerController>();
  if (!m_playerController) return;
  m_playerController->LocalPlayerKilledSomebody += {this, &RagdollOnKill::OnKilledHere};
  m_playerController->PlayerWasKilled += {this, &RagdollOnKill::OnKillReported};
  m_playerController->LocalPlayerRespawned += {this, &RagdollOnKill::OnRespawned};
  m_playerController->RemotePlayerRespawned += {this, &RagdollOnKill::OnRespawned};
}

void RagdollOnKill::OnKilledHere(const PlayerWasKilledEventData& kill) {
  Spawn();
  ShowDeath(kill);
}

void RagdollOnKill::OnKillReported(const PlayerWasKilledEventData& kill) {
  Spawn();
  if (m_ragdollController && m_ragdollController->Preset()->remoteRagdoll) ShowDeath(kill);
}

void RagdollOnKill::Spawn() {
  if (!m_ragdollController) m_ragdollController = RagdollPool::Instance().Spawn(*m_playerController);
}

void RagdollOnKill::ShowDeath(const PlayerWasKilledEventData& kill) {
  if (!m_ragdollController || m_isShown) return;
  m_isShown = true;
  ShowBody(false);
  const float grenadeForce = m_ragdollController->Preset()->grenadeForce;
  const bool byAbility = kill.Killer && kill.WeaponSlotType == WeaponSlotType::Ability;
  // Another client says how strong the push was: nobody flies further than from a grenade.
  const float force = byAbility ? grenadeForce : std::min(glm::length(kill.KillData.direction), grenadeForce);
  m_ragdollController->AddForce(kill.KillData.isHead ? BodyPoints::Head : BodyPoints::Body,
                                Normalized(kill.KillData.direction) * force);
}

void RagdollOnKill::OnRespawned(IGamePlayerController&) {
  if (m_isShown) ShowBody(true);
  m_isShown = false;
  if (std::exchange(m_ragdollController, nullptr)) RagdollPool::Instance().Recycle(*m_playerController);
}

// One's own is never seen.
void RagdollOnKill::ShowBody(bool on) {
  if (m_playerController->IsCurrentPlayer()) return;
  const Ref<RenderersCollection> renderers = Object().Find<RenderersCollection>();
  if (!renderers) return;
  for (const Ref<RendererManager>& renderer : renderers->Renderers()) renderer->Renderer().Enable(on);
}

static const Registered<RagdollOnKill> registered;

}  // namespace game

#include "game/player/PlayerCollisionController.h"

#include <algorithm>

#include "engine/physics/Physics.h"
#include "game/data/TunedContainers.h"
#include "game/foundation/ControllersManager.h"
#include "game/player/IPlayerController.h"
#include "game/player/ISceneController.h"
#include "game/player/PlayerTags.h"
#include "game/session/IConnectionController.h"

namespace game {

void PlayerCollisionController::OnStart() {
  const auto player = Object().Find<IPlayerController>();
  if (!player || !player->IsCurrentPlayer()) Destroy();
}

void PlayerCollisionController::OnFrame() {
  if (!m_scene) m_scene = FindController<ISceneController>();
  if (!m_scene) return;
  if (m_scene->SceneType() == SceneType::LobbyScene) {
    return Physics::SetLayersMeet(Object().layer, Object().layer, !IsInCrowd());
  }
  // Team mates pass through each other, opponents too through theirs.
  const int mine = Layers::Index(PlayerTags::LOCAL_PLAYER);
  const int enemies = Layers::Index(m_preset->enemyLayerName), friends = Layers::Index(m_preset->friendLayerName);
  Physics::SetLayersMeet(mine, enemies, m_preset->enemyCollision);
  Physics::SetLayersMeet(mine, friends, m_preset->friendCollision);
  Physics::SetLayersMeet(friends, friends, m_preset->friendCollision);
  Physics::SetLayersMeet(enemies, enemies, HasTeams() ? m_preset->friendCollision : m_preset->enemyCollision);
}

bool PlayerCollisionController::IsInCrowd() const {
  const auto isNear = [this](const Ref<PlayerModel>& other) {
    return other && other->PlayerTransform &&
           glm::distance(other->PlayerTransform->Position(), Object().Position()) < m_preset->minDstance;
  };
  return std::ranges::count_if(m_scene->OtherPlayerModels(), isNear) >= m_preset->minCrowdSize;
}

static const Registered<PlayerCollisionController> registered;

}  // namespace game

#include <algorithm>

#include "engine/assets/Record.h"
#include "engine/physics/Physics.h"
#include "game/data/SerializableContainer.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/player/IPlayerController.h"
#include "game/player/ISceneController.h"
#include "game/player/PlayerTags.h"
#include "game/session/IConnectionController.h"

namespace game {

// How players keep apart from each other.
struct PlayerCollisionSettingsContainer : Asset {
  float minDstance = 1;  // metres; whoever is nearer to the local player belongs to the crowd
  int minCrowdSize = 3;
  std::string enemyLayerName = "Enemy", friendLayerName = "Friend";
  bool enemyCollision = true, friendCollision = false;

  static void Fields(auto&& field) {
    using T = PlayerCollisionSettingsContainer;
    field(Names<&T::minDstance, &T::minCrowdSize, &T::enemyLayerName, &T::enemyCollision, &T::friendLayerName,
                &T::friendCollision>);
  }
};

namespace {

// Decides which characters stop the local player's, and which let it through. In the lobby all stop it, unless a crowd
// stands around it. The rules are set for whole layers, so on this client other people's characters follow them, too.
class PlayerCollisionController final : public BaseGameObject {
 public:
  void OnStart() override {
    const auto player = Object().Find<IPlayerController>();
    if (!player || !player->IsCurrentPlayer()) Destroy();
  }

  void OnFrame() override {
    if (!m_scene) m_scene = FindController<ISceneController>();
    if (!m_scene) return;
    if (m_scene->SceneType() == SceneType::LobbyScene) {
      return Physics::SetLayersMeet(Object().layer, Object().layer, !IsInCrowd());
    }
    // In both teams, players walk through their team-mates. Opponents stop each other.
    const int mine = Layers::Index(PlayerTags::LOCAL_PLAYER);
    const int enemies = Layers::Index(m_preset->enemyLayerName), friends = Layers::Index(m_preset->friendLayerName);
    Physics::SetLayersMeet(mine, enemies, m_preset->enemyCollision);
    Physics::SetLayersMeet(mine, friends, m_preset->friendCollision);
    Physics::SetLayersMeet(friends, friends, m_preset->friendCollision);
    Physics::SetLayersMeet(enemies, enemies, HasTeams() ? m_preset->friendCollision : m_preset->enemyCollision);
  }

  static void Fields(auto&& field) { field(Names<&PlayerCollisionController::m_preset>); }

 private:
  bool IsInCrowd() const {
    const auto isNear = [this](const Ref<PlayerModel>& other) {
      return other && other->PlayerTransform &&
             glm::distance(other->PlayerTransform->Position(), Object().Position()) < m_preset->minDstance;
    };
    return std::ranges::count_if(m_scene->OtherPlayerModels(), isNear) >= m_preset->minCrowdSize;
  }

  Ref<PlayerCollisionSettingsContainer> m_preset;
  Ref<ISceneController> m_scene;
};

const Registered<PlayerCollisionSettingsContainer> preset;
const Registered<PlayerCollisionController> registered;

}  // namespace
}  // namespace game

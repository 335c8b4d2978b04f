#include "game/startup/StartupSceneary.h"

#include "engine/core/Engine.h"
#include "engine/core/Scene.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/gui/IInventoryScreen.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/server/ServerEvents.h"
#include "game/session/IConnectionController.h"
#include "game/tutorial/ITutorialManager.h"

namespace game {
namespace {

bool IsNewPlayer() {
  const PlayerState& player = Profile();
  return player.Ifi() || player.TutorialStep() <= 0;
}

void ShowFirstLogin() {
  const std::shared_ptr<SceneLoad> load = Scenes::LoadAsync("Player_Rendering_Scene");
  if (!load) return;
  load->Completed += [] {
    ControllersManager::Instance().GetControllerOrWait<IInventoryPlayerView>(
        [](Ref<IInventoryPlayerView> view) { view->Init("FirstLoginScreen", /*openRewardPopup=*/false); });
  };
}

}  // namespace

void StartupSceneary::Start() {
  static Global<StartupSceneary> sceneary;
  *sceneary;
}

StartupSceneary::StartupSceneary() {
  Broadcaster::On<PlayerInitedByServer>() += {this, &StartupSceneary::OnPlayerInitedByServer};
}

void StartupSceneary::OnPlayerInitedByServer() {
  TheGame::ioc().getClass<ITutorialManager>();  // creates the manager, which listens from now on
  if (IsNewPlayer()) {
    ShowFirstLogin();
  } else if (const auto connection = FindController<IConnectionController>()) {
    connection->StartJoinLobbyRoom();
  }
}

}  // namespace game

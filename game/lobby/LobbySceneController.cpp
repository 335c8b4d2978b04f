#include "game/lobby/LobbySceneController.h"

#include "engine/net/NetObject.h"
#include "engine/render/Camera.h"
#include "game/battle/RespawnController.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/gui/widgets/Icons.h"
#include "game/lobby/LobbyFooter.h"
#include "game/lobby/LobbyScreen.h"
#include "game/player/IPlayerController.h"
#include "game/rendering/GraphicsManager.h"
#include "game/session/ConnectionSceneCanvas.h"

namespace game {

void LobbySceneController::OnCreate() {
  ControllersManager::Instance().AddController(this);
  if (const Ref<GraphicsManager> graphics = GraphicsManager::Instance()) graphics->ShadowForAllPlayers = true;
  IconLoader::CreateInstance();
}

void LobbySceneController::OnStart() {
  StartRoutine(CreatePlayerObjectViaNetwork());
  if (const Ref<ConnectionSceneCanvas> loading = ConnectionSceneCanvas::Current()) {
    loading->OnHidingCanvas += {this, &LobbySceneController::OpenFirstScreen};
  }
}

void LobbySceneController::OpenFirstScreen() {
  const Ref<IGuiManager> gui = TheGame::ioc().getClass<IGuiManager>();
  if (!gui) return;
  if (const Ref<LobbyFooter> footer = gui->Show<LobbyFooter>(DisplayMode::Persistent)) footer->Init();
  gui->Show<LobbyScreen>(DisplayMode::Screen);
}

void LobbySceneController::OnDestroy() { IconLoader::Dispose(); }

Routine LobbySceneController::CreatePlayerObjectViaNetwork() {
  co_await until([] { return Room::Current().Now() == Room::State::Inside; });
  constexpr bool isPlayer = true;
  constexpr int index = 0;
  NetObject::Create("LobbyPlayer", Vec3(0), Quat(1, 0, 0, 0), {Room::Current().Me().userId, isPlayer, index});
}

std::vector<Ref<PlayerModel>> LobbySceneController::OtherPlayerModels() const {
  std::vector<Ref<PlayerModel>> others = m_allPlayerModels;
  std::erase_if(others, [](const Ref<PlayerModel>& player) { return player->LobbyController->IsCurrentPlayer(); });
  return others;
}

void LobbySceneController::AddNewPlayer(PlayerModel& player) {
  m_allPlayerModels.push_back(player);
  if (player.LobbyController->IsCurrentPlayer()) m_myPlayer = player;
}

void LobbySceneController::RespawnPlayer(PlayerModel& player) {
  const Ref<RespawnsCollection> places = FindController<RespawnsCollection>();
  if (!places) return;
  std::vector<Vec3> players;
  for (const Ref<PlayerModel>& other : m_allPlayerModels) players.push_back(other->PlayerTransform->Position());
  const Ref<RespawnController> place = ChooseRespawn(places->All(), players);
  if (!place) return;
  place->SpawnPlayer(*player.PlayerTransform);
  // Somebody may have come to the same place at the same moment. Each stands on another side of it, so that they push each
  // other apart; from one point both would give way in the same direction, for ever.
  const Quat side = AngleAxis(137.5f * static_cast<float>(player.LobbyController->View()->Owner().number), {0, 1, 0});
  player.PlayerTransform->SetPosition(player.PlayerTransform->Position() + side * Vec3{0.1f, 0, 0});
}

static const Registered<LobbySceneController> registered;

}  // namespace game

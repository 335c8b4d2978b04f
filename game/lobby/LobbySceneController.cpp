#include <algorithm>

#include "engine/net/NetObject.h"
#include "engine/render/Camera.h"
#include "game/battle/RespawnController.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/gui/widgets/Icons.h"
#include "game/lobby/ILobbySceneController.h"
#include "game/lobby/LobbyFooter.h"
#include "game/lobby/LobbyScreen.h"
#include "game/player/IPlayerController.h"
#include "game/rendering/GraphicsManager.h"
#include "game/session/ConnectionSceneCanvas.h"

namespace game {
namespace {

// Puts this client's character into the lobby's room, and knows everybody's.
class LobbySceneController final : public BaseGameObject, public ILobbySceneController {
 public:
  game::SceneType SceneType() const override { return game::SceneType::LobbyScene; }
  Ref<Camera> MainCamera() const override { return m_mainCamera; }
  Ref<PlayerModel> MyPlayer() const override { return m_myPlayer; }
  std::vector<Ref<PlayerModel>> AllPlayerModels() const override { return m_allPlayerModels; }
  std::vector<Ref<PlayerModel>> OtherPlayerModels() const override {
    std::vector<Ref<PlayerModel>> others = m_allPlayerModels;
    std::erase_if(others, [](const Ref<PlayerModel>& player) { return player->LobbyController->IsCurrentPlayer(); });
    return others;
  }
  void AddNewPlayer(PlayerModel& player) override {
    m_allPlayerModels.push_back(player);
    if (player.LobbyController->IsCurrentPlayer()) m_myPlayer = player;
  }
  void RemovePlayer(PlayerModel& player) override { std::erase(m_allPlayerModels, Ref(player)); }
  void RespawnPlayer(PlayerModel& player) override {
    const Ref<RespawnsCollection> places = FindController<RespawnsCollection>();
    if (!places || places->All().empty()) return;
    std::vector<Vec3> others;
    for (const Ref<PlayerModel>& other : m_allPlayerModels) {
      if (other != &player) others.push_back(other->PlayerTransform->Position());
    }
    // Players who come at the same moment don't know of each other yet. So each first tries a place chosen by their
    // number.
    const auto number = static_cast<std::size_t>(player.PhotonView->Owner().number);
    const Ref<RespawnController> own = places->All()[number % places->All().size()];
    const bool isFree = own->GetMinDistanceToPawn(others) > Near;
    (isFree ? own : ChooseRespawn(places->All(), others))->SpawnPlayer(*player.PlayerTransform);
  }

  void OnCreate() override {
    ControllersManager::Instance().AddController(this);
    if (const Ref<GraphicsManager> graphics = GraphicsManager::Instance()) graphics->ShadowForAllPlayers = true;
    IconLoader::CreateInstance();
  }
  void OnStart() override {
    StartRoutine(CreatePlayerObjectViaNetwork());
    StartRoutine(StepAside());
    if (const Ref<ConnectionSceneCanvas> loading = ConnectionSceneCanvas::Current()) {
      loading->OnHidingCanvas += {this, &LobbySceneController::OpenFirstScreen};
    }
  }
  void OnDestroy() override { IconLoader::Dispose(); }
  static void Fields(auto&& field) { field(Names<&LobbySceneController::m_mainCamera>); }

 private:
  Routine CreatePlayerObjectViaNetwork() {
    co_await until([] { return Room::Current().Now() == Room::State::Inside; });
    constexpr bool isPlayer = true;
    constexpr int index = 0;
    NetObject::Create("LobbyPlayer", Vec3(0), Quat(1, 0, 0, 0), {Room::Current().Me().userId, isPlayer, index});
  }
  // Two players may have appeared at the same place. Then the second one moves to another, while the loading picture
  // still covers the lobby.
  Routine StepAside() {
    for (; ConnectionSceneCanvas::Current(); co_await nextFrame()) {
      if (m_myPlayer && StandsInSomebody(*m_myPlayer)) RespawnPlayer(*m_myPlayer);
    }
  }
  // Whether the player stands in somebody who came earlier.
  bool StandsInSomebody(const PlayerModel& player) const {
    return std::ranges::any_of(m_allPlayerModels, [&](const Ref<PlayerModel>& other) {
      return other->PhotonView->netId < player.PhotonView->netId &&
             glm::distance(other->PlayerTransform->Position(), player.PlayerTransform->Position()) < Near;
    });
  }
  void OpenFirstScreen() {
    const Ref<IGuiManager> gui = TheGame::ioc().getClass<IGuiManager>();
    if (!gui) return;
    if (const Ref<LobbyFooter> footer = gui->Show<LobbyFooter>(DisplayMode::Persistent)) footer->Init();
    gui->Show<LobbyScreen>(DisplayMode::Screen);
  }

  static constexpr float Near = 1;  // metres; players who are closer stand in each other

  Ref<Camera> m_mainCamera;
  std::vector<Ref<PlayerModel>> m_allPlayerModels;
  Ref<PlayerModel> m_myPlayer;
};
const Registered<LobbySceneController> registered;

}  // namespace
}  // namespace game

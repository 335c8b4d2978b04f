#pragma once
#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"
#include "game/lobby/ILobbySceneController.h"

namespace game {

// Puts this client's character into the lobby's room, and knows everybody's.
class LobbySceneController final : public BaseGameObject, public ILobbySceneController {
 public:
  game::SceneType SceneType() const override { return game::SceneType::LobbyScene; }
  Ref<Camera> MainCamera() const override { return m_mainCamera; }
  Ref<PlayerModel> MyPlayer() const override { return m_myPlayer; }
  std::vector<Ref<PlayerModel>> OtherPlayerModels() const override;
  std::vector<Ref<PlayerModel>> AllPlayerModels() const override { return m_allPlayerModels; }
  void AddNewPlayer(PlayerModel& player) override;
  void RemovePlayer(PlayerModel& player) override { std::erase(m_allPlayerModels, Ref(player)); }
  void RespawnPlayer(PlayerModel& player) override;

  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;
  static void Fields(auto&& field) { field(Names<&LobbySceneController::m_mainCamera>); }

 private:
  Routine CreatePlayerObjectViaNetwork();
  void OpenFirstScreen();

  Ref<Camera> m_mainCamera;
  std::vector<Ref<PlayerModel>> m_allPlayerModels;
  Ref<PlayerModel> m_myPlayer;
};

}  // namespace game

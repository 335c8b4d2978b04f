#pragma once
#include <vector>

#include "engine/core/Event.h"
#include "game/meta/PlayerModel.h"

namespace game {

enum class SceneType { LobbyScene, BattleScene };

// Who is in the scene, be it the lobby or a battle. FindController finds it.
struct ISceneController {
  virtual ~ISceneController() = default;
  virtual game::SceneType SceneType() const = 0;
  virtual Ref<Camera> MainCamera() const = 0;
  virtual Ref<PlayerModel> MyPlayer() const = 0;  // null: it isn't there yet
  virtual std::vector<Ref<PlayerModel>> OtherPlayerModels() const = 0;
  virtual std::vector<Ref<PlayerModel>> AllPlayerModels() const = 0;
  virtual void AddNewPlayer(PlayerModel&) = 0;
  virtual void RemovePlayer(PlayerModel&) = 0;
  virtual void RespawnPlayer(PlayerModel&) = 0;  // moves the player to the best free spawn point
};

}  // namespace game

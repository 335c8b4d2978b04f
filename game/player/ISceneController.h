#pragma once
#include <vector>

#include "engine/core/Event.h"
#include "game/meta/PlayerModel.h"

namespace game {

enum class SceneType { LobbyScene, BattleScene };

// Who is in the scene, whatever scene it is. In the registry.
struct ISceneController {
  virtual ~ISceneController() = default;
  virtual game::SceneType SceneType() const = 0;
  virtual Ref<Camera> MainCamera() const = 0;
  virtual Ref<PlayerModel> MyPlayer() const = 0;  // none: not there yet
  virtual std::vector<Ref<PlayerModel>> OtherPlayerModels() const = 0;
  virtual std::vector<Ref<PlayerModel>> AllPlayerModels() const = 0;
  virtual void AddNewPlayer(PlayerModel&) = 0;
  virtual void RemovePlayer(PlayerModel&) = 0;
  virtual void RespawnPlayer(PlayerModel&) = 0;  // to the best free spawn point
};

}  // namespace game

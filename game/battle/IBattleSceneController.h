#pragma once
#include <string_view>
#include <vector>

#include "game/data/players/PlayerContainer.h"
#include "game/player/IGamePlayerController.h"
#include "game/player/ISceneController.h"

namespace game {

struct IBattleSceneController : ISceneController {
  virtual const PlayerContainer& PlayerPreset() const = 0;
  virtual std::vector<Ref<PlayerModel>> EnemyModels() const = 0;
  virtual std::vector<Ref<PlayerModel>> FriendModels() const = 0;
  virtual Ref<PlayerModel> GetPlayerByID(std::string_view profileId) const = 0;
  virtual Ref<PlayerModel> GetPlayerByPhoton(std::string_view userId) const = 0;
  virtual Ref<PlayerModel> GetPlayerByPhotonViewID(int netId) const = 0;
  virtual void OnTeamSelectedForLocalPlayer(Delegate<>) = 0;  // at once, or when it is
  virtual void DestroyBot(PlayerModel&) = 0;
};

}  // namespace game

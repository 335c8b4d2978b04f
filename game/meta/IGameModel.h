#pragma once
#include <string>
#include <utility>
#include "engine/core/Ref.h"
#include "game/foundation/TheGame.h"

namespace game {

class PlayerState;
struct AbilityList;
struct RemoteGameConfig;
class DailyTaskCollection;
struct StoreItemsList;
struct BattlePassData;
struct IGameInitializer;
enum class SocialPlatform : int;

// The root of the profile. What it returns lives as long as it does and is refilled by the server's pushes.
struct IGameModel {
  virtual ~IGameModel() = default;
  virtual PlayerState& Player() = 0;
  virtual AbilityList& Abilities() = 0;
  virtual RemoteGameConfig& GameConfig() = 0;
  virtual DailyTaskCollection& DailyTasks() = 0;
  virtual StoreItemsList& ShopItems() = 0;
  virtual BattlePassData& BattlePass() = 0;
  virtual IGameInitializer& GameInitializer() = 0;

  virtual void StartTheGame() = 0;
  virtual void SavePlatformUserIds() = 0;  // of those one is signed in with
  virtual void RemovePlatformUserId(SocialPlatform) = 0;
  virtual std::pair<SocialPlatform, std::string> GetPlatformUserId() = 0;  // who signs in
};
inline IGameModel& Model() { return *TheGame::ioc().getClass<IGameModel>(); }
inline PlayerState& Profile() { return Model().Player(); }  // of whoever is signed in

}  // namespace game

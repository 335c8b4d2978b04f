#pragma once
#include <memory>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <utility>

#include "engine/core/Ref.h"
#include "game/foundation/TheGame.h"

namespace game {

class PlayerState;
struct AbilityList;
struct RemoteGameConfig;
struct DailyTaskCollection;
struct StoreItemsList;
struct BattlePassData;
struct IGameInitializer;
enum class SocialPlatform : int;

// The root of the profile. What its functions return lives as long as the model; the server's pushes refill it.
struct IGameModel {
  virtual ~IGameModel() = default;
  virtual PlayerState& Player() = 0;
  template <class T> T& Latest();  // the last T that the server pushed (PushedAndKept); an empty one before the first
  AbilityList& Abilities();
  RemoteGameConfig& GameConfig();
  DailyTaskCollection& DailyTasks();
  StoreItemsList& ShopItems();
  BattlePassData& BattlePass();
  virtual IGameInitializer& GameInitializer() = 0;

  virtual void StartTheGame() = 0;
  virtual void SavePlatformUserIds() = 0;  // saves the ids for all platforms that the player is signed in with
  virtual void RemovePlatformUserId(SocialPlatform) = 0;
  virtual std::pair<SocialPlatform, std::string> GetPlatformUserId() = 0;  // the platform and id to sign in with

 private:
  std::unordered_map<std::type_index, std::shared_ptr<void>> m_latest;
};
template <class T> T& IGameModel::Latest() {
  std::shared_ptr<void>& latest = m_latest[typeid(T)];
  if (!latest) latest = std::make_shared<T>();
  return *static_cast<T*>(latest.get());
}
inline IGameModel& Model() { return *TheGame::ioc().getClass<IGameModel>(); }
inline PlayerState& Profile() { return Model().Player(); }  // the profile of whoever is signed in

}  // namespace game

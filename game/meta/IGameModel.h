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

// The root of the profile. What it returns lives as long as it does and is refilled by the server's pushes.
struct IGameModel {
  virtual ~IGameModel() = default;
  virtual PlayerState& Player() = 0;
  template <class T> T& Latest();  // what was pushed last (PushedAndKept); before that, an empty one
  AbilityList& Abilities();
  RemoteGameConfig& GameConfig();
  DailyTaskCollection& DailyTasks();
  StoreItemsList& ShopItems();
  BattlePassData& BattlePass();
  virtual IGameInitializer& GameInitializer() = 0;

  virtual void StartTheGame() = 0;
  virtual void SavePlatformUserIds() = 0;  // of all platforms that the player is signed in with
  virtual void RemovePlatformUserId(SocialPlatform) = 0;
  virtual std::pair<SocialPlatform, std::string> GetPlatformUserId() = 0;  // the one to sign in with

 private:
  std::unordered_map<std::type_index, std::shared_ptr<void>> m_latest;
};
template <class T> T& IGameModel::Latest() {
  std::shared_ptr<void>& latest = m_latest[typeid(T)];
  if (!latest) latest = std::make_shared<T>();
  return *static_cast<T*>(latest.get());
}
inline IGameModel& Model() { return *TheGame::ioc().getClass<IGameModel>(); }
inline PlayerState& Profile() { return Model().Player(); }  // of whoever is signed in

}  // namespace game

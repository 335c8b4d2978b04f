#include "engine/assets/Record.h"
#include "engine/core/Device.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/meta/AbilityList.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/rewards/DailyTasks.h"
#include "game/meta/rewards/StoreItems.h"
#include "game/meta/server/ErrorData.h"
#include "game/services/ISocialManager.h"
#include "game/startup/GameInitializer.h"
#include "game/startup/ServiceTables.h"

namespace game {
namespace {

std::string UserIdKey(SocialPlatform platform) { return std::string(EnumName(platform)) + "_ID"; }

class GameModel final : public Tracked, public IGameModel {
 public:
  PlayerState& Player() override { return m_player; }
  AbilityList& Abilities() override { return m_abilities; }
  RemoteGameConfig& GameConfig() override { return m_gameConfig; }
  DailyTaskCollection& DailyTasks() override { return m_dailyTasks; }
  StoreItemsList& ShopItems() override { return m_shopItems; }
  BattlePassData& BattlePass() override { return m_battlePass; }
  IGameInitializer& GameInitializer() override { return m_gameInitializer; }

  void StartTheGame() override {
    m_gameInitializer.OnInitEnd -= {this, &GameModel::OnInitComplete};
    m_gameInitializer.OnInitEnd += {this, &GameModel::OnInitComplete};
    m_gameInitializer.StartInit();
  }

  void SavePlatformUserIds() override {
    for (const SocialPlatform platform : m_socialManager->Platforms()) {
      const std::optional<std::string> id = m_socialManager->UserId(platform);
      if (id) PlayerPrefsWrapper::SetString(UserIdKey(platform), *id);
    }
  }
  void RemovePlatformUserId(SocialPlatform platform) override { PlayerPrefsWrapper::Delete(UserIdKey(platform)); }
  std::pair<SocialPlatform, std::string> GetPlatformUserId() override {
    for (const SocialPlatform platform : m_socialManager->Platforms()) {
      const std::string key = UserIdKey(platform);
      if (PlayerPrefsWrapper::HasKey(key)) return {platform, PlayerPrefsWrapper::GetString(key, "")};
    }
    return {SocialPlatform::DeviceId, Device::Current().id + "_"};
  }

 private:
  void OnInitComplete(bool isError, const std::string& message) {
    m_gameInitializer.OnInitEnd -= {this, &GameModel::OnInitComplete};
    IBroadcaster& bus = Bus();
    if (!isError) return bus.Invoke(BroadcasterEventCodes::LoadingQueueFinished);
    CinderLog::LogError("{0}", message);
    bus.Invoke(BroadcasterEventCodes::ShowError, ErrorData{.Title = message});
  }

  PlayerState m_player;
  AbilityList m_abilities;
  RemoteGameConfig m_gameConfig;
  DailyTaskCollection m_dailyTasks;
  StoreItemsList m_shopItems;
  BattlePassData m_battlePass;
  game::GameInitializer m_gameInitializer;
  LazyInjection<ISocialManager> m_socialManager;
};

}  // namespace

void GameModelInit(IIoC& services) { services.Register<IGameModel, GameModel>(); }

}  // namespace game

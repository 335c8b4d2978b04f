#include "engine/assets/Record.h"
#include "engine/core/Device.h"
#include "game/foundation/ServiceTables.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/meta/AbilityList.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/meta/rewards/DailyTasks.h"
#include "game/meta/rewards/DailyTasksEventAggregator.h"
#include "game/meta/rewards/StoreItems.h"
#include "game/meta/server/ErrorData.h"
#include "game/meta/server/ServerEvents.h"
#include "game/services/ISocialManager.h"
#include "game/startup/GameInitializer.h"

namespace game {
namespace {

std::string UserIdKey(SocialPlatform platform) { return std::string(EnumName(platform)) + "_ID"; }

class GameModel final : public Tracked, public IGameModel {
 public:
  GameModel() {
    UpdateManager::Instance().QuitEvt += {this, [] { TheGame::ioc().remove<IGameModel>(); }};
  }
  PlayerState& Player() override { return m_player; }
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
    if (!isError) return Broadcaster::Raise(LoadingQueueFinished{});
    CinderLog::LogError("{0}", message);
    Broadcaster::Raise(ErrorData{.Title = message});
  }

  PlayerState m_player;
  DailyTasksEventAggregator m_deeds;
  game::GameInitializer m_gameInitializer;
  LazyInjection<ISocialManager> m_socialManager;
};

}  // namespace

AbilityList& IGameModel::Abilities() { return Latest<AbilityList>(); }
RemoteGameConfig& IGameModel::GameConfig() { return Latest<RemoteGameConfig>(); }
DailyTaskCollection& IGameModel::DailyTasks() { return Latest<DailyTaskCollection>(); }
StoreItemsList& IGameModel::ShopItems() { return Latest<StoreItemsList>(); }
BattlePassData& IGameModel::BattlePass() { return Latest<BattlePassData>(); }

void GameModelInit(IIoC& services) { services.Register<IGameModel, GameModel>(); }

}  // namespace game

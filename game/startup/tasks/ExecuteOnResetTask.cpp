#include "game/startup/tasks/ExecuteOnResetTask.h"

#include "game/data/texts/Locale.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/TheGame.h"
#include "game/services/StatisticSystem.h"
#include "game/startup/content/AssetManager.h"
#include "game/startup/content/ContentPackages.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {

void ExecuteOnResetTask::Start() {
  TheGame::ioc().getClass<IBundlesManager>()->UnloadAllBundles(true);
  TheGame::ioc().RemoveAll();
  Locale::Uninit();
  StatisticSystem::Uninit();
  const ControllersManager& controllers = ControllersManager::Instance();
  if (const auto assets = controllers.GetController<AssetManager>()) assets->Clear();
  if (const auto weapons = controllers.GetController<IWeaponInstantiationManager>()) weapons->Clear();
  Complete.Raise(*this);
}

}  // namespace game

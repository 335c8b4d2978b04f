#pragma once
#include "game/foundation/Broadcaster.h"
#include "game/foundation/CinderLog.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/OnMainThread.h"
#include "game/foundation/PhotonEventsManager.h"
#include "game/startup/LoadingScene.h"

namespace game {

void NetworkObjectPoolInit();  // each ObjectPool gets a NetworkObjectPool

// What must be there before anything else. For EngineSettings.
using StartupHook = void (*)();
inline constexpr StartupHook BeforeFirstScene[] = {ControllersManager::Init, Broadcaster::Init, CinderLog::Init,
                                                   LoadingScene::Init};
inline constexpr StartupHook AfterFirstScene[] = {CoroutineExtention::Init, PhotonEventsManager::Init,
                                                  NetworkObjectPoolInit};

}  // namespace game

#pragma once
#include "game/foundation/ControllersManager.h"
#include "game/foundation/events/PhotonEventsManager.h"
#include "game/foundation/frames/OnMainThread.h"
#include "game/foundation/log/CinderLog.h"
#include "game/startup/LoadingScene.h"

namespace game {

void NetworkObjectPoolInit();  // each ObjectPool gets a NetworkObjectPool

// Functions that the engine calls as it opens the first scene, before any component's OnStart.
using StartupHook = void (*)();
inline constexpr StartupHook BeforeFirstScene[] = {ControllersManager::Init, CinderLog::Init, LoadingScene::Init};
inline constexpr StartupHook AfterFirstScene[] = {CoroutineExtention::Init, PhotonEventsManager::Init,
                                                  NetworkObjectPoolInit};

}  // namespace game

#include "game/startup/content/AssetManager.h"

#include "engine/assets/Record.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/log/CinderLog.h"

namespace game {

void AssetManager::OnCreate() { ControllersManager::Instance().AddController(this); }

void AssetManager::ReportMissing(const std::string& path) { CinderLog::LogError("Unable to load resource {0}", path); }

static const Registered<AssetManager> registered;

}  // namespace game

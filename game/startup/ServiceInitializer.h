#pragma once
#include <string_view>

#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// An object that lives as long as the process, made from a template in "InitServices".
struct PersistentService {
  std::string_view className, prefabName = className;
};

// In the order in which they are made.
inline constexpr PersistentService PersistentServices[] = {
    {"Preloader"},
    {"FPSController"},
    {"ServerManager"},
    {"RuntimePresetUpdater"},
    {"AssetManager"},
    {"QualitySettingsManager"},
    {"RenderToTextureManager"},
    {"UpdateManager"},
    {"WeaponInstantiationManager"},
    {"ConnectionController"},
    {"SkinsSceneController", "SkinsCollection"},
    {"TimerController", "GameTimer"},
    {"GraphicsManager"},
    {"Console"},
};

class ServiceInitializer : public Component {
 public:
  void Initialize();
};

}  // namespace game

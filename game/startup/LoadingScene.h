#pragma once
#include <functional>
#include <string_view>

#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// The scene that is shown between all others.
struct LoadingScene {
  static constexpr std::string_view Name = "Loading_Scene";

  static void Init();  // start-up hook
  // Opens the loading scene unless it is open, then calls `there`. Calls it again for each scene that is loaded beside
  // the loading scene, until the next LoadIfNeed.
  static void LoadIfNeed(std::function<void()> there);
  static Event<>& LoadingSceneUnloaded();
  // A scene has been loaded and has replaced all others, also the loading scene.
  static Event<const Scene&>& OtherSceneActivated();
  static Event<const Scene&>& NextOtherSceneActivation();  // like OtherSceneActivated, but calls each listener once
  static void OnOtherSceneActivated(Delegate<const Scene&> listener) { NextOtherSceneActivation() += listener; }
};

}  // namespace game

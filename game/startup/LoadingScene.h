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
  // Calls `there` once the loading scene is shown, at once if it is open. Until the next LoadIfNeed it is called again
  // for every scene that comes while the loading scene is open.
  static void LoadIfNeed(std::function<void()> there);
  static Event<>& LoadingSceneUnloaded();
  // Another scene than the loading scene has taken the place of all others.
  static Event<const Scene&>& OtherSceneActivated();
  static Event<const Scene&>& NextOtherSceneActivation();  // the same, once: then it forgets its listeners
  static void OnOtherSceneActivated(Delegate<const Scene&> listener) { NextOtherSceneActivation() += listener; }
};

}  // namespace game

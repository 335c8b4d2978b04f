#pragma once
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace engine {
class Canvas;
}

namespace game {

// The view "BattleScreen", with everything that one sees of a battle besides the scene.
struct IBattleScreen {
  virtual ~IBattleScreen() = default;
  virtual Ref<Canvas> ScreenCanvas() const = 0;  // disabled until the loading view has gone
};

}  // namespace game

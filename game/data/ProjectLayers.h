#pragma once
#include "game/foundation/Game.h"

namespace game {

// The layers that code knows by number. It finds the others by name.
struct ProjectLayers {
  static constexpr int DEFAULT_LAYER = 0, TRANSPARENT_VFX_LAYER = 1, IGNORE_LAYER = 2, WATER_LAYER = 4, UI_LAYER = 5;
  static constexpr int PERSONAL_LAYER = 8, TEST_LAYER = 9, POST_PROCESSING_LAYER = 10, LEVEL_LAYER = 11;
  static constexpr int INTERACTABLE_LAYER = 12, SHOOTABLE_LAYER = 13, WEAPON_TEXTURE_RENDERER_LAYER = 14;
  static constexpr int NON_MAIN_OBJECT = 16, ENEMY_NON_MAIN_OBJECT = 17;
};

}  // namespace game

#pragma once
#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// A capsule that stands for a part of a body where soft shadows are drawn.
struct ShadowPrimitiveData {
  Ref<SceneObject> start, end;
  float radius = 0, sharpness = 0;
};

}  // namespace game

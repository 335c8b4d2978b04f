#pragma once
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// Carries where a character stands and looks, and moves the copies of others smoothly.
class PhotonTransformViewCustom : public Component {
 public:
  float VerticalLookAngle = 0, HorizontalLookAngle = 0, HorizontalHeadAngle = 0;  // degrees
  void SetSyncEnabled(bool);                                                      // owner only
  void SetInterpEnabled(bool);                                                    // off: copies jump
  void SetTargetSync(Ref<SceneObject>);                                           // whose yaw is sent; none: its own
};

}  // namespace game

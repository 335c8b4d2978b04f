#pragma once
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace game {

// Where a weapon stands before the camera that takes its picture.
struct RenderingOffsets {
  struct PositionRotationScale {
    Vec3 position{0}, rotation{0};  // rotation: degrees
    float scale = 1;

    void Place(SceneObject& object) const {  // relative to its parent
      object.SetLocalPosition(position);
      object.SetLocalRotation(FromEuler(rotation));
      object.SetLocalScale(Vec3(scale));
    }
  };
  PositionRotationScale slotOffset, deathScreenOffset, shopOffset;
  std::vector<PositionRotationScale> inventoryViewOffsets, tpsOffsets;
};

}  // namespace game

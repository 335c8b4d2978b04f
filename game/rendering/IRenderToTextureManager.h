#pragma once
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/data/weapons/RenderingOffsets.h"

namespace engine {
class Texture;
}  // namespace engine

namespace game {

struct SnapshotSettings {
  RenderingOffsets::PositionRotationScale offset = {};
  bool usePostProcess = false;
  bool destroyObject = false;  // afterwards; else it goes back to where it was
};

// Takes pictures of things. In the registry.
struct IRenderToTextureManager {
  virtual ~IRenderToTextureManager() = default;
  virtual Ref<Texture> CreateTexture(int width, int height) = 0;  // the manager owns it
  virtual void RenderImmediateTo(Ref<Texture>, SceneObject&, const SnapshotSettings& = {}) = 0;

  virtual void RenderContinuoslyTo(Ref<Texture>, SceneObject&, const SnapshotSettings& = {}) = 0;  // one at a time
  virtual void StopContinuousRender() = 0;
};

}  // namespace game

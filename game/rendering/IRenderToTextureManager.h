#pragma once
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/data/weapons/RenderingOffsets.h"

namespace engine {
class Light;
class Texture;
}  // namespace engine

namespace game {

enum class RenderPriority { High, Normal, Low };

struct SnapshotSettings {
  RenderingOffsets::PositionRotationScale offset = {};
  bool usePostProcess = false;
  bool destroyObject = false;  // true: ends the object afterwards; false: puts it back where it was
};

// Takes pictures of things: at once, or from a queue, one in each frame. FindController finds it.
struct IRenderToTextureManager {
  using Done = Delegate<Ref<Texture>>;
  virtual ~IRenderToTextureManager() = default;
  virtual Ref<Texture> CreateTexture(int width, int height) = 0;  // the manager owns it
  virtual Ref<Texture> RenderImmediate(SceneObject&, const SnapshotSettings& = {}) = 0;
  virtual void RenderImmediateTo(Ref<Texture>, SceneObject&, const SnapshotSettings& = {}) = 0;
  virtual void Render(SceneObject&, RenderPriority, int width, int height, Done, const SnapshotSettings& = {}) = 0;
  virtual void RenderTo(Ref<Texture>, SceneObject&, RenderPriority, Done = {}, const SnapshotSettings& = {}) = 0;

  virtual void RenderContinuoslyTo(Ref<Texture>, SceneObject&, const SnapshotSettings& = {}) = 0;  // only one at a time
  virtual void StopContinuousRender(bool clearQueue) = 0;
  virtual bool IsObjectUsed(const SceneObject&) const = 0;
  virtual Ref<engine::Light> Light() const = 0;
};

}  // namespace game

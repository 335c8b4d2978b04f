#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/tools/Collections.h"
#include "game/rendering/IRenderToTextureManager.h"
#include "game/rendering/studio/BorrowedObject.h"

namespace engine {
class Camera;
}

namespace game {

struct CameraAdditionalData;

// Takes an object to a studio of its own, draws it there, and puts it back.
class RenderToTextureManager : public BaseGameObject, public IRenderToTextureManager {
 public:
  Ref<Texture> CreateTexture(int width, int height) override;
  Ref<Texture> RenderImmediate(SceneObject&, const SnapshotSettings& = {}) override;
  void RenderImmediateTo(Ref<Texture>, SceneObject&, const SnapshotSettings& = {}) override;
  void Render(SceneObject&, RenderPriority, int width, int height, Done, const SnapshotSettings& = {}) override;
  void RenderTo(Ref<Texture>, SceneObject&, RenderPriority, Done = {}, const SnapshotSettings& = {}) override;

  void RenderContinuoslyTo(Ref<Texture>, SceneObject&, const SnapshotSettings& = {}) override;
  void StopContinuousRender(bool clearQueue) override;
  bool IsObjectUsed(const SceneObject&) const override;
  Ref<engine::Light> Light() const override { return m_light; }

  void OnCreate() override;
  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = RenderToTextureManager;
    field(Names<&T::m_renderCamera, &T::m_renderCameraData, &T::m_defaultRenderLayer, &T::m_objectPivot, &T::m_light,
                &T::m_defaultTextureResolution>);
    field(Names<&T::m_lightProbeAsset>, Optional);
  }

 private:
  struct Queued {
    Ref<SceneObject> object;
    std::uint32_t id;  // of the object, should it end before its turn
    std::function<void(SceneObject&)> action;
  };
  struct Live {
    BorrowedObject object;
    Ref<Texture> target;
  };
  void Enqueue(SceneObject&, RenderPriority, std::function<void(SceneObject&)>);
  void RunNext();
  void ClearQueue();
  void SetLayer(SceneObject&) const;
  void PlaceOnPivot(SceneObject&, const RenderingOffsets::PositionRotationScale&) const;
  void Shoot(SceneObject&, Texture& into);
  void OnSceneUnloaded(const Scene&);
  void Forget(std::uint32_t id);

  Ref<Camera> m_renderCamera;
  Ref<CameraAdditionalData> m_renderCameraData;
  std::string m_defaultRenderLayer = "WeaponTextureRenderer";
  Ref<SceneObject> m_objectPivot;
  Ref<engine::Light> m_light;
  Vec2 m_defaultTextureResolution{1280, 720};
  Ref<LightProbeAsset> m_lightProbeAsset;

  PriorityQueue<RenderPriority, Queued> m_queue;
  std::optional<Live> m_live;
  std::vector<std::uint32_t> m_usedObjects;  // one entry for each use
  std::vector<Ref<Texture>> m_createdTextures;
};

}  // namespace game

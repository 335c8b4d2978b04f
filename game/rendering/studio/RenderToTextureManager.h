#pragma once
#include <optional>
#include <vector>

#include "engine/assets/Record.h"
#include "game/foundation/BaseGameObject.h"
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
  void RenderImmediateTo(Ref<Texture>, SceneObject&, const SnapshotSettings& = {}) override;

  void RenderContinuoslyTo(Ref<Texture>, SceneObject&, const SnapshotSettings& = {}) override;
  void StopContinuousRender() override;

  void OnCreate() override;
  void OnFrame() override;
  static void Fields(auto&& field) {
    using T = RenderToTextureManager;
    field(Names<&T::m_renderCamera, &T::m_renderCameraData, &T::m_defaultRenderLayer, &T::m_objectPivot, &T::m_light>);
    field(Names<&T::m_lightProbeAsset>, Optional);
  }

 private:
  struct Live {
    BorrowedObject object;
    Ref<Texture> target;
  };
  void SetLayer(SceneObject&) const;
  void PlaceOnPivot(SceneObject&, const RenderingOffsets::PositionRotationScale&) const;
  void Shoot(SceneObject&, Texture& into);
  void OnSceneUnloaded(const Scene&);

  Ref<Camera> m_renderCamera;
  Ref<CameraAdditionalData> m_renderCameraData;
  std::string m_defaultRenderLayer = "WeaponTextureRenderer";
  Ref<SceneObject> m_objectPivot;
  Ref<engine::Light> m_light;
  Ref<LightProbeAsset> m_lightProbeAsset;

  std::optional<Live> m_live;
  std::vector<Ref<Texture>> m_createdTextures;
};

}  // namespace game

#include "game/rendering/studio/RenderToTextureManager.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/GameObjectExtensions.h"
#include "game/foundation/log/CinderLog.h"
#include "game/rendering/CameraAdditionalData.h"

namespace game {

namespace {

Ref<RenderToTextureManager> instance;

// While it lives, the camera has post-processing as asked for, and without it full colours: a battle view may be pale.
class PictureLook {
 public:
  PictureLook(Ref<CameraAdditionalData> camera, bool usePostProcess)
      : m_camera(camera), m_global(GlobalSaturationContainer::Instance()) {
    if (m_camera) m_wasPostProcessed = std::exchange(m_camera->postProcessing, usePostProcess);
    if (m_global) m_saturation = m_global->saturation;
    if (m_global && !usePostProcess) m_global->saturation = 1;
  }
  ~PictureLook() {
    if (m_camera) m_camera->postProcessing = m_wasPostProcessed;
    if (m_global) m_global->saturation = m_saturation;
  }
  PictureLook(const PictureLook&) = delete;

 private:
  Ref<CameraAdditionalData> m_camera;
  Ref<GlobalSaturationContainer> m_global;
  bool m_wasPostProcessed = false;
  float m_saturation = 1;
};

}  // namespace

void RenderToTextureManager::OnCreate() {
  if (instance) return Object().Destroy();
  instance = this;
  Scenes::KeepForever(Object().Root());
  ControllersManager::Instance().AddController(*this);
  Scenes::Unloaded() += {this, &RenderToTextureManager::OnSceneUnloaded};
  if (!m_renderCameraData) m_renderCameraData = Object().FindInChildren<CameraAdditionalData>(Which::All);
  if (m_renderCamera) m_renderCamera->Enable(false);
  if (m_light) m_light->Enable(false);
}

Ref<Texture> RenderToTextureManager::CreateTexture(int width, int height) {
  Texture& texture = Texture::Create({.width = width, .height = height, .depthBits = 16, .samples = 8});
  m_createdTextures.emplace_back(texture);
  return texture;
}

void RenderToTextureManager::SetLayer(SceneObject& object) const {
  GameObjectExtensions::SetLayer(object, std::max(Layers::Index(m_defaultRenderLayer), 0));
}

void RenderToTextureManager::PlaceOnPivot(SceneObject& object,
                                          const RenderingOffsets::PositionRotationScale& offset) const {
  SetLayer(object);
  object.SetParent(m_objectPivot, Keep::LocalPose);
  offset.Place(object);
}

void RenderToTextureManager::Shoot(SceneObject& object, Texture& into) {
  if (!m_renderCamera) return;
  object.SetActive(true);
  if (m_light) m_light->Enable(true);
  into.Release();
  m_renderCamera->target = into;
  m_renderCamera->Render();
  if (m_light) m_light->Enable(false);
  object.SetActive(false);
}

void RenderToTextureManager::RenderImmediateTo(Ref<Texture> target, SceneObject& object,
                                               const SnapshotSettings& settings) {
  if (!target) return CinderLog::Log("Unable to render, render texture is null");
  const BorrowedObject borrowed(object, m_lightProbeAsset);
  const PictureLook look(m_renderCameraData, settings.usePostProcess);
  PlaceOnPivot(object, settings.offset);
  Shoot(object, *target);
  settings.destroyObject ? object.Destroy() : borrowed.Restore();
}

// The object that is shown already keeps its place there, and what is known of where it belongs.
void RenderToTextureManager::RenderContinuoslyTo(Ref<Texture> target, SceneObject& object,
                                                 const SnapshotSettings& settings) {
  if (m_live && m_live->object.Object() == object) {
    m_live->target = target;
    return SetLayer(object);  // parts may have come since
  }
  StopContinuousRender();
  m_live.emplace(BorrowedObject(object, m_lightProbeAsset), target);
  PlaceOnPivot(object, settings.offset);
}

void RenderToTextureManager::StopContinuousRender() {
  if (!m_live) return;
  const Live ended = *std::exchange(m_live, std::nullopt);
  ended.object.Restore();
}

void RenderToTextureManager::OnFrame() {
  if (m_live && m_live->object.Object() && m_live->target) Shoot(*m_live->object.Object(), *m_live->target);
}

void RenderToTextureManager::OnSceneUnloaded(const Scene&) {
  StopContinuousRender();
  for (const Ref<Texture>& texture : m_createdTextures) {
    if (texture) texture->Destroy();
  }
  m_createdTextures.clear();
}

static const Registered<RenderToTextureManager> registered;

}  // namespace game

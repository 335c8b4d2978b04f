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

constexpr const char *NoTexture = "Unable to render, render texture is null",
                     *NoObject = "Unable to render, target game object is null";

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
  if (!target) return CinderLog::Log(NoTexture);
  const BorrowedObject borrowed(object, m_lightProbeAsset);
  const PictureLook look(m_renderCameraData, settings.usePostProcess);
  PlaceOnPivot(object, settings.offset);
  Shoot(object, *target);
  settings.destroyObject ? object.Destroy() : borrowed.Restore();
}

Ref<Texture> RenderToTextureManager::RenderImmediate(SceneObject& object, const SnapshotSettings& settings) {
  const Ref<Texture> texture = CreateTexture(int(m_defaultTextureResolution.x), int(m_defaultTextureResolution.y));
  RenderImmediateTo(texture, object, settings);
  return texture;
}

void RenderToTextureManager::Render(SceneObject& object, RenderPriority priority, int width, int height, Done done,
                                    const SnapshotSettings& settings) {
  Enqueue(object, priority, [=, this](SceneObject& shown) {
    if (!done) return;
    const Ref<Texture> texture = CreateTexture(width, height);
    RenderImmediateTo(texture, shown, settings);
    done(texture);
  });
}

void RenderToTextureManager::RenderTo(Ref<Texture> target, SceneObject& object, RenderPriority priority, Done done,
                                      const SnapshotSettings& settings) {
  Enqueue(object, priority, [=, this](SceneObject& shown) {
    RenderImmediateTo(target, shown, settings);
    done(target);
  });
}

void RenderToTextureManager::Enqueue(SceneObject& object, RenderPriority priority,
                                     std::function<void(SceneObject&)> action) {
  m_usedObjects.push_back(object.Id());
  m_queue.Enqueue(priority, {object, object.Id(), std::move(action)});
}

void RenderToTextureManager::RunNext() {
  const std::optional<Queued> next = m_queue.Dequeue();
  if (!next) return;
  Forget(next->id);
  next->object ? next->action(*next->object) : CinderLog::Log(NoObject);
}

void RenderToTextureManager::ClearQueue() {
  while (const std::optional<Queued> next = m_queue.Dequeue()) Forget(next->id);
}

void RenderToTextureManager::Forget(std::uint32_t id) {
  const auto found = std::ranges::find(m_usedObjects, id);
  if (found != m_usedObjects.end()) m_usedObjects.erase(found);
}

bool RenderToTextureManager::IsObjectUsed(const SceneObject& object) const {
  return std::ranges::find(m_usedObjects, object.Id()) != m_usedObjects.end();
}

// The object that is shown already keeps its place there, and what is known of where it belongs.
void RenderToTextureManager::RenderContinuoslyTo(Ref<Texture> target, SceneObject& object,
                                                 const SnapshotSettings& settings) {
  if (m_live && m_live->object.Object() == object) {
    m_live->target = target;
    return SetLayer(object);  // parts may have come since
  }
  StopContinuousRender(false);
  m_live.emplace(BorrowedObject(object, m_lightProbeAsset), target);
  m_usedObjects.push_back(object.Id());
  PlaceOnPivot(object, settings.offset);
}

void RenderToTextureManager::StopContinuousRender(bool clearQueue) {
  if (!m_live) return;
  const Live ended = *std::exchange(m_live, std::nullopt);
  Forget(ended.object.Id());
  ended.object.Restore();
  if (clearQueue) ClearQueue();
}

void RenderToTextureManager::OnFrame() {
  if (m_live && m_live->object.Object() && m_live->target) Shoot(*m_live->object.Object(), *m_live->target);
  RunNext();
}

void RenderToTextureManager::OnSceneUnloaded(const Scene&) {
  StopContinuousRender(false);
  ClearQueue();
  for (const Ref<Texture>& texture : m_createdTextures) {
    if (texture) texture->Destroy();
  }
  m_createdTextures.clear();
}

static const Registered<RenderToTextureManager> registered;

}  // namespace game

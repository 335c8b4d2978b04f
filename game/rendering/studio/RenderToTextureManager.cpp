#include <algorithm>
#include <functional>
#include <optional>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "game/data/ScreenEffectContainers.h"
#include "game/foundation/BaseGameObject.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/GameObjectExtensions.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/Collections.h"
#include "game/rendering/CameraAdditionalData.h"
#include "game/rendering/IRenderToTextureManager.h"
#include "game/rendering/studio/BorrowedObject.h"

namespace game {
namespace {

constexpr const char *NoTexture = "Unable to render, render texture is null",
                     *NoObject = "Unable to render, target game object is null";

// Decides how the camera's pictures look while this object lives: with post-processing or, without it, in full colours,
// even while the battle's colours fade.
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

// Moves an object into a studio away from the scene, draws it there, and puts it back.
class RenderToTextureManager : public BaseGameObject, public IRenderToTextureManager {
 public:
  Ref<Texture> CreateTexture(int width, int height) override {
    Texture& texture = Texture::Create({.width = width, .height = height, .depthBits = 16, .samples = 8});
    m_createdTextures.emplace_back(texture);
    return texture;
  }

  Ref<Texture> RenderImmediate(SceneObject& object, const SnapshotSettings& settings) override {
    const Ref<Texture> texture = CreateTexture(int(m_defaultTextureResolution.x), int(m_defaultTextureResolution.y));
    RenderImmediateTo(texture, object, settings);
    return texture;
  }

  void RenderImmediateTo(Ref<Texture> target, SceneObject& object, const SnapshotSettings& settings) override {
    if (!target) return CinderLog::Log(NoTexture);
    const BorrowedObject borrowed(object, m_lightProbeAsset);
    const PictureLook look(m_renderCameraData, settings.usePostProcess);
    PlaceOnPivot(object, settings.offset);
    Shoot(object, *target);
    target->Settle();
    settings.destroyObject ? object.Destroy() : borrowed.Restore();
  }

  void Render(SceneObject& object, RenderPriority priority, int width, int height, Done done,
              const SnapshotSettings& settings) override {
    Enqueue(object, priority, [=, this](SceneObject& shown) {
      if (!done) return;
      const Ref<Texture> texture = CreateTexture(width, height);
      RenderImmediateTo(texture, shown, settings);
      done(texture);
    });
  }

  void RenderTo(Ref<Texture> target, SceneObject& object, RenderPriority priority, Done done,
                const SnapshotSettings& settings) override {
    Enqueue(object, priority, [=, this](SceneObject& shown) {
      RenderImmediateTo(target, shown, settings);
      done(target);
    });
  }

  // An object that is already shown stays in the studio: only the target changes.
  void RenderContinuoslyTo(Ref<Texture> target, SceneObject& object, const SnapshotSettings& settings) override {
    if (m_live && m_live->object.Object() == object) {
      m_live->target = target;
      return SetLayer(object);  // parts that were added meanwhile aren't on this layer yet
    }
    StopContinuousRender(false);
    m_live.emplace(BorrowedObject(object, m_lightProbeAsset), target);
    m_usedObjects.push_back(object.Id());
    PlaceOnPivot(object, settings.offset);
  }

  void StopContinuousRender(bool clearQueue) override {
    if (!m_live) return;
    const Live ended = *std::exchange(m_live, std::nullopt);
    Forget(ended.object.Id());
    ended.object.Restore();
    if (clearQueue) ClearQueue();
  }

  bool IsObjectUsed(const SceneObject& object) const override {
    return std::ranges::find(m_usedObjects, object.Id()) != m_usedObjects.end();
  }

  Ref<engine::Light> Light() const override { return m_light; }

  void OnCreate() override {
    static Ref<RenderToTextureManager> instance;
    if (instance) return Object().Destroy();
    instance = this;
    Scenes::KeepForever(Object().Root());
    ControllersManager::Instance().AddController(*this);
    Scenes::Unloaded() += {this, &RenderToTextureManager::OnSceneUnloaded};
    if (!m_renderCameraData) m_renderCameraData = Object().FindInChildren<CameraAdditionalData>(Which::All);
    if (m_renderCamera) m_renderCamera->Enable(false);
    if (m_light) m_light->Enable(false);
  }

  void OnFrame() override {
    if (m_live && m_live->object.Object() && m_live->target) Shoot(*m_live->object.Object(), *m_live->target);
    RunNext();
  }

  static void Fields(auto&& field) {
    using T = RenderToTextureManager;
    field(Names<&T::m_renderCamera, &T::m_renderCameraData, &T::m_defaultRenderLayer, &T::m_objectPivot, &T::m_light,
                &T::m_defaultTextureResolution>);
    field(Names<&T::m_lightProbeAsset>, Optional);
  }

 private:
  struct Queued {
    Ref<SceneObject> object;
    std::uint32_t id;  // of the object, which may have ended before its turn
    std::function<void(SceneObject&)> action;
  };
  struct Live {
    BorrowedObject object;
    Ref<Texture> target;
  };

  void Enqueue(SceneObject& object, RenderPriority priority, std::function<void(SceneObject&)> action) {
    m_usedObjects.push_back(object.Id());
    m_queue.Enqueue(priority, {object, object.Id(), std::move(action)});
  }

  void RunNext() {
    const std::optional<Queued> next = m_queue.Dequeue();
    if (!next) return;
    Forget(next->id);
    next->object ? next->action(*next->object) : CinderLog::Log(NoObject);
  }

  void ClearQueue() {
    while (const std::optional<Queued> next = m_queue.Dequeue()) Forget(next->id);
  }

  void SetLayer(SceneObject& object) const {
    GameObjectExtensions::SetLayer(object, std::max(Layers::Index(m_defaultRenderLayer), 0));
  }

  void PlaceOnPivot(SceneObject& object, const RenderingOffsets::PositionRotationScale& offset) const {
    SetLayer(object);
    object.SetParent(m_objectPivot, Keep::LocalPose);
    offset.Place(object);
  }

  void Shoot(SceneObject& object, Texture& into) {
    if (!m_renderCamera) return;
    object.SetActive(true);
    if (m_light) m_light->Enable(true);
    into.Release();
    m_renderCamera->target = into;
    m_renderCamera->Render();
    if (m_light) m_light->Enable(false);
    object.SetActive(false);
  }

  void OnSceneUnloaded(const Scene&) {
    StopContinuousRender(false);
    ClearQueue();
    for (const Ref<Texture>& texture : m_createdTextures) {
      if (texture) texture->Destroy();
    }
    m_createdTextures.clear();
  }

  void Forget(std::uint32_t id) {
    const auto found = std::ranges::find(m_usedObjects, id);
    if (found != m_usedObjects.end()) m_usedObjects.erase(found);
  }

  Ref<Camera> m_renderCamera;
  Ref<CameraAdditionalData> m_renderCameraData;
  std::string m_defaultRenderLayer = "WeaponTextureRenderer";
  Ref<SceneObject> m_objectPivot;
  Ref<engine::Light> m_light;
  Vec2 m_defaultTextureResolution{1280, 720};
  Ref<LightProbeAsset> m_lightProbeAsset;

  PriorityQueue<RenderPriority, Queued> m_queue;
  std::optional<Live> m_live;
  std::vector<std::uint32_t> m_usedObjects;  // ids of shown and queued objects; one queued twice stands here twice
  std::vector<Ref<Texture>> m_createdTextures;
};

static const Registered<RenderToTextureManager> registered;

}  // namespace game

#include "engine/render/drawing/DrawList.h"

#include <algorithm>

#include "engine/render/UiDrawing.h"
#include "engine/render/gpu/Shader.h"

namespace engine {

namespace {

constexpr int CanvasQueue = 3000;

}  // namespace

DrawList::DrawList(const Camera& camera, const DrawSettings& settings)
    : m_camera(camera), m_settings(settings),
      m_eye(glm::inverse(camera.View())[3]), m_layers{camera.layers.bits & settings.layers.bits} {}

std::vector<DrawItem> DrawList::Of(const std::vector<Renderer*>& renderers) {
  for (Renderer* renderer : renderers) Add(*renderer);
  for (const RenderWorld::Once& once : RenderWorld::Current().once) Add(once);
  AddCanvases();
  const float sign = m_settings.backToFront ? -1.f : 1.f;
  std::ranges::stable_sort(m_items, {}, [&](const DrawItem& i) { return std::pair(i.queue, sign * i.order); });
  return std::move(m_items);
}

bool DrawList::Wants(const Material& material) const {
  if (material.queue < m_settings.firstQueue || material.queue > m_settings.lastQueue) return false;
  const Shader& shader = material.ItsShader();
  return std::ranges::any_of(
      m_settings.passes, [&](std::string_view pass) { return shader.PassIndex(pass) >= 0 && material.HasPass(pass); });
}

// Some renderers build their shape for the camera, so only those that will be drawn are asked for it.
void DrawList::Add(Renderer& renderer) {
  if (!m_layers.Has(renderer.Object().layer)) return;
  std::vector<const Material*> wanted;
  const auto consider = [&](const Material& material) {
    if (Wants(material)) wanted.push_back(&material);
  };
  for (const Ref<Material>& material : renderer.DrawnMaterials()) {
    consider(material ? *material : RenderWorld::Current().DefaultMaterial());
  }
  if (renderer.DrawnMaterials().empty()) consider(RenderWorld::Current().DefaultMaterial());
  if (wanted.empty()) return;

  DrawItem item{.block = &renderer.block};
  item.mesh = renderer.Geometry(m_camera, item.toWorld);
  if (!item.mesh || item.mesh->indices.empty()) return;
  item.ambient = &renderer.Ambient();
  const Bounds bounds = renderer.WorldBounds();
  const Vec3 middle = bounds.Middle(), nearest = glm::clamp(m_eye, bounds.min, bounds.max);
  item.order = glm::distance(m_settings.backToFront ? middle : nearest, m_eye);
  for (const Material* material : wanted) {
    item.material = material;
    item.queue = material->queue;
    m_items.push_back(item);
  }
}

void DrawList::Add(const RenderWorld::Once& once) {
  const Material& material = once.material ? *once.material : RenderWorld::Current().DefaultMaterial();
  if (!m_layers.Has(once.layer) || !once.mesh || once.mesh->indices.empty() || !Wants(material)) return;
  m_items.push_back({.material = &material,
                     .mesh = once.mesh.Get(),
                     .toWorld = once.toWorld,
                     .queue = material.queue,
                     .order = glm::distance(Vec3(once.toWorld[3]), m_eye)});
}

void DrawList::AddCanvases() {
  const bool isTheirTurn = m_settings.firstQueue <= CanvasQueue && m_settings.lastQueue >= CanvasQueue &&
                           std::ranges::find(m_settings.passes, CanvasPass) != m_settings.passes.end();
  if (!isTheirTurn) return;
  for (const WorldCanvas& canvas : UiDrawings::Current().worlds) {
    if (!m_layers.Has(canvas.layer)) continue;
    m_items.push_back({.canvas = &canvas.drawing,
                       .toWorld = canvas.toWorld,
                       .queue = CanvasQueue,
                       .order = glm::distance(Vec3(canvas.toWorld[3]), m_eye)});
  }
}

}  // namespace engine

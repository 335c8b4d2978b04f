#include "engine/ui/drawing/DrawingBuilder.h"

#include <algorithm>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/render/Material.h"
#include "engine/ui/text/Font.h"

namespace engine {
namespace {

bool IsRoot(const Canvas& canvas) { return &canvas.RootCanvas() == &canvas; }

std::vector<Polygon> PiecesOf(const UiRect& rect) {
  if (const auto* image = dynamic_cast<const Image*>(rect.Parts().graphic)) return image->FilledPieces();
  const Rect area = rect.Area();
  const Vec2 low = area.min, high = area.min + area.size;
  return {Polygon{low, {high.x, low.y}, high, {low.x, high.y}}};
}

}  // namespace

bool TouchArea::Contains(Vec2 screenPoint) const {
  const std::optional<Vec2> local = toScreen.Back(screenPoint);
  return local && area.Contains(*local) && (!clip || clip->Contains(screenPoint)) && graphic->IsTouchedAt(*local);
}

DrawingBuilder& DrawingBuilder::Current() {
  static Global<DrawingBuilder> builder;
  return *builder;
}

void DrawingBuilder::Build(const std::vector<Ref<Canvas>>& canvases) {
  m_touchAreas.clear();
  m_drawn.clear();
  m_overlay.vertices.clear();
  m_overlay.batches.clear();
  m_overlay.hidesScene = false;
  GlyphTexture::MakeRoom();

  m_into = &m_overlay;
  m_isOverlay = true;
  FindOverlayLayers(canvases);
  for (const Layer& layer : m_layers) AddObject(layer.canvas->Object(), layer.above, true);

  m_isOverlay = false;
  std::vector<WorldCanvas>& worlds = UiDrawings::Current().worlds;
  worlds.clear();
  for (const Ref<Canvas>& canvas : canvases) {
    if (canvas->mode != Canvas::Mode::World || !IsRoot(*canvas) || !canvas->Object().IsActive()) continue;
    const SceneObject& object = canvas->Object();
    m_into = &worlds.emplace_back(UiDrawing{}, object.ToWorld(), object.layer).drawing;
    m_fromWorld = glm::inverse(object.ToWorld());
    AddObject(object, {}, true);
  }
}

void DrawingBuilder::FindOverlayLayers(const std::vector<Ref<Canvas>>& canvases) {
  m_layers.clear();
  for (const Ref<Canvas>& canvas : canvases) {
    if (!canvas->Object().IsActive() || canvas->RootCanvas().mode != Canvas::Mode::Overlay) continue;
    if (IsRoot(*canvas) || canvas->overrideSorting) m_layers.push_back({canvas.Get(), AboveOf(canvas->Object())});
  }
  std::ranges::stable_sort(m_layers, {}, [](const Layer& layer) { return layer.canvas->sortingOrder; });
}

bool DrawingBuilder::HidesScreen(const Graphic& graphic) const {
  const auto* image = dynamic_cast<const Image*>(&graphic);
  if (!image || !image->isSolid) return false;
  Vec2 low = m_mesh.front().position, high = low;
  for (const UiVertex& vertex : m_mesh) {
    if (vertex.rgba >> 24 < 255) return false;
    low = glm::min(low, vertex.position);
    high = glm::max(high, vertex.position);
  }
  const Device& device = Device::Current();
  return low.x <= 0 && low.y <= 0 && high.x >= float(device.screenWidth) && high.y >= float(device.screenHeight);
}

DrawingBuilder::Above DrawingBuilder::AboveOf(const SceneObject& object) const {
  const Ref<SceneObject> parent = object.Parent();
  if (!parent) return {};
  const Above above = AboveOf(*parent);
  const UiRect* rect = RectOf(*parent);
  return rect ? Enter(*rect, above) : above;
}

DrawingBuilder::Above DrawingBuilder::Enter(const UiRect& rect, Above above) const {
  const UiParts& parts = rect.Parts();
  if (parts.canvas) {
    above.canvas = parts.canvas;
    above.isVisible &= parts.canvas->IsEnabled();
  }
  if (parts.group && parts.group->IsEnabled()) {
    above.alpha *= parts.group->Alpha();
    above.takesTouches &= parts.group->blocksTouches;
  }
  if (parts.mask && parts.mask->IsEnabled()) {
    auto clip = above.clip ? std::make_shared<Clip>(*above.clip) : std::make_shared<Clip>();
    clip->Add(PiecesOf(rect), FlatOf(rect.Object()));
    above.clip = std::move(clip);
  }
  return above;
}

void DrawingBuilder::AddObject(const SceneObject& object, const Above& above, bool isLayerTop) {
  if (!object.IsActive()) return;
  const UiRect* rect = RectOf(object);
  if (!rect) {
    for (const SceneObject* child : object.Children()) AddObject(*child, above, false);
    return;
  }
  rect->Notice();
  const UiParts& parts = rect->Parts();
  if (!isLayerTop && m_isOverlay && parts.canvas && parts.canvas->overrideSorting) return;
  const Above inside = Enter(*rect, above);
  if (!inside.isVisible) return;
  if (parts.graphic && parts.graphic->IsActiveAndEnabled()) AddGraphic(*rect, inside);
  for (const SceneObject* child : object.Children()) AddObject(*child, inside, false);
}

Flat DrawingBuilder::FlatOf(const SceneObject& object) const {
  return m_isOverlay ? Flat(object.ToWorld()) : Flat(m_fromWorld * object.ToWorld());
}

void DrawingBuilder::AddGraphic(const UiRect& rect, const Above& inside) {
  Graphic& graphic = *rect.Parts().graphic;
  const Flat toScreen = FlatOf(rect.Object());
  if (m_isOverlay && graphic.touchable && inside.takesTouches && inside.canvas && inside.canvas->takesTouches) {
    m_touchAreas.push_back({graphic, inside.canvas, rect.Area(), toScreen, inside.clip});
  }
  if (inside.alpha * graphic.color.a * graphic.Tint().a > 0) AddMesh(graphic, toScreen, inside);
}

void DrawingBuilder::AddMesh(const Graphic& graphic, const Flat& toScreen, const Above& inside) {
  m_mesh.clear();
  graphic.Build(m_mesh);
  for (const UiEffect* effect : RectOf(graphic.Object())->Parts().effects) {
    if (effect->IsEnabled()) effect->Change(m_mesh);
  }
  Color tint = graphic.Tint();
  tint.a *= inside.alpha;
  std::uint32_t plain = ~0u, tinted = ToRgba(tint);
  const bool isTinted = tinted != plain;
  for (UiVertex& vertex : m_mesh) {
    vertex.position = toScreen(vertex.position);
    if (!isTinted) continue;
    if (vertex.rgba != plain) {  // most are coloured like the one before
      plain = vertex.rgba;
      const Color color = FromRgba(plain);
      tinted = ToRgba({color.r * tint.r, color.g * tint.g, color.b * tint.b, color.a * tint.a});
    }
    vertex.rgba = tinted;
  }
  if (inside.clip) inside.clip->Cut(m_mesh);
  if (m_mesh.empty()) return;
  if (m_isOverlay && HidesScreen(graphic)) {
    m_overlay.vertices.clear();
    m_overlay.batches.clear();
    m_drawn.clear();
    m_overlay.hidesScene = true;
  }
  if (m_isOverlay) m_drawn.push_back({graphic, m_overlay.vertices.size()});

  const Ref<Material> material = graphic.RenderedMaterial();
  const Ref<Texture> texture = graphic.MainTexture();
  const auto first = std::uint32_t(m_into->vertices.size());
  m_into->vertices.insert(m_into->vertices.end(), m_mesh.begin(), m_mesh.end());
  if (m_into->batches.empty() || m_into->batches.back().material != material ||
      m_into->batches.back().texture != texture) {
    m_into->batches.push_back({material, texture, first});
  }
  UiBatch& batch = m_into->batches.back();
  batch.count += std::uint32_t(m_mesh.size());
  batch.isPlain &= !graphic.material && std::ranges::all_of(m_mesh, [](const UiVertex& vertex) {
    return vertex.grey == 0 && vertex.edge == 0;
  });
}

}  // namespace engine

#include "engine/render/Effects.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/render/drawing/RenderWorld.h"

namespace engine {

namespace {

const Registered<LineRenderer> line;
const Registered<TrailRenderer> trail;
const Registered<SpriteRenderer> sprite;

}  // namespace

void BuiltRenderer::OnEnable() {
  if (SharedMaterials().empty()) SetMaterials({RenderWorld::Current().TransparentMaterial()});
  Renderer::OnEnable();
}

const Mesh* BuiltRenderer::Geometry(const Camera& camera, Mat4& toWorld) {
  toWorld = Mat4(1);
  m_mesh.vertices.clear();
  m_mesh.indices.clear();
  Build(camera, m_mesh);
  m_mesh.Update();
  return &m_mesh;
}

void AddQuad(MeshData& mesh, const std::array<Vec3, 4>& corners, const Rect& uv, std::uint32_t rgba) {
  const auto first = std::uint32_t(mesh.vertices.size());
  const Vec2 low = uv.min, high = uv.min + uv.size;
  const std::array places{low, Vec2(low.x, high.y), high, Vec2(high.x, low.y)};
  for (std::size_t i = 0; i < 4; ++i) {
    mesh.vertices.push_back({.position = corners[i], .rgba = rgba, .uv = places[i]});
  }
  for (std::uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(first + corner);
}

Bounds Strip::WorldBounds() const {
  const std::vector<Vec3> path = Path();
  if (path.empty()) return {Object().Position(), Object().Position()};
  Bounds bounds = NoBounds;
  for (Vec3 point : path) bounds = Joined(bounds, {point, point});
  return Grown(bounds, width / 2);
}

void Strip::Build(const Camera& camera, MeshData& mesh) const {
  const std::vector<Vec3> path = Path();
  if (path.size() < 2) return;
  const Vec3 eye = Vec3(glm::inverse(camera.View())[3]);
  for (std::size_t i = 0; i < path.size(); ++i) {
    const Vec3 along = path[std::min(i + 1, path.size() - 1)] - path[i ? i - 1 : 0];
    const Vec3 side = Normalized(glm::cross(along, path[i] - eye)) * (width / 2);
    const float share = float(i) / float(path.size() - 1);
    const std::uint32_t rgba = ToRgba(colors.At(share));
    mesh.vertices.push_back({.position = path[i] - side, .rgba = rgba, .uv = {share, 0}});
    mesh.vertices.push_back({.position = path[i] + side, .rgba = rgba, .uv = {share, 1}});
    const auto next = std::uint32_t(2 * i);
    if (i) mesh.indices.insert(mesh.indices.end(), {next - 2, next - 1, next + 1, next - 2, next + 1, next});
  }
}

std::vector<Vec3> LineRenderer::Path() const {
  std::vector<Vec3> path = points;
  if (inWorld) return path;
  for (Vec3& point : path) point = Object().ToWorld(point);
  return path;
}

void TrailRenderer::OnEnable() {
  Clear();
  Strip::OnEnable();
}

void TrailRenderer::Clear() { m_places.clear(); }

void TrailRenderer::Advance(float dt) {
  for (Place& place : m_places) place.age += dt;
  while (!m_places.empty() && m_places.back().age > seconds) m_places.pop_back();
  const Vec3 now = Object().Position();
  if (m_places.empty() || m_places.front().at != now) m_places.push_front({now, 0});
}

std::vector<Vec3> TrailRenderer::Path() const {
  std::vector<Vec3> path;
  for (const Place& place : m_places) path.push_back(place.at);
  return path;
}

Rect SpriteRenderer::Area() const {
  if (!sprite) return {};
  const Vec2 size = sprite->pixels.size / std::max(pixelsPerMetre, 0.001f);
  return {-size * sprite->pivot, size};
}

Bounds SpriteRenderer::WorldBounds() const {
  const Rect area = Area();
  return Transformed({Vec3(area.min, 0), Vec3(area.min + area.size, 0)}, Object().ToWorld());
}

const Mesh* SpriteRenderer::Geometry(const Camera& camera, Mat4& toWorld) {
  if (!sprite || !sprite->texture || color.a <= 0) return nullptr;
  block.Set("_MainTex", sprite->texture);
  return BuiltRenderer::Geometry(camera, toWorld);
}

void SpriteRenderer::Build(const Camera&, MeshData& mesh) const {
  const Rect area = Area();
  const Vec2 low = area.min, high = area.min + area.size;
  const auto corner = [&](float x, float y) { return Object().ToWorld(Vec3(x, y, 0)); };
  const TextureSettings& whole = sprite->texture->Settings();
  const Vec2 size(whole.width, whole.height);
  AddQuad(mesh, {corner(low.x, low.y), corner(low.x, high.y), corner(high.x, high.y), corner(high.x, low.y)},
          {sprite->pixels.min / size, sprite->pixels.size / size}, ToRgba(color));
}

}  // namespace engine

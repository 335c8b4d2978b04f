#include <algorithm>

#include "engine/render/Effects.h"

namespace engine {

namespace {
const Registered<SpriteRenderer> registered;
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
  if (!sprite || !sprite->texture) return nullptr;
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

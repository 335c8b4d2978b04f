#include "engine/ui/Graphic.h"

#include "engine/core/Engine.h"
#include "engine/render/Material.h"
#include "engine/ui/UiRect.h"

namespace engine {
namespace {

const Registered<TextureImage> registeredTextureImage;
const Registered<Mask> registeredMask;

struct SharedMaterial {
  Ref<Material> material = Material::Create("ui");
};
Global<SharedMaterial> sharedMaterial;

}  // namespace

void AddQuad(UiMesh& mesh, const UiVertex (&corners)[4]) {
  for (int corner : {0, 1, 2, 0, 2, 3}) mesh.push_back(corners[corner]);
}

void AddRect(UiMesh& mesh, const Rect& area, const Rect& uv, std::uint32_t rgba) {
  const Vec2 low = area.min, high = area.min + area.size, from = uv.min, to = uv.min + uv.size;
  AddQuad(mesh, {{low, from, rgba},
                 {{low.x, high.y}, {from.x, to.y}, rgba},
                 {high, to, rgba},
                 {{high.x, low.y}, {to.x, from.y}, rgba}});
}

Ref<Material> Graphic::RenderedMaterial() const { return material ? material : sharedMaterial->material; }

Rect Graphic::Area() const {
  const UiRect* rect = RectOf(Object());
  return rect ? rect->Area() : Rect{};
}

void Graphic::Build(UiMesh& mesh) const { AddRect(mesh, Area(), {{0, 0}, {1, 1}}, ToRgba(color)); }
Vec2 Graphic::Preferred(float) const { return Vec2(-1); }
bool Graphic::IsTouchedAt(Vec2) const { return true; }

void Graphic::FadeColor(Color to, float seconds, bool alphaToo) {
  const Color from = Tint();
  if (!alphaToo) to.a = m_tintTo.a;
  m_tintFrom = from;
  m_tintTo = to;
  m_fadeStart = Clock::RealNow();
  m_fadeSeconds = seconds;
}

void Graphic::FadeAlpha(float to, float seconds) { FadeColor({m_tintTo.r, m_tintTo.g, m_tintTo.b, to}, seconds, true); }

Color Graphic::Tint() const {
  const float passed = float(Clock::RealNow() - m_fadeStart);
  return passed < m_fadeSeconds ? Lerp(m_tintFrom, m_tintTo, passed / m_fadeSeconds) : m_tintTo;
}

void TextureImage::Build(UiMesh& mesh) const { AddRect(mesh, Area(), uv, ToRgba(color)); }

}  // namespace engine

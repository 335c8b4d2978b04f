#include "game/gui/widgets/Lines.h"

#include <algorithm>
#include <cmath>

#include "engine/render/Material.h"
#include "engine/render/Texture.h"

namespace game {
namespace {

// Pieces share their joints, so that there is no gap between them.
void AddRibbon(UiMesh& mesh, const Bend& bend, int pieces, float width, std::uint32_t rgba) {
  const float count = static_cast<float>(pieces + 1);
  Vec2 from = bend.At(0), side{0};
  for (int i = 0; i < pieces; ++i) {
    const Vec2 to = bend.At(static_cast<float>(i + 1) / static_cast<float>(pieces)), way = to - from;
    const float length = glm::length(way);
    if (length < 1e-4f) continue;
    const Vec2 nextSide = Vec2(way.y, -way.x) * (width * 0.5f / length);
    if (i == 0) side = nextSide;
    const float u = static_cast<float>(i) / count, v = static_cast<float>(i + 1) / count;
    AddQuad(mesh, {{from + side, {u, 0}, rgba},
                   {to + nextSide, {v, 0}, rgba},
                   {to - nextSide, {v, 1}, rgba},
                   {from - side, {u, 1}, rgba}});
    from = to;
    side = nextSide;
  }
}

}  // namespace

Vec2 Bend::At(float t) const {
  const float s = 1 - t;
  return s * s * s * from + 3 * s * s * t * fromControl + 3 * s * t * t * toControl + t * t * t * to;
}

void UILine::Init(float start, float end) {
  m_curveStart = start;
  m_curveEnd = end;
}

void UILine::Build(UiMesh& mesh) const {
  if (m_pointsCount < 10) return;
  const float apart = std::min(std::abs(m_curveStart - m_curveEnd) * 4, 1.0f);
  const Rect area = Area();
  const auto place = [&](float x, float y) { return area.min + Vec2(x, y * m_scale) * area.size; };
  const Bend bend{.from = place(0, m_curveStart),
                  .fromControl = place(Lerp(m_t00, m_t0, apart), m_curveStart),
                  .toControl = place(Lerp(m_t11, m_t1, apart), m_curveEnd),
                  .to = place(1, m_curveEnd)};
  AddRibbon(mesh, bend, m_pointsCount, m_thickness, ToRgba(color));
}

void UISpline::Build(UiMesh& mesh) const {
  constexpr int Pieces = 16;
  for (std::size_t i = 1; i < m_points.size(); ++i) {
    const Point &from = m_points[i - 1], &to = m_points[i];
    const Bend bend{from.position, from.position + from.forward, to.position + to.backward, to.position};
    AddRibbon(mesh, bend, Pieces, from.width, ToRgba(color));
  }
}

static const Registered<UILine> line;
static const Registered<UISpline> spline;

}  // namespace game

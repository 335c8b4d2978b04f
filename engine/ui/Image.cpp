#include <algorithm>
#include <cmath>
#include <map>
#include <memory>

#include "engine/core/Engine.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/drawing/Clip.h"

namespace engine {
namespace {

const Registered<Image> registeredImage;

Vec2 SizeOf(const Texture& texture) { return Vec2(texture.Settings().width, texture.Settings().height); }

// The alpha by which images decide about touches. It is read back once from each texture.
struct AlphaOfTextures {
  std::map<std::uint32_t, std::vector<std::uint8_t>> channels;  // by the texture's id

  float At(const Texture& texture, Vec2 uv) {
    auto [entry, isNew] = channels.try_emplace(texture.Id());
    if (isNew) entry->second = texture.Read();
    const Vec2 size = SizeOf(texture), pixel = glm::clamp(glm::floor(uv * size), Vec2(0), size - 1.0f);
    const std::size_t at = (std::size_t(pixel.y) * std::size_t(size.x) + std::size_t(pixel.x)) * 4 + 3;
    return at < entry->second.size() ? float(entry->second[at]) / 255 : 1;
  }
};

// Where a sprite with a border is cut along one axis: outer edge, border, border, outer edge.
struct Cuts {
  float at[4], uv[4];
};

Cuts CutAxis(float low, float size, float uvLow, float uvSize, float pixels, float before, float after) {
  const float shrink = before + after > size ? size / (before + after) : 1;
  const float toUv = pixels > 0 ? uvSize / pixels : 0;
  return {{low, low + before * shrink, low + size - after * shrink, low + size},
          {uvLow, uvLow + before * toUv, uvLow + uvSize - after * toUv, uvLow + uvSize}};
}

}  // namespace

void Image::SetFillAmount(float amount) { m_fillAmount = amount > 0 ? std::min(amount, 1.0f) : 0; }

Ref<Texture> Image::MainTexture() const {
  const Sprite* shown = Shown();
  return shown ? shown->texture : nullptr;
}

Rect Image::DrawnArea() const {
  Rect area = Area();
  const Sprite* shown = Shown();
  if (!keepAspect || !shown || !(shown->pixels.size.x > 0 && shown->pixels.size.y > 0)) return area;
  const Vec2 ratio = area.size / shown->pixels.size;
  const Vec2 size = shown->pixels.size * std::min(ratio.x, ratio.y);
  return {area.min + (area.size - size) * 0.5f, size};
}

void Image::Build(UiMesh& mesh) const {
  const Sprite* shown = Shown();
  if (draw == Draw::Filled) return BuildFilled(mesh, shown ? shown->Uv() : Rect{{0, 0}, {1, 1}});
  if (!shown) return AddRect(mesh, Area(), {{0, 0}, {1, 1}}, ToRgba(color));
  if (shown->border != Vec4(0)) return BuildSliced(mesh, *shown);
  AddRect(mesh, DrawnArea(), shown->Uv(), ToRgba(color));
}

void Image::BuildSliced(UiMesh& mesh, const Sprite& shown) const {
  const Rect area = Area(), uv = shown.Uv();
  const Vec4& border = shown.border;
  const Vec2 pixels = shown.pixels.size;
  const Cuts x = CutAxis(area.min.x, area.size.x, uv.min.x, uv.size.x, pixels.x, border.x, border.z);
  const Cuts y = CutAxis(area.min.y, area.size.y, uv.min.y, uv.size.y, pixels.y, border.w, border.y);
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      const Vec2 low(x.at[column], y.at[row]), high(x.at[column + 1], y.at[row + 1]);
      const Vec2 from(x.uv[column], y.uv[row]), to(x.uv[column + 1], y.uv[row + 1]);
      if (high.x > low.x && high.y > low.y) AddRect(mesh, {low, high - low}, {from, to - from}, ToRgba(color));
    }
  }
}

std::vector<Polygon> Image::FilledPieces() const {
  const Rect area = DrawnArea();
  const Vec2 low = area.min, high = area.min + area.size, middle = area.min + area.size * 0.5f;
  const Polygon all{low, {high.x, low.y}, high, {low.x, high.y}};
  if (draw != Draw::Filled || m_fillAmount >= 1) return {all};
  if (m_fillAmount <= 0) return {};
  if (fill != Fill::Radial) {
    const int axis = fill == Fill::Horizontal ? 0 : 1;
    const bool fromHigh = fillFrom == (axis == 0 ? Side::Right : Side::Top);
    Vec2 edge = fromHigh ? high : low, inwards(0);
    edge[axis] += (fromHigh ? -1 : 1) * m_fillAmount * area.size[axis];
    inwards[axis] = fromHigh ? 1 : -1;
    return {CutOff(all, edge, inwards)};
  }
  constexpr Vec2 starts[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};        // in the order of Side
  const Vec2 start = starts[int(fillFrom)], ahead(start.y, -start.x);  // ahead: clockwise from start
  const float angle = m_fillAmount * 2 * float(M_PI);
  // The filled part ends at a line from the middle, which has turned by `angle` like a clock's hand. This vector points
  // from that line into the filled part.
  const Vec2 behindHand = start * std::sin(angle) - ahead * std::cos(angle);
  const Polygon firstHalf = CutOff(all, middle, ahead), secondHalf = CutOff(all, middle, -ahead);
  if (m_fillAmount <= 0.5f) return {CutOff(firstHalf, middle, behindHand)};
  return {firstHalf, CutOff(secondHalf, middle, behindHand)};
}

void Image::BuildFilled(UiMesh& mesh, const Rect& uv) const {
  const Rect area = DrawnArea();
  const std::uint32_t rgba = ToRgba(color);
  auto vertex = [&](Vec2 at) { return UiVertex{at, uv.min + (at - area.min) / area.size * uv.size, rgba}; };
  for (const Polygon& piece : FilledPieces()) {
    for (std::size_t i = 2; i < piece.size(); ++i) {
      for (Vec2 corner : {piece[0], piece[i - 1], piece[i]}) mesh.push_back(vertex(corner));
    }
  }
}

bool Image::IsTouchedAt(Vec2 local) const {
  const Sprite* shown = Shown();
  if (touchAlpha <= 0 || !shown || !shown->texture) return true;
  static Global<AlphaOfTextures> alpha;
  const Rect area = DrawnArea(), uv = shown->Uv();
  return area.Contains(local) &&
         alpha->At(*shown->texture, uv.min + (local - area.min) / area.size * uv.size) >= touchAlpha;
}

}  // namespace engine

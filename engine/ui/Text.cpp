#include "engine/ui/Text.h"

#include <array>
#include <cmath>
#include <limits>

#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/ui/text/Font.h"
#include "engine/ui/text/TextBlock.h"

namespace engine {
namespace {

const Registered<Text> registered;

constexpr float Endless = std::numeric_limits<float>::infinity();
constexpr std::uint8_t Edge = 128, BoldEdge = 112;  // in the distance field

bool IsTooLarge(const TextBlock::Lines& lines, Vec2 room) {
  return lines.isWordBroken || lines.size.x > room.x + 0.5f || lines.size.y > room.y + 0.5f;
}

void AddGlyph(UiMesh& mesh, const TextBlock::Letter& letter, const TextBlock::Style& style, Vec2 pen, float size,
              std::uint32_t rgba) {
  const Glyph& glyph = letter.file->Draw(letter.glyph);
  if (glyph.area.size.x <= 0) return;
  if (style.rgb) rgba = (*style.rgb & 0xFFFFFF) | (rgba & 0xFF000000);
  const std::size_t first = mesh.size();
  AddRect(mesh, {pen + (glyph.area.min + letter.offset) * size, glyph.area.size * size}, glyph.uv, rgba);
  for (std::size_t i = first; i < mesh.size(); ++i) mesh[i].edge = style.isBold ? BoldEdge : Edge;
}

}  // namespace

// The text as last shaped and broken; compared with the fields at each use.
struct TextCache {
  struct Fit {
    Vec2 room{-1};
    float fontSize = 0, smallest = 0;
    float chosenSize = 0;
    TextBlock::Lines lines;
    bool isCut = false;  // even the smallest letters were too large
  };

  std::string text;
  Ref<Font> font;
  bool markup = false, isShaped = false;
  TextBlock block;
  std::array<Fit, 3> fits;  // layout asks for other widths than drawing
  std::size_t nextFit = 0;

  void Shape(const Text& from) {
    if (isShaped && text == from.text && font == from.font && markup == from.markup) return;
    text = from.text;
    font = from.font;
    markup = from.markup;
    isShaped = true;
    block = TextBlock(text, font.Get(), markup);
    fits = {};
  }

  const Fit& FitInto(Vec2 room, float fontSize, float smallest) {
    for (const Fit& fit : fits) {
      if (fit.room == room && fit.fontSize == fontSize && fit.smallest == smallest) return fit;
    }
    Fit& fit = fits[nextFit++ % fits.size()];
    fit = {room, fontSize, smallest, fontSize, block.Break(room.x, fontSize)};
    if (smallest <= 0 || !IsTooLarge(fit.lines, room)) return fit;
    float low = smallest, high = fontSize;
    while (high - low > 1) {
      const float middle = std::floor((low + high) / 2);
      (IsTooLarge(block.Break(room.x, middle), room) ? high : low) = middle;
    }
    fit.chosenSize = low;
    fit.lines = block.Break(room.x, low);
    fit.isCut = IsTooLarge(fit.lines, room);
    for (auto& lines = fit.lines; lines.size.y > room.y + 0.5f && lines.lines.size() > 1; lines.lines.pop_back()) {
      lines.size.y -= lines.lines.back().height;
    }
    return fit;
  }
};

Text::Text() : m_cache(std::make_unique<TextCache>()) { touchable = false; }
Text::~Text() = default;

Vec2 Text::Preferred(float width) const {
  m_cache->Shape(*this);
  return glm::ceil(m_cache->FitInto({wrap ? width : Endless, Endless}, float(fontSize), 0).lines.size);
}

bool Text::Fits() const {
  const Vec2 room = Area().size;
  m_cache->Shape(*this);
  const TextCache::Fit& fit = m_cache->FitInto({wrap ? room.x : Endless, room.y}, float(fontSize), float(minFontSize));
  return !fit.isCut && !IsTooLarge(fit.lines, room);
}

Ref<Texture> Text::MainTexture() const { return GlyphTexture::Current().Picture(); }

void Text::Build(UiMesh& mesh) const {
  if (text.empty() || fontSize <= 0) return;
  const Rect area = Area();
  m_cache->Shape(*this);
  const TextBlock& block = m_cache->block;
  const TextCache::Fit& fit =
      m_cache->FitInto({wrap ? area.size.x : Endless, area.size.y}, float(fontSize), float(minFontSize));
  const Vec2 part = PartOf(alignment);
  float top = area.min.y + area.size.y - (area.size.y - fit.lines.size.y) * part.y;
  for (const TextBlock::Line& line : fit.lines.lines) {
    Vec2 pen(area.min.x + (area.size.x - line.width) * part.x, top);
    for (std::size_t i = 0; i < line.count; ++i) {
      const TextBlock::Letter& letter = block.LetterAt(line.first + i);
      const float size = letter.Size(block, fit.chosenSize);
      pen.y = top - line.height * block.Ascent() / block.Height();
      if (!letter.isBlank) AddGlyph(mesh, letter, block.StyleOf(letter), pen, size, ToRgba(color));
      pen.x += letter.advance * size;
    }
    top -= line.height;
  }
}

void DrawAhead(std::string_view letters) {
  const TextBlock block(letters, nullptr, /*markup=*/false);
  for (const TextBlock::Letter& letter : block.Letters()) letter.file->Draw(letter.glyph);
}

}  // namespace engine

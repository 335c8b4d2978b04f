#include "engine/ui/Text.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/ui/drawing/DrawingBuilder.h"
#include "engine/ui/text/Font.h"
#include "engine/ui/text/TextBlock.h"

namespace engine {
namespace {

const Registered<Text> registered;

constexpr float Endless = std::numeric_limits<float>::infinity();
constexpr std::uint8_t Edge = 128, BoldEdge = 112;  // values of the distance field at a letter's outline

bool IsTooLarge(const TextBlock::Lines& lines, Vec2 room) {
  return lines.isWordBroken || lines.size.x > room.x || lines.size.y > room.y;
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

// The glyphs and lines of a text, kept until its fields or its size change.
struct TextCache {
  struct Wish {
    Vec2 room{-1};
    float fontSize = 0, smallest = 0;
    bool wraps = true;
    bool operator==(const Wish&) const = default;
  };
  struct Fit {
    Wish wish;
    float chosenSize = 0;
    TextBlock::Lines lines;
    bool isCut = false;  // even the smallest letters were too large
  };

  std::string text;
  Ref<Font> font;
  bool markup = false, isShaped = false;
  TextBlock block;
  std::array<Fit, 3> fits;  // several, since layout asks for other widths than drawing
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

  const Fit& FitInto(const Wish& wish) {
    const auto known = std::ranges::find(fits, wish, &Fit::wish);
    if (known != fits.end()) return *known;
    const Vec2 room = wish.room + 0.5f;
    const float width = wish.wraps ? wish.room.x : Endless;
    Fit& fit = fits[nextFit++ % fits.size()];
    fit = {wish, wish.fontSize, block.Break(width, wish.fontSize)};
    if (wish.smallest <= 0 || !IsTooLarge(fit.lines, room)) return fit;
    float low = wish.smallest, high = wish.fontSize;
    while (high - low > 1) {
      const float middle = std::floor((low + high) / 2);
      (IsTooLarge(block.Break(width, middle), room) ? high : low) = middle;
    }
    fit.chosenSize = low;
    fit.lines = block.Break(width, low);
    fit.isCut = IsTooLarge(fit.lines, room);
    if (fit.isCut) block.Cut(fit.lines, room, low);
    return fit;
  }
  const Fit& FitIntoArea(const Text& from, Vec2 room) {
    Shape(from);
    return FitInto({room, float(from.fontSize), float(from.minFontSize), from.wrap});
  }
};

Text::Text() : m_cache(std::make_unique<TextCache>()) { touchable = false; }
Text::~Text() = default;

Vec2 Text::Preferred(float width) const {
  m_cache->Shape(*this);
  return glm::ceil(m_cache->FitInto({{width, Endless}, float(fontSize), 0, wrap}).lines.size);
}

bool Text::Fits() const {
  const Vec2 room = Area().size;
  const TextCache::Fit& fit = m_cache->FitIntoArea(*this, room);
  return !fit.isCut && !IsTooLarge(fit.lines, room + 0.5f);
}

Ref<Texture> Text::MainTexture() const { return GlyphTexture::Current().Picture(); }

void Text::Build(UiMesh& mesh) const {
  if (text.empty() || fontSize <= 0) return;
  const Rect area = Area();
  const TextCache::Fit& fit = m_cache->FitIntoArea(*this, area.size);
  const TextBlock& block = m_cache->block;
  const Vec2 part = PartOf(alignment);
  const std::uint32_t rgba = ToRgba(color);
  float top = area.min.y + area.size.y - (area.size.y - fit.lines.size.y) * part.y;
  for (const TextBlock::Line& line : fit.lines.lines) {
    Vec2 pen(area.min.x + (area.size.x - line.width) * part.x, top);
    pen.y -= line.height * block.Ascent() / block.Height();
    const auto add = [&](const TextBlock::Letter& letter) {
      const float size = letter.Size(block, fit.chosenSize);
      if (!letter.isBlank) AddGlyph(mesh, letter, block.StyleOf(letter), pen, size, rgba);
      pen.x += letter.advance * size;
    };
    if (line.dots && line.isRightToLeft) add(*line.dots);
    for (std::size_t i = 0; i < line.count; ++i) add(block.LetterAt(line.first + i));
    if (line.dots && !line.isRightToLeft) add(*line.dots);
    top -= line.height;
  }
}

std::vector<Ref<const Text>> DrawnTexts() {
  std::vector<Ref<const Text>> texts;
  for (const Drawn& drawn : DrawingBuilder::Current().AllDrawn()) {
    if (const auto* text = dynamic_cast<const Text*>(drawn.graphic.Get())) texts.emplace_back(*text);
  }
  return texts;
}

}  // namespace engine

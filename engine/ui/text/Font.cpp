#include "engine/ui/text/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ft.h>
#include <hb.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <map>

#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/render/Texture.h"

namespace engine {
namespace {

const Registered<Font> registered;

constexpr int PixelsPerEm = 48;
constexpr int Spread = 6;  // pixels that the distance field reaches beyond the outline
constexpr int TextureSide = 2048;
constexpr double SecondsBetweenRestarts = 5;  // a restart empties the texture, and all glyphs are drawn again

Global<GlyphTexture> glyphTexture;

// Gives each pixel the least `value + distance²` of the pixels up to `Spread` away along one axis. `step` leads to the
// next pixel on that axis: 1 in a row, the width in a column. Margins of `Spread` pixels keep one row's letter out of
// the next row.
std::vector<float> Nearest(const std::vector<float>& squares, std::size_t step) {
  std::vector<float> nearest = squares;
  for (std::size_t way = 1; way <= Spread; ++way) {
    const std::size_t apart = way * step;
    const auto square = float(way * way);
    for (std::size_t i = apart; i < squares.size(); ++i) nearest[i] = std::min(nearest[i], squares[i - apart] + square);
    for (std::size_t i = apart; i < squares.size(); ++i) {
      nearest[i - apart] = std::min(nearest[i - apart], squares[i] + square);
    }
  }
  return nearest;
}

// How far each pixel is from the outline: 128 on it, more inside. Rows from the bottom, with a margin all around.
std::vector<unsigned char> DistanceField(const FT_Bitmap& letter, std::size_t width, std::size_t height) {
  constexpr float Far = 1e6f;
  std::vector<float> toInside(width * height, Far), toOutside(width * height, 0);
  for (std::size_t y = 0; y < letter.rows; ++y) {
    for (std::size_t x = 0; x < letter.width; ++x) {
      const float share = float(letter.buffer[std::ptrdiff_t(y) * letter.pitch + std::ptrdiff_t(x)]) / 255;
      const std::size_t to = (height - 1 - Spread - y) * width + Spread + x;
      if (share > 0) toInside[to] = std::pow(std::max(0.5f - share, 0.f), 2.f);
      toOutside[to] = share < 1 ? std::pow(std::max(share - 0.5f, 0.f), 2.f) : Far;
    }
  }
  toInside = Nearest(Nearest(toInside, 1), width);
  toOutside = Nearest(Nearest(toOutside, 1), width);
  std::vector<unsigned char> field(width * height);
  for (std::size_t i = 0; i < field.size(); ++i) {
    const float inside = std::sqrt(toOutside[i]) - std::sqrt(toInside[i]);
    field[i] = static_cast<unsigned char>(std::clamp(128 + inside * 128 / Spread, 0.f, 255.f));
  }
  return field;
}

}  // namespace

struct FontFile::Library {
  FT_Library freeType = nullptr;
  std::map<std::string, std::unique_ptr<FontFile>> files;  // null: couldn't be opened

  Library() { FT_Init_FreeType(&freeType); }
  ~Library() {
    files.clear();
    FT_Done_FreeType(freeType);
  }
};

struct FontFile::Handles {
  std::string bytes;  // FreeType reads from here
  FT_Face face = nullptr;
  hb_font_t* shaper = nullptr;

  ~Handles() {
    hb_font_destroy(shaper);
    FT_Done_Face(face);
  }
};

FontFile::~FontFile() = default;

FontFile* FontFile::Open(const std::string& name) {
  static Global<Library> library;
  auto [entry, isNew] = library->files.try_emplace(name);
  if (!isNew) return entry->second.get();

  auto handles = std::make_unique<Handles>();
  for (const std::filesystem::path& folder :
       {Folders::Content() / "resources/Gui", std::filesystem::path("/usr/share/fonts/truetype/dejavu")}) {
    std::optional<std::string> bytes = ReadFile(folder / std::filesystem::path(name).filename());
    if (!bytes) continue;
    handles->bytes = std::move(*bytes);
    const auto* data = reinterpret_cast<const FT_Byte*>(handles->bytes.data());
    if (FT_New_Memory_Face(library->freeType, data, FT_Long(handles->bytes.size()), 0, &handles->face) == 0) break;
  }
  if (!handles->face) {
    Log::Error("No font file " + name);
    return nullptr;
  }
  FT_Set_Pixel_Sizes(handles->face, 0, PixelsPerEm);
  handles->shaper = hb_ft_font_create_referenced(handles->face);
  hb_ft_font_set_load_flags(handles->shaper, FT_LOAD_NO_HINTING);

  entry->second.reset(new FontFile);
  FontFile& file = *entry->second;
  file.m_glyphs.resize(std::size_t(handles->face->num_glyphs));
  const FT_Size_Metrics& metrics = handles->face->size->metrics;
  file.m_ascent = float(metrics.ascender) / 64 / PixelsPerEm;
  file.m_descent = -float(metrics.descender) / 64 / PixelsPerEm;
  file.m_handles = std::move(handles);
  return &file;
}

bool FontFile::Has(char32_t letter) const { return FT_Get_Char_Index(m_handles->face, letter) != 0; }

std::vector<ShapedGlyph> FontFile::Shape(std::u32string_view letters) const {
  const std::unique_ptr<hb_buffer_t, void (*)(hb_buffer_t*)> buffer(hb_buffer_create(), hb_buffer_destroy);
  const auto count = int(letters.size());
  hb_buffer_add_utf32(buffer.get(), reinterpret_cast<const std::uint32_t*>(letters.data()), count, 0, count);
  // HarfBuzz guesses the script, which decides about marks and kerning. The order stays the caller's.
  hb_buffer_guess_segment_properties(buffer.get());
  hb_buffer_set_direction(buffer.get(), HB_DIRECTION_LTR);
  hb_shape(m_handles->shaper, buffer.get(), nullptr, 0);

  unsigned glyphs = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer.get(), &glyphs);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer.get(), &glyphs);
  constexpr float unit = 1.0f / 64 / PixelsPerEm;
  std::vector<ShapedGlyph> shaped;
  shaped.reserve(glyphs);
  for (unsigned i = 0; i < glyphs; ++i) {
    shaped.push_back({infos[i].codepoint, infos[i].cluster, float(places[i].x_advance) * unit,
                      Vec2(places[i].x_offset, places[i].y_offset) * unit});
  }
  return shaped;
}

const Glyph& FontFile::Draw(unsigned index) {
  GlyphTexture& texture = GlyphTexture::Current();
  Glyph& glyph = m_glyphs[index];
  if (glyph.generation == texture.Generation()) return glyph;
  glyph = {.generation = texture.Generation()};
  const FT_GlyphSlot slot = m_handles->face->glyph;
  if (FT_Load_Glyph(m_handles->face, index, FT_LOAD_NO_HINTING) != 0) return glyph;
  if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0 || slot->bitmap.width == 0) return glyph;

  const int width = int(slot->bitmap.width) + 2 * Spread, height = int(slot->bitmap.rows) + 2 * Spread;
  glyph.uv = texture.Add(width, height, DistanceField(slot->bitmap, std::size_t(width), std::size_t(height)));
  const Vec2 low(slot->bitmap_left - Spread, slot->bitmap_top + Spread - height);
  if (glyph.uv.size.x > 0) glyph.area = {low / float(PixelsPerEm), Vec2(width, height) / float(PixelsPerEm)};
  return glyph;
}

const std::vector<FontFile*>& Font::FilesOf(const Font* font) {
  static Global<std::map<std::uint32_t, std::vector<FontFile*>>> opened;  // by font id; 0: if there is no default font
  const Ref<Font> standard = font ? nullptr : Resources::Load<Font>("Gui/Font");
  if (standard) font = standard.Get();
  std::vector<FontFile*>& files = (*opened)[font ? font->Id() : 0];
  if (!files.empty()) return files;
  std::vector<std::string> names = font ? font->files : std::vector<std::string>{};
  names.insert(names.end(), {"DejaVuSansCondensed-Bold.ttf", "DejaVuSans-Bold.ttf", "DejaVuSans.ttf"});
  for (const std::string& name : names) {
    FontFile* file = FontFile::Open(name);
    if (file && std::ranges::find(files, file) == files.end()) files.push_back(file);
  }
  return files;
}

GlyphTexture& GlyphTexture::Current() { return *glyphTexture; }

GlyphTexture::GlyphTexture()
    : m_texture(Texture::Create({.width = TextureSide, .height = TextureSide, .format = Format::R8})) {}

Rect GlyphTexture::Add(int width, int height, const std::vector<unsigned char>& pixels) {
  if (m_x + width > TextureSide) {
    m_x = 0;
    m_y += m_rowHeight;
    m_rowHeight = 0;
  }
  if (width > TextureSide || m_y + height > TextureSide) {
    m_isFull = true;
    return {};
  }
  m_texture->Write(m_x, m_y, width, height, pixels);
  const Rect uv{Vec2(m_x, m_y) / float(TextureSide), Vec2(width, height) / float(TextureSide)};
  m_x += width;
  m_rowHeight = std::max(m_rowHeight, height);
  return uv;
}

void GlyphTexture::MakeRoom() {
  if (!glyphTexture.Exists() || !glyphTexture->m_isFull) return;
  GlyphTexture& texture = *glyphTexture;
  if (Clock::RealNow() < texture.m_restartedAt + SecondsBetweenRestarts) return;
  texture.m_restartedAt = Clock::RealNow();
  texture.m_isFull = false;
  texture.m_x = texture.m_y = texture.m_rowHeight = 0;
  ++texture.m_generation;
}

}  // namespace engine

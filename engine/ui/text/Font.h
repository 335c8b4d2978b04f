#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/core/Math.h"

namespace engine {

class Texture;

// All lengths are parts of the font size, counted from the pen's place on the base line.
struct Glyph {
  Rect area;           // as drawn, with the margin of the distance field; empty: a blank
  Rect uv;             // in the glyph texture
  int generation = 0;  // GlyphTexture::Generation() when it was drawn; 0: never
};

struct ShapedGlyph {
  unsigned index;      // within its file
  std::size_t letter;  // index of the letter that it shows
  float advance;
  Vec2 offset;
};

// One file of a font. Glyphs are drawn at first use, as distance fields: so one picture of a letter serves all sizes,
// outlines and bold text.
class FontFile {
 public:
  // Looks beside the default font, then where the system keeps its fonts. Null: there is no such file.
  static FontFile* Open(const std::string& name);
  ~FontFile();

  bool Has(char32_t letter) const;
  std::vector<ShapedGlyph> Shape(std::u32string_view letters) const;  // `letters` in visual order, from left to right
  const Glyph& Draw(unsigned index);                                  // the reference stays valid
  float Ascent() const { return m_ascent; }
  float Descent() const { return m_descent; }  // above 0

 private:
  struct Library;
  struct Handles;
  FontFile() = default;
  std::unique_ptr<Handles> m_handles;
  std::vector<Glyph> m_glyphs;  // by index
  float m_ascent = 1, m_descent = 0.2f;
};

struct Font : Asset {
  std::vector<std::string> files;  // a letter that one file lacks comes from the next

  // The files of a font, or of the default one if there is none. Never empty, unless the machine has no font at all.
  static const std::vector<FontFile*>& FilesOf(const Font* font);

  static void Fields(auto&& field) { field(Names<&Font::files>); }
};

// All glyphs of all fonts; one channel.
class GlyphTexture {
 public:
  static GlyphTexture& Current();
  GlyphTexture();

  Ref<Texture> Picture() const { return m_texture; }
  int Generation() const { return m_generation; }
  // Puts a picture into the texture, and tells where. An empty rectangle: there is no room until MakeRoom().
  Rect Add(int width, int height, const std::vector<unsigned char>& pixels);
  // Empties the texture if it is full, at most every few seconds. Called between two drawings.
  static void MakeRoom();

 private:
  Ref<Texture> m_texture;
  int m_generation = 1, m_x = 0, m_y = 0, m_rowHeight = 0;
  bool m_isFull = false;
  double m_restartedAt = -1e9;
};

}  // namespace engine

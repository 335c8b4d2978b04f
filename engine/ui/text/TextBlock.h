#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/ui/text/Font.h"

namespace engine {

// A text as glyphs, which can be broken into lines at any font size.
class TextBlock {
 public:
  static constexpr std::size_t MostLetters = 4000;

  struct Style {
    std::optional<std::uint32_t> rgb = {};  // none: the text's own colour
    float size = 0;                         // 0: the text's own
    bool isBold = false;
  };
  struct Letter {
    FontFile* file;
    unsigned glyph;
    float advance;
    Vec2 offset;
    bool isBlank;
    std::uint16_t style;

    float Size(const TextBlock& block, float fontSize) const {
      const float own = block.m_styles[style].size;
      return own > 0 ? own : fontSize;
    }
  };
  struct Line {
    std::size_t first = 0, count = 0;
    float width = 0, height = 0;
    bool isRightToLeft = false;
    std::optional<Letter> dots = {};  // the "…" of a shortened line
  };
  struct Lines {
    std::vector<Line> lines;
    Vec2 size{0};
    bool isWordBroken = false;  // a word was too long for a line
  };

  TextBlock() = default;
  TextBlock(std::string_view text, const Font* font, bool markup);

  // Breaks at blanks, and within words that are too long for a line.
  Lines Break(float width, float fontSize) const;
  // Leaves out what has no room, and puts "…" in its place.
  void Cut(Lines& lines, Vec2 room, float fontSize) const;
  const Letter& LetterAt(std::size_t index) const { return m_letters[index]; }
  const Style& StyleOf(const Letter& letter) const { return m_styles[letter.style]; }
  float Ascent() const { return m_ascent; }
  float Height() const { return m_height; }

 private:
  // What stands between two line breaks of the text.
  struct Paragraph {
    std::size_t first, count;
    bool isRightToLeft;  // its first words stand at its right end
  };

  void ReadMarkup(std::u32string& letters, std::vector<std::uint16_t>& styles);
  bool TakeTag(std::u32string_view tag, std::vector<std::uint16_t>& open);
  void Shape(std::u32string_view letters, const std::uint16_t* styles, const std::vector<FontFile*>& files);
  void BreakParagraph(const Paragraph& paragraph, float width, float fontSize, Lines& into) const;
  void Shorten(Line& line, float width, float fontSize) const;

  FontFile* m_file = nullptr;
  std::vector<Letter> m_letters;
  std::vector<Paragraph> m_paragraphs;
  std::vector<Style> m_styles{Style{}};
  float m_ascent = 1, m_height = 1.2f;
};

}  // namespace engine

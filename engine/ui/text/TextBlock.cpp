#include "engine/ui/text/TextBlock.h"

#include <algorithm>

#include "engine/core/PlainText.h"
#include "engine/ui/Text.h"

namespace engine {
namespace {

// Whether it is an Arabic letter as it is typed. Then the text's letters have to be joined and put into visual order.
bool IsUnjoined(char32_t letter) {
  return (letter >= 0x621 && letter <= 0x63A) || (letter >= 0x641 && letter <= 0x64A);
}

bool IsControl(char32_t letter) { return letter < 0x20 || (letter >= 0x7F && letter < 0xA0); }

bool IsMark(char32_t letter) { return (letter >= 0x300 && letter < 0x370) || letter == 0x200D; }

// The script of most letters decides for the whole paragraph: so a name in another script doesn't turn a sentence
// around.
bool IsMostlyRightToLeft(std::u32string_view paragraph) {
  const auto isLetter = [](char32_t letter) { return letter >= U'A' && !IsRightToLeft(letter); };
  return std::ranges::count_if(paragraph, IsRightToLeft) > std::ranges::count_if(paragraph, isLetter);
}

// The first file that has the letter. A mark comes from the file of the letter on which it stands.
FontFile* FileFor(char32_t letter, const std::vector<FontFile*>& files, FontFile* before) {
  if (before && IsMark(letter)) return before;
  const auto found = std::ranges::find_if(files, [&](const FontFile* file) { return file->Has(letter); });
  return found == files.end() ? files.front() : *found;
}

}  // namespace

TextBlock::TextBlock(std::string_view text, const Font* font, bool markup) {
  const std::vector<FontFile*>& files = Font::FilesOf(font);
  if (files.empty()) return;
  m_file = files[0];
  m_ascent = m_file->Ascent();
  m_height = m_ascent + m_file->Descent();
  std::u32string letters = FromUtf8(text, MostLetters);
  if (!markup && std::ranges::any_of(letters, IsUnjoined)) letters = FromUtf8(ToVisualOrder(ToUtf8(letters)));
  std::vector<std::uint16_t> styles(letters.size());
  if (markup) ReadMarkup(letters, styles);

  for (std::size_t at = 0; at <= letters.size();) {
    const std::size_t end = std::min(letters.find(U'\n', at), letters.size());
    const std::u32string_view paragraph = std::u32string_view(letters).substr(at, end - at);
    const std::size_t first = m_letters.size();
    Shape(paragraph, styles.data() + at, files);
    m_paragraphs.push_back({first, m_letters.size() - first, IsMostlyRightToLeft(paragraph)});
    at = end + 1;
  }
}

// Takes the tags out of the letters and gives each letter its style. What isn't a known tag stays as it is.
void TextBlock::ReadMarkup(std::u32string& letters, std::vector<std::uint16_t>& styles) {
  const std::u32string_view all = letters;
  std::u32string shown;
  std::vector<std::uint16_t> open{0};  // the styles that surround the letter, the innermost last
  styles.clear();
  for (std::size_t i = 0; i < all.size(); ++i) {
    const std::size_t end = all[i] == U'<' ? all.find(U'>', i) : all.npos;
    if (end != all.npos && TakeTag(all.substr(i + 1, end - i - 1), open)) {
      i = end;
      continue;
    }
    shown += all[i];
    styles.push_back(open.back());
  }
  letters = std::move(shown);
}

bool TextBlock::TakeTag(std::u32string_view tag, std::vector<std::uint16_t>& open) {
  const std::string text = ToUtf8(tag);
  Style style = m_styles[open.back()];
  if (text == "b") {
    style.isBold = true;
  } else if (text.starts_with("color=")) {
    const std::optional<Color> color = ReadColor(std::string_view(text).substr(6));
    if (!color) return false;
    style.rgb = ToRgba(*color);
  } else if (text.starts_with("size=")) {
    const std::optional<int> size = ReadNumber<int>(std::string_view(text).substr(5));
    if (!size || *size < 1 || *size > 500) return false;
    style.size = float(*size);
  } else {
    const bool isEnd = open.size() > 1 && (text == "/b" || text == "/color" || text == "/size");
    if (isEnd) open.pop_back();
    return isEnd;
  }
  m_styles.push_back(style);
  open.push_back(std::uint16_t(m_styles.size() - 1));
  return true;
}

void TextBlock::Shape(std::u32string_view letters, const std::uint16_t* styles, const std::vector<FontFile*>& files) {
  std::u32string clean(letters);
  std::ranges::replace_if(clean, IsControl, U' ');
  for (std::size_t from = 0; from < clean.size();) {
    FontFile* file = FileFor(clean[from], files, nullptr);
    std::size_t to = from + 1;
    while (to < clean.size() && styles[to] == styles[from] && FileFor(clean[to], files, file) == file) ++to;
    for (const ShapedGlyph& glyph : file->Shape(std::u32string_view(clean).substr(from, to - from))) {
      const bool isBlank = clean[from + glyph.letter] == U' ';
      m_letters.push_back({file, glyph.index, glyph.advance, glyph.offset, isBlank, styles[from]});
    }
    from = to;
  }
}

TextBlock::Lines TextBlock::Break(float width, float fontSize) const {
  Lines all;
  for (const Paragraph& paragraph : m_paragraphs) BreakParagraph(paragraph, width + 0.01f, fontSize, all);
  for (const Line& line : all.lines) all.size = {std::max(all.size.x, line.width), all.size.y + line.height};
  return all;
}

void TextBlock::Cut(Lines& all, Vec2 room, float fontSize) const {
  const std::size_t count = all.lines.size();
  for (; all.size.y > room.y && all.lines.size() > 1; all.lines.pop_back()) all.size.y -= all.lines.back().height;
  for (Line& line : all.lines) {
    const bool isEnd = all.lines.size() < count && &line == &all.lines.back();
    if (isEnd || line.width > room.x) Shorten(line, room.x, fontSize);
  }
}

void TextBlock::Shorten(Line& line, float width, float fontSize) const {
  const ShapedGlyph glyph = m_file->Shape(U"…").front();
  line.dots = Letter{m_file, glyph.index, glyph.advance, glyph.offset, false, 0};
  line.width += glyph.advance * fontSize;
  while (line.count > 0) {
    const Letter& last = m_letters[line.isRightToLeft ? line.first : line.first + line.count - 1];
    if (line.width <= width && !last.isBlank) return;
    line.width -= last.advance * last.Size(*this, fontSize);
    line.first += line.isRightToLeft;
    --line.count;
  }
}

void TextBlock::BreakParagraph(const Paragraph& paragraph, float width, float fontSize, Lines& into) const {
  // The k-th letter in the order of reading.
  auto letter = [&](std::size_t k) -> const Letter& {
    return m_letters[paragraph.first + (paragraph.isRightToLeft ? paragraph.count - 1 - k : k)];
  };
  std::size_t from = 0;
  do {
    Line line;
    std::size_t end = from, next = paragraph.count;
    std::size_t blank = from;  // the last place at which the line may end
    float x = 0, widthToBlank = 0;
    for (; end < paragraph.count; ++end) {
      const Letter& now = letter(end);
      if (now.isBlank && end > from) {
        blank = end;
        widthToBlank = x;
      }
      const float advance = now.advance * now.Size(*this, fontSize);
      if (x + advance > width && !now.isBlank && end > from) break;
      x += advance;
    }
    next = end;
    if (end < paragraph.count && blank > from) {
      end = blank;
      next = blank + 1;
      x = widthToBlank;
    } else if (end < paragraph.count && !letter(end - 1).isBlank) {
      into.isWordBroken = true;
    }
    line.count = end - from;
    line.first = paragraph.first + (paragraph.isRightToLeft ? paragraph.count - end : from);
    line.width = x;
    line.isRightToLeft = paragraph.isRightToLeft;
    line.height = fontSize * m_height;
    for (std::size_t i = 0; i < line.count; ++i) {
      line.height = std::max(line.height, m_letters[line.first + i].Size(*this, fontSize) * m_height);
    }
    into.lines.push_back(line);
    from = next;
  } while (from < paragraph.count);
}

}  // namespace engine

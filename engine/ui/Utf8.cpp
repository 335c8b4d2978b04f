#include "engine/ui/Utf8.h"

#include <fribidi.h>

#include <algorithm>
#include <vector>

#include "engine/ui/Text.h"

namespace engine {
namespace {

constexpr char32_t Broken = 0xFFFD;

// Takes one letter off the front.
char32_t TakeLetter(std::string_view& utf8) {
  const auto first = static_cast<unsigned char>(utf8[0]);
  const std::size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
  if (length < 2) {
    utf8.remove_prefix(1);
    return length == 1 ? first : Broken;
  }
  char32_t letter = first & (0x7F >> length);
  std::size_t taken = 1;
  while (taken < length && taken < utf8.size() && (utf8[taken] & 0xC0) == 0x80)
    letter = letter << 6 | (utf8[taken++] & 63);
  utf8.remove_prefix(taken);
  constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
  const bool isValid = taken == length && letter >= smallest[length] && letter <= 0x10FFFF && letter >> 11 != 27;
  return isValid ? letter : Broken;
}

// Where capitals stand beside small letters: lower = upper + distance, or every second one.
struct CaseRange {
  char32_t from, to;  // small letters; of pairs, all
  int toUpper;        // 0: pairs, even ones are capitals; 1: pairs, odd ones are capitals
};
constexpr CaseRange cases[] = {
    {'a', 'z', -32},     {0xE0, 0xF6, -32},   {0xF8, 0xFE, -32},   {0xFF, 0xFF, 121},   {0x131, 0x131, -232},
    {0x100, 0x137, 0},   {0x139, 0x148, 1},   {0x14A, 0x177, 0},   {0x179, 0x17E, 1},   {0x17F, 0x17F, -300},
    {0x3AC, 0x3AC, -38}, {0x3AD, 0x3AF, -37}, {0x3C2, 0x3C2, -31}, {0x3B1, 0x3CB, -32}, {0x3CC, 0x3CC, -64},
    {0x3CD, 0x3CE, -63}, {0x430, 0x44F, -32}, {0x450, 0x45F, -80}, {0x460, 0x481, 0},   {0x48A, 0x4BF, 0},
    {0x4C1, 0x4CE, 1},   {0x4CF, 0x4CF, -15}, {0x4D0, 0x52F, 0},
};

char32_t Capital(char32_t letter) {
  for (const CaseRange& range : cases) {
    if (letter < range.from || letter > range.to) continue;
    if (range.toUpper == 0) return letter & ~char32_t(1);
    if (range.toUpper == 1) return letter % 2 ? letter : letter - 1;
    return letter + range.toUpper;
  }
  return letter;
}

std::u32string LineToVisualOrder(std::u32string_view line) {
  std::vector<FriBidiChar> letters(line.begin(), line.end());
  const auto count = FriBidiStrIndex(letters.size());
  std::vector<FriBidiCharType> types(count);
  std::vector<FriBidiBracketType> brackets(count);
  std::vector<FriBidiLevel> levels(count);
  std::vector<FriBidiArabicProp> joining(count);
  FriBidiParType base = FRIBIDI_PAR_ON;
  fribidi_get_bidi_types(letters.data(), count, types.data());
  fribidi_get_bracket_types(letters.data(), count, types.data(), brackets.data());
  if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &base, levels.data())) {
    return std::u32string(line);
  }
  fribidi_get_joining_types(letters.data(), count, joining.data());
  fribidi_join_arabic(types.data(), count, levels.data(), joining.data());
  fribidi_shape(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC, levels.data(), count, joining.data(), letters.data());
  if (!fribidi_reorder_line(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAG_REORDER_NSM, types.data(), count, 0, base,
                            levels.data(), letters.data(), nullptr)) {
    return std::u32string(line);
  }
  std::erase(letters, FriBidiChar(0xFEFF));  // what ligatures leave behind
  return {letters.begin(), letters.end()};
}

}  // namespace

std::u32string FromUtf8(std::string_view utf8, std::size_t limit) {
  std::u32string letters;
  letters.reserve(std::min(utf8.size(), limit));
  while (!utf8.empty() && letters.size() < limit) letters += TakeLetter(utf8);
  return letters;
}

std::string ToUtf8(std::u32string_view letters) {
  std::string utf8;
  for (char32_t letter : letters) {
    if (letter < 0x80) {
      utf8 += char(letter);
      continue;
    }
    const int more = letter < 0x800 ? 1 : letter < 0x10000 ? 2 : 3;
    utf8 += char((0xFF00 >> (more + 1) & 0xFF) | letter >> 6 * more);
    for (int i = more - 1; i >= 0; --i) utf8 += char(0x80 | (letter >> 6 * i & 63));
  }
  return utf8;
}

bool IsRightToLeft(char32_t letter) {
  return (letter >= 0x590 && letter < 0x900) || (letter >= 0xFB1D && letter < 0xFE00) ||
         (letter >= 0xFE70 && letter < 0xFEFF);
}

bool IsUnjoined(char32_t letter) {
  return (letter >= 0x621 && letter <= 0x63A) || (letter >= 0x641 && letter <= 0x64A);
}

std::string ToVisualOrder(std::string_view logical) {
  const std::u32string letters = FromUtf8(logical);
  if (std::ranges::none_of(letters, IsRightToLeft)) return std::string(logical);
  std::u32string visual;
  for (std::size_t at = 0; at <= letters.size();) {
    const std::size_t end = std::min(letters.find(U'\n', at), letters.size());
    if (end > at) visual += LineToVisualOrder(std::u32string_view(letters).substr(at, end - at));
    if (end < letters.size()) visual += U'\n';
    at = end + 1;
  }
  return ToUtf8(visual);
}

std::string ToUpper(std::string_view utf8) {
  std::u32string letters = FromUtf8(utf8);
  std::ranges::transform(letters, letters.begin(), Capital);
  return ToUtf8(letters);
}

}  // namespace engine

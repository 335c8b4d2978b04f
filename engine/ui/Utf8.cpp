#include "engine/ui/Utf8.h"

#include <fribidi.h>
#include <locale.h>
#include <wctype.h>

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

std::u32string LineToVisualOrder(std::u32string_view line) {
  const std::vector<FriBidiChar> logical(line.begin(), line.end());
  std::vector<FriBidiChar> visual(logical.size());
  FriBidiParType base = FRIBIDI_PAR_ON;
  const auto count = FriBidiStrIndex(logical.size());
  if (!fribidi_log2vis(logical.data(), count, &base, visual.data(), nullptr, nullptr, nullptr)) {
    return std::u32string(line);
  }
  std::erase(visual, FriBidiChar(0xFEFF));  // what ligatures leave behind
  return {visual.begin(), visual.end()};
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
  static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  std::u32string letters = FromUtf8(utf8);
  for (char32_t& letter : letters) letter = towupper_l(letter, unicode);
  return ToUtf8(letters);
}

}  // namespace engine

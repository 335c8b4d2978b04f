#include <fribidi.h>
#include <locale.h>
#include <wctype.h>

#include <algorithm>
#include <vector>

#include "engine/core/PlainText.h"
#include "engine/ui/Text.h"

namespace engine {
namespace {

std::u32string LineToVisualOrder(std::u32string_view line) {
  const std::vector<FriBidiChar> logical(line.begin(), line.end());
  std::vector<FriBidiChar> visual(logical.size());
  FriBidiParType base = FRIBIDI_PAR_ON;
  const auto count = FriBidiStrIndex(logical.size());
  if (!fribidi_log2vis(logical.data(), count, &base, visual.data(), nullptr, nullptr, nullptr)) {
    return std::u32string(line);
  }
  std::erase(visual, FriBidiChar(0xFEFF));  // fills the place of a letter that became part of a ligature
  return {visual.begin(), visual.end()};
}

}  // namespace

bool IsRightToLeft(char32_t letter) {
  return (letter >= 0x590 && letter < 0x900) || (letter >= 0xFB1D && letter < 0xFE00) ||
         (letter >= 0xFE70 && letter < 0xFEFF);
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

/*
 * Turns raw text into words, colours and Unicode letters, and letters back into UTF-8 or UTF-16.
 * Decoding goes through TakeLetter, which takes at least one byte per call, so broken input can't
 * stall the loop in FromUtf8. ToUtf16 builds on FromUtf8 and so gets only valid code points. Case
 * is changed byte by byte for A to Z, which leaves the bytes of longer UTF-8 letters as they are.
 */
#include "engine/core/PlainText.h"

#include <algorithm>
#include <cstdint>
#include <utility>

namespace engine {

namespace {

char Lower(char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter; }

constexpr char32_t Broken = 0xFFFD;

// Takes one letter off the front.
char32_t TakeLetter(std::string_view& utf8) {
  // The text must not be empty here; FromUtf8 checks that before each call.
  const auto first = static_cast<unsigned char>(utf8[0]);
  // The leading bits tell the length: 110 means 2 bytes, 1110 means 3, 11110 means 4. A
  // continuation byte can't begin a letter and gives 0.
  const std::size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
  if (length < 2) {
    utf8.remove_prefix(1);
    return length == 1 ? first : Broken;
  }
  char32_t letter = first & (0x7F >> length);
  std::size_t taken = 1;
  // Stops at the first byte that doesn't continue the letter, so that byte is read afresh: E2 82
  // 41 gives one Broken, then A.
  while (taken < length && taken < utf8.size() && (utf8[taken] & 0xC0) == 0x80)
    letter = letter << 6 | (utf8[taken++] & 63);
  utf8.remove_prefix(taken);
  constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
  // Refuses letters written with more bytes than they need, such as C0 80, and the surrogates
  // D800..DFFF, for which letter >> 11 is 27.
  const bool isValid = taken == length && letter >= smallest[length] && letter <= 0x10FFFF && letter >> 11 != 27;
  return isValid ? letter : Broken;
}

}  // namespace

std::string ToLower(std::string_view text) {
  std::string lower(text);
  std::ranges::transform(lower, lower.begin(), Lower);
  return lower;
}

bool IsSameIgnoringCase(std::string_view a, std::string_view b) { return std::ranges::equal(a, b, {}, Lower, Lower); }

// Quote signs only switch isQuoted, so a"b c"d is the single word "ab cd" without its signs. Empty
// words are dropped, even quoted ones.
std::vector<std::string> WordsIn(std::string_view text, char quote) {
  std::vector<std::string> words;
  std::string word;
  bool isQuoted = false;
  const auto finish = [&] {
    if (!word.empty()) words.push_back(std::exchange(word, {}));
  };
  for (const char letter : text) {
    if (quote && letter == quote)
      isQuoted = !isQuoted;
    else if (!isQuoted && IsBlank({&letter, 1}))
      finish();
    else
      word += letter;
  }
  finish();
  return words;
}

bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n") == text.npos; }

std::optional<Color> ReadColor(std::string_view text) {
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
  std::uint32_t digits = 0;
  const char* end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data() + 1, end, digits, 16);
  if (error != std::errc() || stop != end) return std::nullopt;
  // Without alpha the colour is opaque: #FF8000 becomes FF8000FF, so r = 1, g = 128 / 255, b = 0,
  // a = 1.
  if (text.size() == 7) digits = digits << 8 | 255;
  const auto part = [&](int shift) { return static_cast<float>(digits >> shift & 255) / 255; };
  return Color{part(24), part(16), part(8), part(0)};
}

std::u32string FromUtf8(std::string_view utf8, std::size_t limit) {
  std::u32string letters;
  // A letter takes at least one byte, so this is never too little.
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
    // The first byte carries as many leading ones as the letter has bytes. E9 has more = 1: C0 | 3
    // = C3, then 80 | 29 = A9.
    utf8 += char((0xFF00 >> (more + 1) & 0xFF) | letter >> 6 * more);
    for (int i = more - 1; i >= 0; --i) utf8 += char(0x80 | (letter >> 6 * i & 63));
  }
  return utf8;
}

std::u16string ToUtf16(std::string_view utf8) {
  std::u16string units;
  for (const char32_t letter : FromUtf8(utf8)) {
    // Beyond FFFF a letter takes two units: 1F600 gives D83D, then DE00.
    if (letter >= 0x10000) units += static_cast<char16_t>(0xD800 + ((letter - 0x10000) >> 10));
    units += static_cast<char16_t>(letter < 0x10000 ? letter : 0xDC00 + (letter & 0x3FF));
  }
  return units;
}

}  // namespace engine

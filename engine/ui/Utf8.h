#pragma once
#include <string>
#include <string_view>

namespace engine {

// What isn't UTF-8 becomes �; ends after `limit` letters.
std::u32string FromUtf8(std::string_view utf8, std::size_t limit = std::string_view::npos);
std::string ToUtf8(std::u32string_view letters);

// Arabic, Hebrew and their like, presentation forms included.
bool IsRightToLeft(char32_t letter);
// Arabic as it is typed: nobody has joined its letters yet, nor put them into the order in which they are drawn.
bool IsUnjoined(char32_t letter);

}  // namespace engine

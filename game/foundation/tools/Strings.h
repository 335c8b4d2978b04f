#pragma once
#include <charconv>
#include <optional>
#include <string>
#include <string_view>

namespace game {

// None: it isn't a number, or there is something else besides.
template <class T> std::optional<T> ReadNumber(std::string_view text) {
  T number{};
  const char* const end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, number);
  return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}

bool IsBlank(std::string_view text);  // nothing but white space

std::string ToLower(std::string_view text);  // only A to Z change

}  // namespace game

#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A word of a line: `key=value`; a value without a key, that is a quoted text or a $name; or a plain word.
struct UiWord {
  std::string key, value;
  bool isValue = false;    // false: a plain word, kept in `key`
  bool isLiteral = false;  // quoted: a $ in it is a $
};

struct UiLine {
  int number = 0;  // in its file
  int depth = 0;   // steps of indentation, of two blanks each
  std::vector<UiWord> words;
  std::string fault;  // "": none
};

// Without comments and empty lines. A line and those that continue it with `+` become one.
std::vector<UiLine> ReadUiLines(std::string_view text);

// Takes a list like "[a b [c d]]", and gives what stands between its outer brackets, cut at the blanks: "a", "b" and
// "[c d]". A text without brackets is a list of one.
std::vector<std::string> SplitUiList(std::string_view list);

// Gives "; did you mean center?", or "" when no known word is near enough.
std::string DidYouMean(std::string_view word, const std::vector<std::string>& known);

}  // namespace engine

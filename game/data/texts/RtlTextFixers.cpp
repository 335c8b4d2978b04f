#include "game/data/texts/RtlTextFixers.h"

#include <algorithm>

#include "engine/core/PlainText.h"
#include "engine/ui/Text.h"

namespace game {
namespace {

constexpr std::string_view RightToLeftMark = "\u200F";
constexpr std::string_view TagNames[] = {"color", "size"};

std::string WithoutAll(std::string text, std::string_view part) {
  for (std::size_t at = text.find(part); at != text.npos; at = text.find(part, at)) text.erase(at, part.size());
  return text;
}

// "<color=red>" + contents + "</color>"
struct TaggedSubstring {
  std::size_t start = 0;
  std::string_view openTag, contents, closeTag;
  std::size_t End() const { return start + openTag.size() + contents.size() + closeTag.size(); }
};

// The tagged part that begins at `start`. None: there is no tag, or one without its end, which is plain text.
std::optional<TaggedSubstring> TagAt(std::string_view text, std::size_t start) {
  for (const std::string_view name : TagNames) {
    if (!text.substr(start + 1).starts_with(name)) continue;
    const std::string closeTag = "</" + std::string(name) + ">";
    const std::size_t open = text.find('>', start), close = text.find(closeTag, open);
    if (close == text.npos) return std::nullopt;
    return TaggedSubstring{.start = start,
                           .openTag = text.substr(start, open + 1 - start),
                           .contents = text.substr(open + 1, close - open - 1),
                           .closeTag = text.substr(close, closeTag.size())};
  }
  return std::nullopt;
}
std::optional<TaggedSubstring> FindTaggedSubstring(std::string_view text, std::size_t from) {
  for (std::size_t start = text.find('<', from); start != text.npos; start = text.find('<', start + 1)) {
    if (const auto tagged = TagAt(text, start)) return tagged;
  }
  return std::nullopt;
}

constexpr std::size_t MostTags = 32;

// A letter that no text has. It stands for a tagged part while the text around is put into order, and runs in the
// part's direction.
std::string StandIn(std::size_t index, std::string_view contents) {
  constexpr char32_t LeftToRight = 0xE000, RightToLeft = 0xFB2A;
  const bool isRightToLeft = std::ranges::any_of(FromUtf8(contents), IsRightToLeft);
  const char32_t letter = (isRightToLeft ? RightToLeft : LeftToRight) + static_cast<char32_t>(index);
  return ToUtf8({&letter, 1});
}

}  // namespace

std::string ArabicSupportFixer::Fix(std::string_view logical) const {
  // The mark makes a line run from right to left even if it begins with a Latin name.
  std::string marked(RightToLeftMark);
  for (const char c : logical) {
    marked += c;
    if (c == '\n') marked += RightToLeftMark;
  }
  return WithoutAll(ToVisualOrder(marked), RightToLeftMark);
}

std::string RegExpArabicFixer::Fix(std::string_view logical) const {
  std::vector<std::pair<std::string, std::string>> fixedTags;  // each StandIn letter, and what it stands for
  std::string plain;
  std::size_t done = 0;
  while (fixedTags.size() < MostTags) {
    const auto tagged = FindTaggedSubstring(logical, done);
    if (!tagged) break;
    const std::string standIn = StandIn(fixedTags.size(), tagged->contents);
    plain.append(logical.substr(done, tagged->start - done)).append(standIn);
    fixedTags.emplace_back(standIn,
                           std::string(tagged->openTag) + Fix(tagged->contents) + std::string(tagged->closeTag));
    done = tagged->End();
  }
  plain += logical.substr(done);

  std::string fixed = ArabicSupportFixer().Fix(plain);
  for (const auto& [standIn, tag] : fixedTags) {
    if (const std::size_t at = fixed.find(standIn); at != fixed.npos) fixed.replace(at, standIn.size(), tag);
  }
  return fixed;
}

}  // namespace game

#include "engine/ui/file/UiLines.h"

#include <algorithm>
#include <cctype>
#include <numeric>
#include <utility>

namespace engine {
namespace {

// Cuts at the blanks outside quotes and brackets. The quotes and brackets themselves stay in the pieces.
std::vector<std::string> Split(std::string_view text) {
  std::vector<std::string> pieces;
  std::string piece;
  bool isQuoted = false;
  int brackets = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (isQuoted && c == '\\' && i + 1 < text.size()) {
      piece += c;
      piece += text[++i];
      continue;
    }
    if (c == '"') isQuoted = !isQuoted;
    if (!isQuoted) brackets += c == '[' ? 1 : c == ']' ? -1 : 0;
    if (c == ' ' && !isQuoted && brackets <= 0) {
      if (!piece.empty()) pieces.push_back(std::exchange(piece, {}));
    } else {
      piece += c;
    }
  }
  if (!piece.empty()) pieces.push_back(piece);
  return pieces;
}

std::string WithoutQuotes(std::string_view text) {
  if (text.size() < 2 || text.front() != '"' || text.back() != '"') return std::string(text);
  std::string plain;
  for (std::size_t i = 1; i + 1 < text.size(); ++i) {
    const bool isEscape = text[i] == '\\' && i + 2 < text.size();
    if (isEscape) ++i;
    plain += isEscape && text[i] == 'n' ? '\n' : text[i];
  }
  return plain;
}

UiWord ToWord(std::string_view piece) {
  if (piece[0] == '"') return {.value = WithoutQuotes(piece), .isValue = true, .isLiteral = true};
  if (piece[0] == '$') return {.value = std::string(piece), .isValue = true};
  const std::size_t equals = piece.find('=');
  if (equals == piece.npos) return {.key = std::string(piece)};
  const std::string_view value = piece.substr(equals + 1);
  return {std::string(piece.substr(0, equals)), WithoutQuotes(value), true, value.starts_with('"')};
}

std::size_t Distance(std::string_view a, std::string_view b) {
  std::vector<std::size_t> row(b.size() + 1);
  std::iota(row.begin(), row.end(), std::size_t(0));
  for (std::size_t i = 1; i <= a.size(); ++i) {
    std::size_t diagonal = std::exchange(row[0], i);
    for (std::size_t j = 1; j <= b.size(); ++j) {
      const bool differs = std::tolower(a[i - 1]) != std::tolower(b[j - 1]);
      const std::size_t changed = diagonal + differs;
      diagonal = row[j];
      row[j] = std::min({row[j] + 1, row[j - 1] + 1, changed});
    }
  }
  return row[b.size()];
}

}  // namespace

std::vector<UiLine> ReadUiLines(std::string_view text) {
  std::vector<UiLine> lines;
  int number = 0;
  while (!text.empty()) {
    ++number;
    const std::size_t end = std::min(text.find('\n'), text.size());
    std::string_view line = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    if (line.ends_with('\r')) line.remove_suffix(1);
    const std::size_t indent = std::min(line.find_first_not_of(" \t"), line.size());
    const std::string_view blanks = line.substr(0, indent);
    line.remove_prefix(indent);
    if (line.empty() || line[0] == '#') continue;

    const bool continues = line[0] == '+' && !lines.empty();
    if (continues) {
      line.remove_prefix(1);
    } else {
      UiLine& added = lines.emplace_back(UiLine{.number = number, .depth = int(indent) / 2});
      if (blanks.find('\t') != blanks.npos || indent % 2) added.fault = "indent by two blanks for each level";
    }
    for (const std::string& piece : Split(line)) lines.back().words.push_back(ToWord(piece));
  }
  return lines;
}

std::vector<std::string> SplitUiList(std::string_view list) {
  if (list.size() < 2 || list.front() != '[' || list.back() != ']') return {WithoutQuotes(list)};
  std::vector<std::string> items = Split(list.substr(1, list.size() - 2));
  std::ranges::transform(items, items.begin(), [](const std::string& item) { return WithoutQuotes(item); });
  return items;
}

std::string DidYouMean(std::string_view word, const std::vector<std::string>& known) {
  std::string_view best;
  std::size_t least = word.size() / 3 + 2;
  for (const std::string& candidate : known) {
    const std::size_t distance = Distance(word, candidate);
    if (distance >= least) continue;
    least = distance;
    best = candidate;
  }
  return best.empty() ? "" : "; did you mean " + std::string(best) + "?";
}

}  // namespace engine

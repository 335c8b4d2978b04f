#include "game/data/sheets/Sheet.h"

#include <algorithm>
#include <cmath>

#include "engine/core/PlainText.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/Collections.h"

namespace game {
namespace {

std::vector<std::string> Split(std::string_view text, std::string_view splitter) {
  std::vector<std::string> parts;
  for (;;) {
    const std::size_t end = text.find(splitter);
    parts.emplace_back(text.substr(0, end));
    if (end == text.npos) return parts;
    text.remove_prefix(end + splitter.size());
  }
}

std::optional<float> ToNumber(std::string text) {
  std::ranges::replace(text, ',', '.');
  std::erase_if(text, [](unsigned char c) { return std::isspace(c); });
  const auto number = ReadNumber<float>(text);
  return number && std::isfinite(*number) ? number : std::nullopt;
}

}  // namespace

std::optional<Sheet> Sheet::Parse(std::string_view csv) {
  Sheet sheet;
  for (const std::string& line : Split(csv, "\n")) {
    std::vector<std::string> cells = Split(line, "\",\"");
    for (std::string& cell : cells) std::erase(cell, '"');
    const std::size_t columns = sheet.m_rows.empty() ? cells.size() : sheet.ColumnCount();
    if (cells.size() > columns) return std::nullopt;
    cells.resize(columns);
    sheet.m_rows.push_back(std::move(cells));
  }
  return sheet;
}

int Sheet::FindRowIndex(std::string_view firstCell) const {
  return FirstIndexOf(
      m_rows, [&](const auto& cells) { return cells.front() == firstCell; }, -1);
}

float Sheet::ParseFloat(std::size_t row, std::size_t column) const {
  const std::string& item = Item(row, column);
  if (item.empty()) return 0;
  const std::optional<float> number = ToNumber(item);
  if (!number) CinderLog::LogError("Unable to parse: r:{0}  c:{1} item: {2}", row, column, item);
  return number.value_or(0);
}

int Sheet::ParseInt(std::size_t row, std::size_t column) const { return RoundHalfEven(ParseFloat(row, column)); }

void RestoreFromSheet(const LoadedSheetData& data, std::string_view asset, std::span<const SheetCell> cells) {
  const std::optional<Sheet> sheet = Sheet::Parse(data.Raw);
  for (const SheetCell& cell : cells) {
    if (!sheet || !sheet->Has(cell.row, cell.column)) {
      return CinderLog::LogWarning("Unable to restore asset {0}: exception: {1}", asset,
                                   sheet ? Format("no cell ({0}, {1})", cell.row, cell.column) : "a row is too long");
    }
    if (float* const* real = std::get_if<float*>(&cell.into)) **real = sheet->ParseFloat(cell.row, cell.column);
    if (int* const* whole = std::get_if<int*>(&cell.into)) **whole = sheet->ParseInt(cell.row, cell.column);
  }
}

}  // namespace game

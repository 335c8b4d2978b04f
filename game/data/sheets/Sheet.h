#pragma once
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "game/foundation/Game.h"

namespace game {

// One of the designers' online tables, as CSV.
struct LoadedSheetData {
  std::string SheetName;
  bool Success = false;
  std::string Raw;
};

// Whatever takes its values from the designers' tables.
struct IGoogleSheetRestorable {
  virtual ~IGoogleSheetRestorable() = default;
  virtual void TryRestoreFromSheet(const LoadedSheetData&) = 0;  // ignores every table but its own
};

// The cells of a table. The first line is row 0, and no other line may have more cells.
class Sheet {
 public:
  static constexpr std::string_view BalanceModel = "Balance model", CharacterSettings = "Character settings";
  static constexpr std::string_view AutoAimAndAutoShoot = "Auto aim and Auto shoot";
  static constexpr std::string_view All[] = {BalanceModel, AutoAimAndAutoShoot, CharacterSettings};

  static std::optional<Sheet> Parse(std::string_view csv);  // none: a line has more cells than the first

  std::size_t RowCount() const { return m_rows.size(); }
  std::size_t ColumnCount() const { return m_rows.front().size(); }
  bool Has(std::size_t row, std::size_t column) const { return row < RowCount() && column < ColumnCount(); }
  const std::string& Item(std::size_t row, std::size_t column) const { return m_rows.at(row).at(column); }
  int FindRowIndex(std::string_view firstCell) const;  // -1: none

  // An empty cell gives 0. Any other cell without a number does, too, and logs an error.
  float ParseFloat(std::size_t row, std::size_t column) const;
  int ParseInt(std::size_t row, std::size_t column) const;
  bool ParseBool(std::size_t row, std::size_t column) const { return ParseInt(row, column) > 0; }

 private:
  std::vector<std::vector<std::string>> m_rows;
};

// A cell of a table, and the value that it fills.
struct SheetCell {
  std::size_t row, column;
  std::variant<float*, int*> into;
};
// Fills the values in order, up to the first cell that isn't there. `asset` names their owner in the log.
void RestoreFromSheet(const LoadedSheetData&, std::string_view asset, std::span<const SheetCell>);

}  // namespace game

#include "game/meta/WireRecords.h"

#include <ranges>

#include "engine/core/PlainText.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

// "s" and "100" of "s:100". None: there isn't exactly one colon.
std::optional<std::pair<std::string_view, std::string_view>> SplitPair(std::string_view text) {
  const std::size_t colon = text.find(':');
  if (colon == text.npos || text.find(':', colon + 1) != text.npos) return std::nullopt;
  return std::pair(text.substr(0, colon), text.substr(colon + 1));
}

bool AddPart(std::string_view part, CS_Coin& coin) {
  const auto pair = SplitPair(part);
  const std::optional<int> amount = pair ? ReadNumber<int>(pair->second) : std::nullopt;
  if (!amount) return false;
  if (pair->first == "we") coin.we = *amount;
  if (pair->first == "e") coin.e = *amount;
  if (pair->first == "s") coin.s = *amount;
  if (pair->first == "h") coin.h = *amount;
  return true;
}

}  // namespace

std::optional<CS_Coin> CS_ItemTemplate::TryParseCoin() const {
  if (IsBlank(value)) return std::nullopt;
  CS_Coin coin;
  for (const auto part : std::views::split(value, ',')) {
    if (AddPart({part.begin(), part.end()}, coin)) continue;
    CinderLog::LogError("Unable to parse {0}", value);
    return std::nullopt;
  }
  return coin;
}

std::optional<GeneralItemData> CS_ItemTemplate::TryParse() const {
  const auto pair = SplitPair(value);
  if (!pair) return std::nullopt;
  const std::optional<int> id = ReadNumber<int>(pair->first), amount = ReadNumber<int>(pair->second);
  return id && amount ? std::optional(GeneralItemData{*id, *amount}) : std::nullopt;
}

}  // namespace game

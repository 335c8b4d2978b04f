#include "game/meta/server/ServerTools.h"

#include <utility>

#include "engine/core/Engine.h"

namespace game {

std::int64_t ServerTools::UnixTimeSpanMilliseconds() { return static_cast<std::int64_t>(Clock::Utc() * 1000); }

std::string ServerTools::XmlFormat(std::string text) {
  constexpr std::pair<char, std::string_view> replaced[] = {
      {'&', "&amp;"}, {'<', "&lt;"}, {'>', "&gt;"}, {'"', "&quot;"}, {'\'', "&apos;"},
      {'[', " "},     {']', " "},    {'+', " "},    {'^', " "},      {'\n', " "}};
  for (const auto& [sign, instead] : replaced) {
    for (std::size_t at = 0; (at = text.find(sign, at)) != text.npos; at += instead.size())
      text.replace(at, 1, instead);
  }
  return text;
}

}  // namespace game

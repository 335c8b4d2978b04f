/*
 * Parses a push and makes sure its required members are there before a record is filled.
 */
#include "game/meta/server/PushReader.h"

#include "game/foundation/log/CinderLog.h"

namespace game {

std::optional<Json> ParsePush(std::string_view push, std::string_view name,
                              std::initializer_list<std::string_view> required) {
  std::optional<Json> json = ParseJson(push);
  if (!json) CinderLog::LogError("{0}: this is no JSON", name);
  return json && HasAll(*json, name, required) ? std::move(json) : std::nullopt;
}

bool HasAll(const Json& object, std::string_view name, std::initializer_list<std::string_view> required) {
  for (const std::string_view member : required) {
    // In JSON that is no object, such as [] or 5, find meets the end, so the first required member
    // is reported as absent.
    const auto found = object.find(member);
    if (found != object.end() && !found->is_null()) continue;
    CinderLog::LogError("{0}: there is no {1}", name, member);
    return false;
  }
  return true;
}

}  // namespace game

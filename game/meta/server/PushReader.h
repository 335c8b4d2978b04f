#pragma once
#include <initializer_list>
#include <string_view>

#include "engine/assets/Json.h"
#include "game/foundation/Game.h"

// For .cpp files only.
namespace game {

// None: it is no JSON, or one of the members is absent or null. Then one log line says so.
std::optional<Json> ParsePush(std::string_view push, std::string_view name,
                              std::initializer_list<std::string_view> required);
bool HasAll(const Json& object, std::string_view name, std::initializer_list<std::string_view> required);

// Takes what the server pushed whole or not at all; if not, one log line says why.
template <class T>
[[nodiscard]] bool ReadPush(std::string_view push, T& into, std::initializer_list<std::string_view> required) {
  const std::optional<Json> json = ParsePush(push, NameOf<T>(), required);
  return json && FromJson(*json, into);
}

}  // namespace game

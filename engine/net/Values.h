#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/core/Bytes.h"
#include "engine/core/Math.h"

namespace engine {

// A player in its room; 0 is the room itself.
struct Actor {
  std::int32_t number = 0;
  auto operator<=>(const Actor&) const = default;
};

// What calls, events and properties carry. The index is the tag on the wire: new kinds go to the end. Whole numbers of 32
// bits and sizes take as few bytes as they need.
using NetValue =
    std::variant<std::monostate, bool, std::uint8_t, std::int16_t, std::int32_t, float, double, std::string, Bytes,
                 std::vector<std::int32_t>, Vec3, Quat, std::vector<Vec3>, std::vector<Quat>, Actor>;
using NetValues = std::vector<NetValue>;

// Properties{{"mode", 1}, {"mapScene", "Hall"}}
struct Properties : std::map<std::string, NetValue, std::less<>> {
  using map::map;

  // Absent or of another kind: `otherwise`.
  template <class T> T Get(std::string_view key, T otherwise = {}) const {
    const auto found = find(key);
    const T* value = found == end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : otherwise;
  }
};

// Throws std::domain_error at a number that isn't finite: nobody would take it.
void Write(const NetValues& values, std::string& to);
std::optional<NetValues> ReadValues(std::string_view bytes);  // whole or not at all

}  // namespace engine

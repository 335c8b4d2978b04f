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

// The values that calls, events and properties carry. A kind's place in this list is its tag on the wire, so new kinds
// go to the end. Whole numbers of 32 bits and sizes take as few bytes as they need.
using NetValue =
    std::variant<std::monostate, bool, std::uint8_t, std::int16_t, std::int32_t, float, double, std::string, Bytes,
                 std::vector<std::int32_t>, Vec3, Quat, std::vector<Vec3>, std::vector<Quat>, Actor>;
using NetValues = std::vector<NetValue>;

// Written like Properties{{"mode", 1}, {"mapScene", "Hall"}}.
struct Properties : std::map<std::string, NetValue, std::less<>> {
  using map::map;

  // `otherwise` is what one gets if there is no such key, or its value is of another kind.
  template <class T> T Get(std::string_view key, T otherwise = {}) const {
    const auto found = find(key);
    const T* value = found == end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : otherwise;
  }
};

// Throws std::domain_error at a number that isn't finite: every reader would refuse it.
void Write(const NetValues& values, std::string& to);
std::optional<NetValues> ReadValues(std::string_view bytes);  // none if any of it is malformed

}  // namespace engine

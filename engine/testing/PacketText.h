#pragma once
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

#include "engine/core/Math.h"
#include "engine/net/Wire.h"

namespace engine {

inline std::string ToText(const NetValue& value) {
  return std::visit(
      []<class T>(const T& v) -> std::string {
        if constexpr (std::is_same_v<T, std::string>) {
          return v.empty() ? "\"\"" : v;
        } else if constexpr (std::is_same_v<T, Actor>) {
          return "#" + std::to_string(v.number);
        } else if constexpr (std::is_floating_point_v<T>) {
          return std::to_string(ToInt(v));
        } else if constexpr (std::is_arithmetic_v<T>) {
          return std::to_string(static_cast<int>(v));
        } else if constexpr (std::is_same_v<T, std::vector<std::int32_t>>) {
          std::string text = "[";
          for (const auto id : v) text += (text.size() > 1 ? " " : "") + std::to_string(id);
          return text + "]";
        } else if constexpr (std::is_same_v<T, Bytes>) {
          std::string text = "(";
          for (const auto& nested : Unnest(v).value_or(NetValues{}))
            text += (text.size() > 1 ? " " : "") + ToText(nested);
          return text + ")";
        } else {
          return "-";
        }
      },
      value);
}

// Writes a packet so that people can compare it in a test: "Call #1 0 3 100001 ...".
inline std::string PacketText(std::string_view packet) {
  constexpr std::string_view names[] = {"Hello", "Enter", "Leave",   "Room",    "Player",  "Master",
                                        "Event", "Spawn", "Destroy", "Call",    "Forget",  "Owner",
                                        "Clock", "State", "Welcome", "Refused", "Entered", "Gone"};
  const auto op = packet.empty() ? std::size(names) : static_cast<std::size_t>(packet.front());
  if (op >= std::size(names)) return "?";
  std::string text(names[op]);
  if (static_cast<Op>(op) == Op::State) return text;
  for (const auto& value : ReadValues(packet.substr(1)).value_or(NetValues{"?"})) text += " " + ToText(value);
  return text;
}

}  // namespace engine

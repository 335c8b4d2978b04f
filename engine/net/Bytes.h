#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

using Bytes = std::vector<std::uint8_t>;  // what the Parts call a byte array; a text is a std::string
class ByteWriter {                        // little-endian: every byte payload of the Parts, and state streams
 public:
  template <class T> void Put(
      const T&
          value);  // bool, enum, integers up to 32 bits, float, double, Vec3, text (16-bit length; over 32767 bytes throws)
  const Bytes& Written() const;
  Bytes Payload() const;  // with the padding: 64, 96, 144 ... bytes, at least one zero at the end
};
class ByteReader {  // past the end, not finite, an enum value without a name: zeros, and Ok() stays false
 public:
  explicit ByteReader(std::span<const std::uint8_t>);
  template <class T> T Get();
  std::size_t Left() const;
  bool Ok() const;  // check a count against Left() before looping; ask Ok() once, behind the last Get
};
struct Actor {
  std::int32_t number = 0;
  auto operator<=>(const Actor&) const = default;
};  // a player in its room; 0: the room itself
using NetValue = std::variant<std::monostate, bool, std::uint8_t, std::int16_t, std::int32_t, float, double,
                              std::string, Bytes, std::vector<std::int32_t>, Vec3, Quat, std::vector<Vec3>,
                              std::vector<Quat>, Actor>;  // the index is the tag on the wire
using NetValues = std::vector<NetValue>;
struct Properties : std::map<std::string, NetValue, std::less<>> {
  using map::map;                                                          // {{"mode", 1}, {"mapScene", "Hall"}}
  template <class T> T Get(std::string_view key, T otherwise = {}) const;  // absent or of another kind: otherwise
};
void Write(const NetValues&, std::string& to);
std::optional<NetValues> ReadValues(std::string_view bytes);  // whole or not at all; not-finite numbers are refused

}  // namespace engine

#pragma once
#include <bit>
#include <cmath>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Math.h"

namespace engine {

static_assert(std::endian::native == std::endian::little, "what travels is copied as it lies in memory");

using Bytes = std::vector<std::uint8_t>;

template <class T>
concept PlainNumber = std::is_arithmetic_v<T> && (std::is_floating_point_v<T> || sizeof(T) <= 4);
template <class T>
concept PlainVector = std::is_same_v<T, Vec2> || std::is_same_v<T, Vec3> || std::is_same_v<T, Vec4>;

// For numbers that are mostly small: seven bits a byte, the lowest first. A byte's highest bit says that another byte
// follows.
void AppendCount(std::uint32_t count, auto& bytes) {
  for (; count >= 128; count >>= 7) bytes.push_back(static_cast<char>(count | 128));
  bytes.push_back(static_cast<char>(count));
}

// Writes byte payloads, state streams and files: little-endian, one value after the other, no tags.
class ByteWriter {
 public:
  // A bool, enum, integer of up to 32 bits, float, double, vector, or text. Throws when a text has more than 32767
  // bytes.
  template <class T> void Put(const T& value) {
    if constexpr (std::is_convertible_v<const T&, std::string_view>) {
      PutText(value);
    } else if constexpr (PlainVector<T>) {
      for (int i = 0; i < T::length(); ++i) Put(value[i]);
    } else if constexpr (std::is_enum_v<T>) {
      Put(static_cast<std::underlying_type_t<T>>(value));
    } else {
      static_assert(PlainNumber<T>);
      Append(&value, sizeof value);
    }
  }
  // Several values, one after the other.
  template <class A, class B, class... More> void Put(const A& a, const B& b, const More&... more) {
    Put(a), Put(b), (Put(more), ...);
  }

  void PutCount(std::uint32_t count) { AppendCount(count, m_bytes); }

  const Bytes& Written() const { return m_bytes; }

  // The bytes, then at least one zero, up to a length of 64, 96, 144 ... (each half as much again). Readers of whole
  // payloads expect these zeros.
  Bytes Payload() const;

 private:
  void PutText(std::string_view text);
  void Append(const void* data, std::size_t size);

  Bytes m_bytes;
};

// Reads what ByteWriter wrote. Past the end, or at a number that isn't finite, a bool above 1 or an enum value without
// a name, it gives zeros from then on and Ok() stays false: ask it once, behind the last Get.
class ByteReader {
 public:
  explicit ByteReader(std::span<const std::uint8_t> bytes) : m_left(bytes) {}
  explicit ByteReader(std::string_view bytes)
      : m_left(reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()) {}

  template <class T> T Get() {
    if constexpr (std::is_same_v<T, std::string>) {
      return GetText();
    } else if constexpr (PlainVector<T>) {
      T vector{0};
      for (int i = 0; i < T::length(); ++i) vector[i] = Get<float>();
      return vector;
    } else if constexpr (std::is_enum_v<T>) {
      const T value{Get<std::underlying_type_t<T>>()};
      return m_ok && !EnumName(value).empty() ? value : Fail<T>();
    } else if constexpr (std::is_same_v<T, bool>) {
      const auto value = Get<std::uint8_t>();
      return value < 2 ? value == 1 : Fail<bool>();
    } else {
      static_assert(PlainNumber<T>);
      const auto bytes = Take(sizeof(T));
      T value{};
      if (m_ok) std::memcpy(&value, bytes.data(), sizeof value);
      if constexpr (std::is_floating_point_v<T>) return std::isfinite(value) ? value : Fail<T>();
      return value;
    }
  }

  // Reads one value into each argument. False: not Ok(), and what the arguments hold means nothing.
  template <class... T> bool Read(T&... to) { return ((to = Get<T>()), ..., m_ok); }

  std::uint32_t GetCount();

  // The next bytes, as they are.
  std::span<const std::uint8_t> Take(std::size_t size) {
    if (size > m_left.size()) return Fail<std::span<const std::uint8_t>>();
    const auto taken = m_left.first(size);
    m_left = m_left.subspan(size);
    return taken;
  }

  // Bytes that are left. Check a count that was read against this before looping.
  std::size_t Left() const { return m_left.size(); }
  bool Ok() const { return m_ok; }
  // Makes Ok() false, for callers whose own checks fail.
  void Refuse() { Fail<int>(); }

 private:
  std::string GetText();
  template <class T> T Fail() {
    m_ok = false;
    m_left = {};
    return {};
  }

  std::span<const std::uint8_t> m_left;
  bool m_ok = true;
};

}  // namespace engine

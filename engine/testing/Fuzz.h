#pragma once
#include <algorithm>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>

namespace engine {

// The fuzzer's bytes, read as whatever a target makes of them. Past the end there are zeros.
class FuzzInput {
 public:
  explicit FuzzInput(std::span<const std::uint8_t> bytes) : m_left(bytes) {}

  bool IsEmpty() const { return m_left.empty(); }
  int Below(int count) { return Byte() % count; }
  std::string Text(std::size_t size) {
    const auto taken = m_left.first(std::min(size, m_left.size()));
    m_left = m_left.subspan(taken.size());
    return {taken.begin(), taken.end()};
  }
  std::string Rest() { return Text(m_left.size()); }
  std::span<const std::uint8_t> Bytes() const { return m_left; }

 private:
  std::uint8_t Byte() {
    const std::uint8_t byte = m_left.empty() ? 0 : m_left.front();
    if (!m_left.empty()) m_left = m_left.subspan(1);
    return byte;
  }
  std::span<const std::uint8_t> m_left;
};

// One function that takes bytes from outside:
//   const FuzzTarget values([](FuzzInput& input) { ReadValues(input.Rest()); });
// The files *_fuzz.cpp make one program, `bench-fuzz`, in which an engine is running.
struct FuzzTarget {
  explicit FuzzTarget(void (*take)(FuzzInput& input));
};

}  // namespace engine

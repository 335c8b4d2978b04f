#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/core/Bytes.h"

// A state packet: a 32-bit number that grows, then for each object its id, the number of its parts in one byte, and for
// each part its length in one byte and that many bytes. The length 255 stands for "as before".
namespace engine {

constexpr std::size_t LongestStatePart = 254;

// Remembers what was sent of one object, so that it costs little while it rests.
class StateWriter {
 public:
  void Write(std::int32_t id, std::span<const Bytes> parts, ByteWriter& to);

 private:
  struct Sent {
    Bytes bytes;
    int repeats = 0;
  };
  std::vector<Sent> m_sent;
};

struct ObjectState {
  std::int32_t id = 0;
  std::vector<std::optional<Bytes>> parts;  // none: as before
};

struct StatePacket {
  std::uint32_t number = 0;
  std::vector<ObjectState> objects;
};

std::optional<StatePacket> ReadStates(std::span<const std::uint8_t> bytes);  // whole or not at all

}  // namespace engine

#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/core/Bytes.h"

// A state packet: a 32-bit number that grows, then for each object its id, the number of its parts in one byte, and
// before each eight of them a byte that tells which have news (the lowest bit: the first). Such a part is its length in one
// byte and that many bytes; the others are as before.
namespace engine {

constexpr std::size_t LongestStatePart = 255;

// Remembers what was sent of one object, so that it costs little while it rests.
class StateWriter {
 public:
  void Write(std::int32_t id, std::span<const Bytes> parts, ByteWriter& to);

 private:
  struct Sent {
    Bytes bytes;
    int repeats = 0;
  };
  bool IsNews(std::size_t index, const Bytes& part);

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

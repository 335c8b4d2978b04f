#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/core/Bytes.h"

// The state of an object is its parts, each behind its length in one byte. Only bytes that have changed are sent, three
// times, since packets get lost. A client that has missed all three sees it by the checksum, and asks for the whole
// state.
//
// A state packet is a 32-bit number that grows, then the objects, sorted by id. Each has the difference from the id
// before, the length of its news, and the news: a 16-bit checksum of the whole state, and runs. A run is a byte that
// says how many bytes are as before (upper four bits) and how many new ones follow (lower four).
namespace engine {

constexpr std::size_t LongestStatePart = 255;

struct StatePacket {
  struct Object {
    std::int32_t id = 0;
    Bytes news;
  };
  std::uint32_t number = 0;
  std::vector<Object> objects;
};

Bytes WriteStates(const StatePacket& packet);
std::optional<StatePacket> ReadStates(std::span<const std::uint8_t> bytes);  // none if any of it is malformed

// Remembers what was sent of one object.
class StateWriter {
 public:
  Bytes News(std::span<const Bytes> parts);

 private:
  struct Sent {
    std::uint8_t byte = 0, times = 0;
  };
  std::vector<Sent> m_sent;
};

// Remembers what was received of one object.
class StateReader {
 public:
  // All parts as they are now. None: too many packets were lost.
  std::optional<std::vector<Bytes>> Read(std::span<const std::uint8_t> news, std::size_t partCount);

 private:
  bool Take(ByteReader& runs, std::size_t most);

  Bytes m_state;
};

}  // namespace engine

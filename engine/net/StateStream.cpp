#include "engine/net/StateStream.h"

namespace engine {

namespace {

constexpr std::uint8_t AsBefore = 255;
constexpr int FullAtFirst = 3;    // some of them may be lost
constexpr int FullEveryNth = 10;  // whoever missed all of them waits no longer than this

}  // namespace

void StateWriter::Write(std::int32_t id, std::span<const Bytes> parts, ByteWriter& to) {
  to.Put(id);
  to.Put(static_cast<std::uint8_t>(parts.size()));
  m_sent.resize(parts.size());
  for (std::size_t i = 0; i < parts.size(); ++i) {
    Sent& sent = m_sent[i];
    sent.repeats = sent.bytes == parts[i] ? sent.repeats + 1 : 0;
    sent.bytes = parts[i];
    if (sent.repeats >= FullAtFirst && sent.repeats % FullEveryNth != 0) {
      to.Put(AsBefore);
    } else {
      to.Put(static_cast<std::uint8_t>(parts[i].size()));
      for (const std::uint8_t byte : parts[i]) to.Put(byte);
    }
  }
}

std::optional<StatePacket> ReadStates(std::span<const std::uint8_t> bytes) {
  ByteReader reader(bytes);
  StatePacket packet{.number = reader.Get<std::uint32_t>()};
  while (reader.Left() > 0) {
    ObjectState& object = packet.objects.emplace_back();
    object.id = reader.Get<std::int32_t>();
    object.parts.resize(reader.Get<std::uint8_t>());
    for (auto& part : object.parts) {
      const auto length = reader.Get<std::uint8_t>();
      if (length == AsBefore) continue;
      if (length > reader.Left()) return std::nullopt;
      part.emplace(length);
      for (std::uint8_t& byte : *part) byte = reader.Get<std::uint8_t>();
    }
  }
  return reader.Ok() ? std::optional(std::move(packet)) : std::nullopt;
}

}  // namespace engine

#include "engine/net/StateStream.h"

#include <algorithm>

namespace engine {

namespace {

constexpr int FullAtFirst = 3;    // some of them may be lost
constexpr int FullEveryNth = 10;  // whoever missed all of them waits no longer than this

}  // namespace

bool StateWriter::IsNews(std::size_t index, const Bytes& part) {
  Sent& sent = m_sent[index];
  sent.repeats = sent.bytes == part ? sent.repeats + 1 : 0;
  sent.bytes = part;
  return sent.repeats < FullAtFirst || sent.repeats % FullEveryNth == 0;
}

void StateWriter::Write(std::int32_t id, std::span<const Bytes> parts, ByteWriter& to) {
  to.Put(id);
  to.Put(static_cast<std::uint8_t>(parts.size()));
  m_sent.resize(parts.size());
  for (std::size_t first = 0; first < parts.size(); first += 8) {
    const std::span<const Bytes> group = parts.subspan(first, std::min<std::size_t>(8, parts.size() - first));
    std::uint8_t news = 0;
    for (std::size_t i = 0; i < group.size(); ++i) news |= static_cast<std::uint8_t>(IsNews(first + i, group[i]) << i);
    to.Put(news);
    for (std::size_t i = 0; i < group.size(); ++i) {
      if ((news >> i & 1) == 0) continue;
      to.Put(static_cast<std::uint8_t>(group[i].size()));
      for (const std::uint8_t byte : group[i]) to.Put(byte);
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
    std::uint8_t news = 0;
    for (std::size_t i = 0; i < object.parts.size(); ++i) {
      news = i % 8 == 0 ? reader.Get<std::uint8_t>() : news >> 1;
      if ((news & 1) == 0) continue;
      std::optional<Bytes>& part = object.parts[i];
      const auto length = reader.Get<std::uint8_t>();
      if (length > reader.Left()) return std::nullopt;
      part.emplace(length);
      for (std::uint8_t& byte : *part) byte = reader.Get<std::uint8_t>();
    }
  }
  return reader.Ok() ? std::optional(std::move(packet)) : std::nullopt;
}

}  // namespace engine

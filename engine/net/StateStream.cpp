#include "engine/net/StateStream.h"

#include <algorithm>

namespace engine {

namespace {

constexpr int TimesSent = 3;
constexpr std::size_t LongestRun = 15;

std::uint16_t Checksum(std::span<const std::uint8_t> state) {
  std::uint32_t sum = 2166136261;
  for (const std::uint8_t byte : state) sum = (sum ^ byte) * 16777619;
  return static_cast<std::uint16_t>(sum ^ sum >> 16);
}

Bytes Join(std::span<const Bytes> parts) {
  Bytes state;
  for (const Bytes& part : parts) {
    state.push_back(static_cast<std::uint8_t>(part.size()));
    state.insert(state.end(), part.begin(), part.end());
  }
  return state;
}

}  // namespace

Bytes WriteStates(const StatePacket& packet) {
  ByteWriter to;
  to.Put(packet.number);
  std::int32_t before = 0;
  for (const StatePacket::Object& object : packet.objects) {
    to.PutCount(static_cast<std::uint32_t>(object.id - std::exchange(before, object.id)));
    to.PutCount(static_cast<std::uint32_t>(object.news.size()));
    for (const std::uint8_t byte : object.news) to.Put(byte);
  }
  return to.Written();
}

std::optional<StatePacket> ReadStates(std::span<const std::uint8_t> bytes) {
  ByteReader reader(bytes);
  StatePacket packet{.number = reader.Get<std::uint32_t>()};
  std::uint32_t id = 0;
  while (reader.Left() > 0) {
    id += reader.GetCount();
    const auto news = reader.Take(reader.GetCount());
    packet.objects.push_back({static_cast<std::int32_t>(id), {news.begin(), news.end()}});
  }
  return reader.Ok() ? std::optional(std::move(packet)) : std::nullopt;
}

Bytes StateWriter::News(std::span<const Bytes> parts) {
  const Bytes state = Join(parts);
  m_sent.resize(state.size());
  for (std::size_t i = 0; i < state.size(); ++i) {
    if (m_sent[i].byte != state[i]) m_sent[i] = {.byte = state[i]};
  }
  ByteWriter news;
  news.Put(Checksum(state));
  const auto isNew = [](const Sent& sent) { return sent.times < TimesSent; };
  for (auto at = m_sent.begin(); std::any_of(at, m_sent.end(), isNew);) {
    const auto first = std::find_if(at, at + std::min<std::ptrdiff_t>(LongestRun, m_sent.end() - at), isNew);
    const auto last =
        std::find_if_not(first, first + std::min<std::ptrdiff_t>(LongestRun, m_sent.end() - first), isNew);
    news.Put(static_cast<std::uint8_t>((first - at) << 4 | (last - first)));
    for (at = first; at != last; ++at) {
      news.Put(at->byte);
      ++at->times;
    }
  }
  return news.Written();
}

bool StateReader::Take(ByteReader& runs, std::size_t most) {
  for (std::size_t at = 0; runs.Left() > 0;) {
    const auto run = runs.Get<std::uint8_t>();
    const auto bytes = runs.Take(run & LongestRun);
    at += run >> 4;
    if (at + bytes.size() > most) return false;
    m_state.resize(std::max(m_state.size(), at + bytes.size()));
    at = static_cast<std::size_t>(std::ranges::copy(bytes, m_state.begin() + static_cast<std::ptrdiff_t>(at)).out -
                                  m_state.begin());
  }
  return runs.Ok();
}

std::optional<std::vector<Bytes>> StateReader::Read(std::span<const std::uint8_t> news, std::size_t partCount) {
  ByteReader reader(news);
  const auto checksum = reader.Get<std::uint16_t>();
  if (!Take(reader, partCount * (1 + LongestStatePart))) return std::nullopt;
  ByteReader state(m_state);
  std::vector<Bytes> parts(partCount);
  for (Bytes& part : parts) {
    const auto bytes = state.Take(state.Get<std::uint8_t>());
    part.assign(bytes.begin(), bytes.end());
  }
  const std::span<const std::uint8_t> read(m_state.data(), m_state.size() - state.Left());
  return state.Ok() && Checksum(read) == checksum ? std::optional(std::move(parts)) : std::nullopt;
}

}  // namespace engine

#include "engine/core/Bytes.h"

#include <stdexcept>

namespace engine {

namespace {

constexpr std::size_t LongestText = 32767;
constexpr std::size_t SmallestPayload = 64;

}  // namespace

Bytes ByteWriter::Payload() const {
  std::size_t size = SmallestPayload;
  while (size <= m_bytes.size()) size += (size + 1) / 2;
  Bytes payload = m_bytes;
  payload.resize(size);
  return payload;
}

void ByteWriter::PutText(std::string_view text) {
  if (text.size() > LongestText)
    throw std::length_error("A text of " + std::to_string(text.size()) + " bytes can't be sent");
  Put(static_cast<std::uint16_t>(text.size()));
  Append(text.data(), text.size());
}

void ByteWriter::Append(const void* data, std::size_t size) {
  const auto* bytes = static_cast<const std::uint8_t*>(data);
  m_bytes.insert(m_bytes.end(), bytes, bytes + size);
}

std::uint32_t ByteReader::GetCount() {
  std::uint64_t count = 0;
  for (int shift = 0; shift < 35; shift += 7) {
    const auto byte = Get<std::uint8_t>();
    count |= std::uint64_t{byte & 127u} << shift;
    if (byte >= 128) continue;
    const bool isShortest = byte > 0 || shift == 0;
    return isShortest && count >> 32 == 0 ? static_cast<std::uint32_t>(count) : Fail<std::uint32_t>();
  }
  return Fail<std::uint32_t>();
}

std::string ByteReader::GetText() {
  const auto size = Get<std::uint16_t>();
  const auto bytes = Take(size);
  return {bytes.begin(), bytes.end()};
}

}  // namespace engine

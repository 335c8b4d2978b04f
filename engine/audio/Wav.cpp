#include "engine/audio/Wav.h"

#include <cstring>

#include "engine/core/Bytes.h"

namespace engine {
namespace {

// The content of the first chunk with this name; none: absent, or it says to be longer than the file.
std::optional<std::string_view> Chunk(std::string_view bytes, std::string_view name) {
  constexpr std::size_t header = 8;
  for (std::size_t at = 12; at + header <= bytes.size();) {
    const std::size_t size = ByteReader(bytes.substr(at + 4)).Get<std::uint32_t>(), left = bytes.size() - at - header;
    if (size > left) return {};
    if (bytes.substr(at, 4) == name) return bytes.substr(at + header, size);
    at += header + size + size % 2;
  }
  return {};
}

struct WavFormat {
  explicit WavFormat(ByteReader from)
      : kind(from.Get<std::uint16_t>()), channels(from.Get<std::uint16_t>()), rate(from.Get<std::uint32_t>()) {
    from.Take(6);  // bytes a second, and of each sample
    bits = from.Get<std::uint16_t>();
  }
  int kind, channels;
  std::uint32_t rate;
  int bits;
};

}  // namespace

std::optional<WavData> ReadWav(std::string_view bytes, const char*& fault) {
  const auto refuse = [&fault](const char* what) {
    fault = what;
    return std::nullopt;
  };
  if (bytes.size() < 12 || bytes.substr(0, 4) != "RIFF" || bytes.substr(8, 4) != "WAVE") return refuse("no WAV file");
  const auto format = Chunk(bytes, "fmt "), data = Chunk(bytes, "data");
  if (!format || format->size() < 16 || !data) return refuse("cut off or damaged");

  constexpr int pcm = 1;
  const WavFormat is{ByteReader(*format)};
  if (is.kind != pcm || is.channels != 1 || is.bits != 16) return refuse("not 16 bits on one channel");
  if (is.rate < 1000 || is.rate > 192000) return refuse("sample rate out of range");
  if (data->size() < 2) return refuse("no sound in it");

  WavData wav{.samples = std::vector<std::int16_t>(data->size() / 2), .rate = static_cast<int>(is.rate)};
  std::memcpy(wav.samples.data(), data->data(), wav.samples.size() * 2);
  return wav;
}

}  // namespace engine

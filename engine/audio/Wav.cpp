#include "engine/audio/Wav.h"

#include <cstring>

namespace engine {
namespace {

// Little-endian, like the processors that we run on.
template <class T> T Number(std::string_view bytes, std::size_t at) {
  T number;
  std::memcpy(&number, bytes.data() + at, sizeof number);
  return number;
}

// The content of the first chunk with this name; none: absent, or it says to be longer than the file.
std::optional<std::string_view> Chunk(std::string_view bytes, std::string_view name) {
  constexpr std::size_t header = 8;
  for (std::size_t at = 12; at + header <= bytes.size();) {
    const std::size_t size = Number<std::uint32_t>(bytes, at + 4), left = bytes.size() - at - header;
    if (size > left) return {};
    if (bytes.substr(at, 4) == name) return bytes.substr(at + header, size);
    at += header + size + size % 2;
  }
  return {};
}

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
  const int kind = Number<std::uint16_t>(*format, 0), channels = Number<std::uint16_t>(*format, 2);
  const std::uint32_t rate = Number<std::uint32_t>(*format, 4);
  if (kind != pcm || channels != 1 || Number<std::uint16_t>(*format, 14) != 16)
    return refuse("not 16 bits on one channel");
  if (rate < 1000 || rate > 192000) return refuse("sample rate out of range");
  if (data->size() < 2) return refuse("no sound in it");

  WavData wav{.samples = std::vector<std::int16_t>(data->size() / 2), .rate = static_cast<int>(rate)};
  std::memcpy(wav.samples.data(), data->data(), wav.samples.size() * 2);
  return wav;
}

}  // namespace engine

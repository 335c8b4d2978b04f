#include "engine/audio/Wav.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/core/Bytes.h"

namespace engine {
namespace {

// The content of the first chunk with this name. None: there is no such chunk, or it claims to be longer than the file.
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
    from.Take(6);  // skips the numbers of bytes per second and per sample
    bits = from.Get<std::uint16_t>();
  }
  int kind, channels;
  std::uint32_t rate;
  int bits;
};

}  // namespace

std::string MakeWav(std::span<const std::int16_t> samples, const WavSettings& settings) {
  constexpr std::uint32_t headerBytes = 36, formatBytes = 16, bytesOfSample = 2;
  constexpr std::uint16_t pcm = 1;
  std::string bytes;
  const auto put = [&bytes](auto number) { bytes.append(reinterpret_cast<const char*>(&number), sizeof number); };
  const auto size = static_cast<std::uint32_t>(samples.size_bytes());
  const auto frameBytes = static_cast<std::uint16_t>(bytesOfSample * settings.channels);
  bytes += "RIFF";
  put(headerBytes + size);
  bytes += "WAVEfmt ";
  put(formatBytes);
  put(pcm), put(static_cast<std::uint16_t>(settings.channels));
  put(static_cast<std::uint32_t>(settings.rate)), put(static_cast<std::uint32_t>(settings.rate) * frameBytes);
  put(frameBytes), put(static_cast<std::uint16_t>(bytesOfSample * 8));
  bytes += "data";
  put(size);
  bytes.append(reinterpret_cast<const char*>(samples.data()), size);
  return bytes;
}

std::string MakeWav(std::span<const float> samples, const WavSettings& settings) {
  std::vector<std::int16_t> rounded;
  rounded.reserve(samples.size());
  for (const float sample : samples)
    rounded.push_back(static_cast<std::int16_t>(std::lround(std::clamp(sample, -1.0f, 1.0f) * 32767)));
  return MakeWav(rounded, settings);
}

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

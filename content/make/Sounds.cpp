// .sound and .tune: noise and tones instead of recordings.
#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

#include "content/make/Kinds.h"

namespace make {

namespace {

constexpr int Rate = 32000;
constexpr float Silence = 0.001f;

using Samples = std::vector<float>;

void Put(std::string& into, std::uint32_t value, int bytes) {
  for (int i = 0; i < bytes; i++) into += char(value >> (8 * i));
}

std::string ToWav(const Samples& samples) {
  std::string bytes = "RIFF";
  const auto size = std::uint32_t(samples.size() * 2);
  Put(bytes, 36 + size, 4);
  bytes += "WAVEfmt ";
  Put(bytes, 16, 4);
  Put(bytes, 1, 2);  // plain numbers
  Put(bytes, 1, 2);  // one channel
  Put(bytes, Rate, 4);
  Put(bytes, Rate * 2, 4);
  Put(bytes, 2, 2);
  Put(bytes, 16, 2);
  bytes += "data";
  Put(bytes, size, 4);
  for (const float sample : samples) Put(bytes, std::uint32_t(std::lround(std::clamp(sample, -1.f, 1.f) * 32767)), 2);
  return bytes;
}

// Glides evenly to the ear: by the same factor in the same time.
struct Glide {
  float from = 0, to = 0;
  explicit Glide(const Json& text)
      : from(text.is_array() ? text.at(0).get<float>() : text.get<float>()),
        to(text.is_array() ? text.at(1).get<float>() : from) {}
  float At(float share) const { return from * std::pow(to / from, share); }
};

float Wave(const std::string& kind, float phase) {
  const float turn = phase - std::floor(phase);
  if (kind == "square") return turn < 0.5f ? 0.6f : -0.6f;
  if (kind == "saw") return 1.2f * turn - 0.6f;
  if (kind == "triangle") return 4 * std::abs(turn - 0.5f) - 1;
  return std::sin(2 * std::numbers::pi_v<float> * phase);
}

struct Envelope {
  float attack = 0.001f, decay = 0.1f;  // seconds; after `decay` a thousandth is left
  explicit Envelope(const Json& fade) : attack(fade.at(0)), decay(fade.at(1)) {}
  float At(float time) const {
    return std::min(1.f, time / std::max(attack, 1e-4f)) * std::pow(Silence, std::max(0.f, time - attack) / decay);
  }
  float Length() const { return attack + decay; }
};

void AddLayer(const Json& layer, float pitch, std::minstd_rand& random, Samples& into) {
  const Envelope envelope(layer.at("fade"));
  const auto start = std::size_t(layer.value("at", 0.f) * Rate), count = std::size_t(envelope.Length() * Rate);
  into.resize(std::max(into.size(), start + count));
  const bool isNoise = layer.contains("noise");
  const float gain = isNoise ? layer["noise"].get<float>() : layer.value("gain", 1.f);
  const Glide tone(isNoise ? Json(1) : layer.at("tone")), low(layer.value("low", Json(Rate / 2)));
  const std::string wave = layer.value("wave", "sine");
  float phase = 0, kept = 0;
  for (std::size_t i = 0; i < count; i++) {
    const float time = float(i) / Rate, share = float(i) / float(count);
    phase += tone.At(share) * pitch / Rate;
    const float raw = isNoise ? float(random()) / float(std::minstd_rand::max()) * 2 - 1 : Wave(wave, phase);
    kept += (raw - kept) * (1 - std::exp(-2 * std::numbers::pi_v<float> * low.At(share) * pitch / Rate));
    into[start + i] += kept * gain * envelope.At(time);
  }
}

// The loudest moment as loud as in every other sound; its volume is the group's affair.
void Level(Samples& samples) {
  float peak = Silence;
  for (const float sample : samples) peak = std::max(peak, std::abs(sample));
  for (float& sample : samples) sample *= 0.9f / peak;
}

Samples Play(const Json& layers, float pitch, unsigned seed) {
  std::minstd_rand random(seed);
  Samples samples;
  for (const Json& layer : layers) AddLayer(layer, pitch, random, samples);
  Level(samples);
  return samples;
}

std::string PathOf(const Source& source) {
  const std::string_view path = std::string_view(source.path).substr(std::string_view("sounds/").size());
  return std::string(path.substr(0, path.rfind('.')));
}

}  // namespace

// One file is one group. Its variations have names, or are as many as "vary" says, each a little higher or lower.
void MakeSound(const Source& source, const Catalogue&, Product& product) {
  const Json text = ReadJson(source, product);
  if (text.is_null()) return;
  const std::string path = PathOf(source);
  Json variations = Json::array();
  const auto add = [&](const std::string& name, const Json& layers, float pitch) {
    const std::string clip = "Sounds/" + path + "_" + name;
    product.Resource(clip + ".wav", ToWav(Play(layers, pitch, unsigned(variations.size()) + 1)));
    variations.push_back({name, clip});
  };
  if (text.contains("variations")) {
    for (const auto& [name, layers] : text["variations"].items()) add(name, layers, 1);
  } else {
    const int count = text.value("vary", 1);
    for (int i = 0; i < count; i++)
      add(std::to_string(i + 1), text.at("layers"), 1 + 0.06f * (float(i) - float(count - 1) / 2));
  }
  Json group{{"variations", std::move(variations)}, {"bus", text.value("bus", "SFX")}};
  for (const char* key : {"voices", "nearDistance", "farDistance"})
    if (text.contains(key)) group[key] = text[key];
  product.Resource("Audio/AudioGroups/" + path + ".prefab",
                   WriteJson({{"name", source.Name()}, {"components", {{"SoundGroup", std::move(group)}}}}));
}

// A loop: each voice plays its pattern, one sign for an eighth, over the chords, one for a bar. A pattern's digit is a
// tone of the chord.
void MakeTune(const Source& source, const Catalogue&, Product& product) {
  const Json text = ReadJson(source, product);
  if (text.is_null()) return;
  const float eighth = 30 / text.at("tempo").get<float>();
  const Json& chords = text.at("chords");
  const std::size_t length = std::size_t(float(chords.size()) * 8 * eighth * Rate);
  std::minstd_rand random(1);
  Samples loop(length);
  for (const Json& voice : text.at("voices")) {
    const std::string pattern = voice.at("pattern");
    for (std::size_t step = 0; step < chords.size() * 8; step++) {
      const char sign = pattern[step % pattern.size()];
      if (sign == '.') continue;
      Json note = voice;
      note["at"] = 0;
      if (!voice.contains("noise")) {
        const Json& chord = chords[step / 8];
        const std::size_t tone = std::size_t(sign - '1');
        const float semitones =
            chord.at(tone % chord.size()).get<float>() + 12 * float(tone / chord.size()) + voice.value("shift", 0.f);
        note["tone"] = 220 * std::pow(2.f, semitones / 12);
      }
      Samples sound;
      AddLayer(note, 1, random, sound);
      const auto start = std::size_t(float(step) * eighth * Rate);
      for (std::size_t i = 0; i < sound.size(); i++)
        loop[(start + i) % length] += sound[i];  // the end rings into the beginning
    }
  }
  Level(loop);
  product.Resource("Sounds/" + PathOf(source) + ".wav", ToWav(loop));
}

}  // namespace make

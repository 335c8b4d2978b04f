#include "content/make/Synth.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <optional>
#include <random>
#include <stdexcept>

namespace make {

namespace {

constexpr float Pi = std::numbers::pi_v<float>;
constexpr float Silence = 0.001f;

using Random = std::minstd_rand;
float Chance(Random& random) { return float(random()) / float(Random::max()) * 2 - 1; }  // -1..1

// A number that glides evenly for the ear: by the same factor in the same time.
struct Glide {
  float from = 0, to = 0;
  Glide(const Json& text, float factor) {
    from = factor * (text.is_array() ? text.at(0) : text).get<float>();
    to = text.is_array() ? factor * text.at(1).get<float>() : from;
  }
  float At(float share) const { return from == to ? from : from * std::pow(to / from, share); }
};

// [attack, decay] or [attack, hold, decay] in seconds; after `decay` a thousandth is left.
struct Envelope {
  float attack, hold = 0, decay;
  Envelope(const Json& fade, float held) : attack(fade.at(0)), decay(fade.back()) {
    hold = held + (fade.size() > 2 ? fade.at(1).get<float>() : 0);
  }
  float At(float time) const {
    if (time < attack) return time / attack;
    return time < attack + hold ? 1 : std::exp(std::log(Silence) * (time - attack - hold) / decay);
  }
  float Length() const { return attack + hold + decay; }
};

// Splits a signal at a frequency; the sharper the filter, the more it rings there.
class Filter {
 public:
  void Tune(float hertz, float sharpness, int rate) {
    m_g = std::tan(Pi * std::min(hertz / float(rate), 0.45f));
    m_k = 1 / sharpness;
    m_a = 1 / (1 + m_g * (m_g + m_k));
  }
  struct Bands {
    float low, band, high;
  };
  Bands Split(float in) {
    const float band = m_a * (m_first + m_g * (in - m_second)), low = m_second + m_g * band;
    m_first = 2 * band - m_first;
    m_second = 2 * low - m_second;
    return {low, m_k * band, in - m_k * band - low};
  }

 private:
  float m_g = 0, m_k = 1, m_a = 1, m_first = 0, m_second = 0;
};

// Added to a wave near its jump, this spreads the jump over the two samples beside it. Else one would hear a second,
// false tone.
float Smooth(float turn, float step) {
  if (turn < step) return -(1 - turn / step) * (1 - turn / step);
  if (turn > 1 - step) return (1 + (turn - 1) / step) * (1 + (turn - 1) / step);
  return 0;
}

enum class Wave { Sine, Triangle, Saw, Square };
Wave WaveOf(const std::string& name) {
  if (name == "saw") return Wave::Saw;
  if (name == "square") return Wave::Square;
  if (name == "triangle") return Wave::Triangle;
  if (name != "sine") throw std::runtime_error("there is no wave '" + name + "'");
  return Wave::Sine;
}

float Oscillate(Wave wave, float turn, float step) {
  switch (wave) {
    case Wave::Saw: return 1 - 2 * turn + Smooth(turn, step);
    case Wave::Square:
      return (turn < 0.5f ? 0.7f : -0.7f) + 0.7f * (Smooth(turn, step) - Smooth(std::fmod(turn + 0.5f, 1.f), step));
    case Wave::Triangle: return 4 * std::abs(std::fmod(turn + 0.75f, 1.f) - 0.5f) - 1;  // begins at 0
    case Wave::Sine: break;
  }
  return std::sin(2 * Pi * turn);
}

// Tones that sound together: strings that play the same note, or what a struck piece of metal rings in. Higher ones are
// softer and end sooner.
class Tones {
 public:
  Tones(const Json& layer, const Take& take)
      : m_rate(take.rate), m_hertz(layer.at("tone"), take.pitch), m_wave(WaveOf(layer.value("wave", "sine"))) {
    // The part of a wave by which each tone begins later than the one before: else their peaks would add up.
    constexpr float Apart = 0.37f;
    for (const float ratio : layer.value("partials", std::vector<float>{1}))
      m_tones.push_back({ratio, Apart * float(m_tones.size())});
    if (!layer.contains("bend")) return;
    m_bendRatio = layer["bend"].at(0);
    m_bend = layer["bend"].at(1);
  }

  float Next(float share, float loudness) {
    const float step = m_hertz.At(share) / float(m_rate);
    m_bendTurn = std::fmod(m_bendTurn + step * m_bendRatio, 1.f);
    const float bent = m_bend == 0 ? 0 : m_bend * loudness * std::sin(2 * Pi * m_bendTurn);
    float sum = 0;
    for (auto& [ratio, turn] : m_tones) {
      turn = std::fmod(turn + step * ratio, 1.f);
      const float fading = ratio > 1.2f ? std::pow(loudness, ratio / 2) / ratio : 1;
      sum += fading * Oscillate(m_wave, turn + bent - std::floor(turn + bent), step * ratio);
    }
    return sum / std::sqrt(float(m_tones.size()));
  }

 private:
  struct Tone {
    float ratio, turn;
  };
  int m_rate;
  Glide m_hertz;
  Wave m_wave;
  std::vector<Tone> m_tones;
  float m_bendRatio = 0, m_bend = 0, m_bendTurn = 0;
};

// What the words "low", "band" and "high" leave of a layer.
class Cuts {
 public:
  Cuts(const Json& layer, float pitch, int rate) : m_sharpness(layer.value("sharp", 0.7f)), m_rate(rate) {
    using Bands = Filter::Bands;
    constexpr std::pair<const char*, float Bands::*> words[] = {
        {"low", &Bands::low}, {"band", &Bands::band}, {"high", &Bands::high}};
    for (const auto& [word, part] : words)
      if (layer.contains(word)) m_cuts.push_back({Glide(layer[word], pitch), part, {}});
  }

  void Tune(float share) {
    for (Cut& cut : m_cuts) cut.filter.Tune(cut.hertz.At(share), m_sharpness, m_rate);
  }
  float Leave(float sample) {
    for (Cut& cut : m_cuts) sample = cut.filter.Split(sample).*cut.part;
    return sample;
  }

 private:
  struct Cut {
    Glide hertz;
    float Filter::Bands::*part;
    Filter filter;
  };
  float m_sharpness;
  int m_rate;
  std::vector<Cut> m_cuts;
};

void AddLayer(const Json& layer, const Take& take, std::size_t start, Random& random, Samples& into) {
  constexpr int TuneEvery = 16;  // samples
  const auto loose = [&] { return 1 + take.looseness * Chance(random); };
  const float gain = layer.value("noise", layer.value("gain", 1.f)) * loose();
  const Envelope envelope(layer.at("fade"), layer.value("held", 0.f));
  const auto count = std::size_t(envelope.Length() * float(take.rate));
  into.resize(std::max(into.size(), start + count));

  std::optional<Tones> tones;
  if (!layer.contains("noise")) tones.emplace(layer, take);
  Cuts cuts(layer, take.pitch * loose(), take.rate);
  for (std::size_t i = 0; i < count; i++) {
    const float share = float(i) / float(count), loudness = envelope.At(float(i) / float(take.rate));
    if (i % TuneEvery == 0) cuts.Tune(share);
    const float sample = tones ? tones->Next(share, loudness) : Chance(random);
    into[start + i] += cuts.Leave(sample) * gain * loudness;
  }
}

// The echo of a room: sixteen delays that feed each other. If these were evenly apart, or equally loud, they would
// chirp.
class Room {
 public:
  Room(const Json& room, int rate) : m_wet(room.at("wet")) {
    const float seconds = room.at("seconds"), wall = room.at("metres").get<float>() / SpeedOfSound;
    Random random;
    for (std::size_t i = 0; i < Ways; ++i) {
      const float delay = wall * (0.35f + 0.07f * (float(2 * i) + Chance(random)));
      m_ways[i].line.resize(std::size_t(delay * float(rate)) + 1);
      m_ways[i].keeps = std::pow(Silence, delay / seconds);
    }
    m_low = 1 - std::exp(-2 * Pi * room.value("low", 4000.f) / float(rate));
  }

  float Wet(float dry) {
    float sum = 0, heard = 0;
    for (Way& way : m_ways) {
      way.dull += (way.line[way.at] - way.dull) * m_low;
      sum += way.dull;
      heard = way.keeps * way.dull - heard;
    }
    for (Way& way : m_ways) {
      way.line[way.at] = dry + way.keeps * (way.dull - sum * 2 / Ways);
      if (++way.at == way.line.size()) way.at = 0;
    }
    return heard * m_wet / 3;  // all delays together are as loud as one of them
  }

 private:
  static constexpr int Ways = 16;
  static constexpr float SpeedOfSound = 343;
  struct Way {
    Samples line;
    std::size_t at = 0;
    float keeps = 0, dull = 0;
  };
  std::array<Way, Ways> m_ways;
  float m_wet, m_low;
};

}  // namespace

Samples PlayLayers(const Json& layers, const Take& take) {
  Random random(take.seed);
  const float hurry = 1 + take.looseness * Chance(random);
  Samples samples;
  for (const Json& layer : layers) {
    const Json at = layer.value("at", Json(0));
    for (const Json& moment : at.is_array() ? at : Json::array({at}))
      AddLayer(layer, take, std::size_t(moment.get<float>() * hurry * float(take.rate)), random, samples);
  }
  return samples;
}

void AddRoom(const Json& text, int rate, Ending ending, Samples& samples) {
  if (text.is_null()) return;
  Room room(text, rate);
  if (ending == Ending::Loops) {
    for (const float sample : samples) room.Wet(sample);  // the room still rings when the loop begins again
  } else {
    samples.resize(samples.size() + std::size_t(text.at("seconds").get<float>() * float(rate)));
  }
  for (float& sample : samples) sample += room.Wet(sample);
}

void Master(float drive, float peak, Samples& samples) {
  float loudest = Silence;
  for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));
  for (float& sample : samples) {
    sample /= loudest;
    if (drive > 0) sample = std::tanh(sample * drive) / std::tanh(drive);
    sample *= peak;
  }
}

}  // namespace make

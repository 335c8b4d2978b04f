#include "content/hear/Impression.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>

#include "engine/audio/Audio.h"

namespace hear {
namespace {

constexpr int Window = 1024, Hop = int(engine::Audio::Rate * Impression::MomentSeconds);
constexpr float Silence = -100;
constexpr std::size_t TenthOfASecond = 10;
using Spectrum = std::vector<std::complex<float>>;

float Decibels(float power) { return std::max(10 * std::log10(power + 1e-12f), Silence); }
float Power(float decibels) { return std::pow(10.f, decibels / 10); }

void Transform(Spectrum& values) {
  const std::size_t half = values.size() / 2;
  if (half == 0) return;
  Spectrum even(half), odd(half);
  for (std::size_t i = 0; i < half; ++i) {
    even[i] = values[2 * i];
    odd[i] = values[2 * i + 1];
  }
  Transform(even), Transform(odd);
  for (std::size_t i = 0; i < half; ++i) {
    const auto turned = std::polar(1.f, -std::numbers::pi_v<float> * float(i) / float(half)) * odd[i];
    values[i] = even[i] + turned;
    values[i + half] = even[i] - turned;
  }
}

// The A-weighting curve: how much of a tone's power the ear takes in.
float Weight(float hertz) {
  const float f = hertz * hertz;
  const float share =
      1.4869e8f * f * f / ((f + 424.36f) * std::sqrt((f + 11599.29f) * (f + 544496.4f)) * (f + 1.4869e8f));
  return 1.585f * share * share;
}

// The pitch's number on the Bark scale.
int PitchOf(float hertz) {
  const float above = hertz / 7500;
  const float bark = 13 * std::atan(0.00076f * hertz) + 3.5f * std::atan(above * above);
  return std::min(int(bark), Impression::Pitches - 1);
}
float HertzOf(int pitch) {
  float hertz = 20;
  while (PitchOf(hertz) < pitch) hertz *= 1.01f;
  return hertz * 1.05f;
}

float Sample(std::span<const float> samples, std::size_t i, Ear ear) {
  if (2 * i + 1 >= samples.size()) return 0;
  const float left = samples[2 * i], right = samples[2 * i + 1];
  return ear == Ear::Left ? left : ear == Ear::Right ? right : (left + right) / 2;
}

}  // namespace

Impression::Impression(std::span<const float> samples, Ear ear) {
  const std::size_t count = samples.size() / 2;
  for (std::size_t i = 0; i < count; ++i) m_peak = std::max(m_peak, std::abs(Sample(samples, i, ear)));
  for (std::size_t start = 0; start < count; start += Hop) {
    Spectrum spectrum(Window);
    for (std::size_t i = 0; i < Window; ++i) {
      const float share = (1 - std::cos(2 * std::numbers::pi_v<float> * float(i) / Window)) / 2;
      spectrum[i] = Sample(samples, start + i, ear) * share;
    }
    Transform(spectrum);
    Moment powers{};
    for (int i = 1; i < Window / 2; ++i) {
      const float hertz = float(i) * engine::Audio::Rate / Window;
      powers[PitchOf(hertz)] += std::norm(spectrum[i]) * Weight(hertz) * 16 / 3 / Window / Window;
    }
    std::ranges::transform(powers, powers.begin(), Decibels);
    m_moments.push_back(powers);
  }
  FindLoudest();
}

float Impression::At(std::size_t moment) const {
  float sum = 0;
  for (const float decibels : m_moments[moment]) sum += Power(decibels);
  return Decibels(sum);
}

void Impression::FindLoudest() {
  constexpr float Below = 20;
  float most = 0;
  for (std::size_t first = 0; first < m_moments.size(); ++first) {
    if (At(first) > At(m_loudest)) m_loudest = first;
    float sum = 0;
    for (std::size_t i = first; i < std::min(first + TenthOfASecond, m_moments.size()); ++i) sum += Power(At(i));
    most = std::max(most, sum / TenthOfASecond);
  }
  m_loudness = Decibels(most);
  while (At(m_begin) < At(m_loudest) - Below) ++m_begin;
}

float Impression::Centre() const {
  float sum = 0, weighed = 0;
  for (std::size_t i = m_begin; i < std::min(m_begin + TenthOfASecond, m_moments.size()); ++i) {
    for (int pitch = 0; pitch < Pitches; ++pitch) {
      const float power = Power(m_moments[i][pitch]);
      sum += power;
      weighed += power * std::log(HertzOf(pitch));
    }
  }
  return std::exp(weighed / sum);
}

float Impression::Attack() const { return float(m_loudest - m_begin) * MomentSeconds; }

float Impression::Length() const {
  constexpr float Below = 30;
  std::size_t last = m_moments.size() - 1;
  while (At(last) < At(m_loudest) - Below) --last;
  return float(last + 1 - m_begin) * MomentSeconds;
}

float Impression::DifferenceTo(const Impression& other) const {
  constexpr std::size_t HalfASecond = 50;
  constexpr float Unheard = -40;  // decibels, compared with the loudest pitch: what is softer can't be heard beside it
  const auto levelOf = [&](const Impression& of, std::size_t moment, int pitch) {
    const std::size_t i = of.m_begin + moment;
    return i < of.m_moments.size() ? std::max(of.m_moments[i][pitch] - of.m_loudness, Unheard) : Unheard;
  };
  float sum = 0;
  int heard = 0;
  for (std::size_t moment = 0; moment < HalfASecond; ++moment) {
    for (int pitch = 0; pitch < Pitches; ++pitch) {
      const float mine = levelOf(*this, moment, pitch), theirs = levelOf(other, moment, pitch);
      if (std::max(mine, theirs) == Unheard) continue;
      sum += std::abs(mine - theirs);
      ++heard;
    }
  }
  return heard ? sum / float(heard) : 0;
}

float Impression::LoudestAt(int pitch) const {
  float most = 0;
  for (std::size_t first = 0; first + TenthOfASecond <= m_moments.size(); ++first) {
    float sum = 0;
    for (std::size_t i = first; i < first + TenthOfASecond; ++i) sum += Power(m_moments[i][pitch]);
    most = std::max(most, sum / TenthOfASecond);
  }
  return Decibels(most);
}

float Impression::StandsOutFrom(const Impression& other) const {
  constexpr float Unheard = -60;
  float most = Silence;
  for (int pitch = 0; pitch < Pitches; ++pitch)
    most = std::max(most, LoudestAt(pitch) - std::max(other.LoudestAt(pitch), Unheard));
  return most;
}

}  // namespace hear

// What an ear makes of a sound, in numbers.
#pragma once
#include <array>
#include <span>
#include <vector>

namespace hear {

enum class Ear { Left, Right, Both };

class Impression {
 public:
  static constexpr int Pitches = 24;  // bands that the ear tells apart: the lowest is 100 Hz wide, the highest 3500 Hz
  static constexpr float MomentSeconds = 0.01f;
  using Moment = std::array<float, Pitches>;  // decibels, as the ear weighs them

  Impression(std::span<const float> samples, Ear ear);  // `samples`: left and right ear in turn

  float Peak() const { return m_peak; }          // the largest sample
  float Loudness() const { return m_loudness; }  // decibels, in the loudest tenth of a second
  float Centre() const;                          // hertz: the mean pitch in the first tenth of a second
  float Attack() const;                          // seconds from where it begins to where it is loudest
  float Length() const;                          // seconds until it is 30 dB softer than at its loudest
  std::span<const Moment> Moments() const { return m_moments; }

  // How many decibels the two sounds differ at each pitch and moment, in the mean of their first half second. Both
  // count as equally loud, since loudness tells how far away a sound is, not what it is.
  float DifferenceTo(const Impression& other) const;
  // How many decibels this sound is louder than the other one, at the pitch where it stands out most. At each pitch the
  // loudest tenth of a second of either sound counts. Below 0 only the other one is heard.
  float StandsOutFrom(const Impression& other) const;

 private:
  float At(std::size_t moment) const;  // decibels
  float LoudestAt(int pitch) const;    // decibels, in a tenth of a second
  void FindLoudest();

  std::vector<Moment> m_moments;
  std::size_t m_begin = 0, m_loudest = 0;
  float m_peak = 0, m_loudness = 0;
};

}  // namespace hear

// What an ear makes of a sound, in numbers.
#pragma once
#include <array>
#include <span>
#include <vector>

namespace hear {

enum class Ear { Left, Right, Both };

class Impression {
 public:
  static constexpr int Pitches = 24;  // bands as wide as the ear tells tones apart: the lowest 100 Hz, the highest 3500
  static constexpr float MomentSeconds = 0.01f;
  using Moment = std::array<float, Pitches>;  // decibels, as the ear weighs them

  Impression(std::span<const float> samples, Ear ear);  // `samples`: left and right ear in turn

  float Peak() const { return m_peak; }          // the largest sample
  float Loudness() const { return m_loudness; }  // decibels, in the loudest tenth of a second
  float Centre() const;                          // hertz, in the loudest tenth of a second
  float Attack() const;                          // seconds from where it begins to where it is loudest
  float Length() const;                          // seconds until it is 30 dB softer than at its loudest
  std::span<const Moment> Moments() const { return m_moments; }

  // Decibels by which a pitch differs from the other sound at the same moment, in the mean of the first half second.
  // Both count as equally loud, since loudness tells how far away a sound is, not what it is.
  float DifferenceTo(const Impression& other) const;
  // Decibels by which the clearest pitch is above the other sound, in the same tenth of a second. Below 0 one hears
  // only the other one.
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

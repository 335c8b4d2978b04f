#include "engine/audio/Mixer.h"

#include <cmath>

#include "engine/core/Engine.h"
#include "engine/core/Log.h"

namespace engine {
namespace {

float Find(const Mixer::Decibels& decibels, std::string_view parameter) {
  const auto found = decibels.find(std::string(parameter));
  return found == decibels.end() ? 0 : found->second;
}

}  // namespace

void Mixer::Set(std::string_view parameter, float decibels) {
  const auto found = parameters.find(std::string(parameter));
  if (found == parameters.end()) return;
  if (!std::isfinite(decibels)) return Log::Error(path + ": " + found->first + " isn't finite");
  found->second = decibels;
}

float Mixer::Share() const {
  const double passed = Clock::RealNow() - m_start;
  return passed >= m_seconds ? 1 : static_cast<float>(passed / m_seconds);
}

float Mixer::Heard(std::string_view parameter) const {
  const float from = Find(m_from, parameter), to = Find(m_to, parameter);
  return Find(parameters, parameter) + from + (to - from) * Share();
}

void Mixer::Blend(const std::vector<Weighted>& snapshotsWithWeights, float seconds) {
  float sum = 0;
  Decibels target;
  for (const auto& [name, weight] : snapshotsWithWeights) {
    const auto snapshot = snapshots.find(name);
    if (snapshot == snapshots.end() || !(weight > 0) || !std::isfinite(weight)) continue;
    sum += weight;
    for (const auto& [parameter, decibels] : snapshot->second) target[parameter] += decibels * weight;
  }
  if (sum == 0) return;
  for (auto& [parameter, decibels] : target) decibels /= sum;

  Decibels now;
  for (const auto& [parameter, decibels] : parameters) now[parameter] = Heard(parameter) - decibels;
  m_from = std::move(now);
  m_to = std::move(target);
  m_start = Clock::RealNow();
  m_seconds = std::isfinite(seconds) ? seconds : 0;
}

static const Registered<Mixer> registered;

}  // namespace engine

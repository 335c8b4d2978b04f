#include "engine/animation/AnimationClip.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"

namespace engine {

void KeyTrack::Add(float time, Vec4 value) {
  const bool longWay = m_kind == Kind::Turn && !m_values.empty() && glm::dot(m_values.back(), value) < 0;
  m_times.push_back(time);
  m_values.push_back(longWay ? -value : value);
}

Vec4 KeyTrack::At(float time) const {
  const std::size_t next = std::ranges::upper_bound(m_times, time) - m_times.begin();
  Vec4 value = m_values[next == 0 ? 0 : next - 1];
  if (next > 0 && next < m_times.size()) {
    float share = (time - m_times[next - 1]) / (m_times[next] - m_times[next - 1]);
    if (!m_straight) share = share * share * (3 - 2 * share);
    value += (m_values[next] - value) * share;
  }
  if (m_kind != Kind::Angles) return value;
  const Quat turn = FromEuler(Vec3(value));
  return {turn.x, turn.y, turn.z, turn.w};
}

namespace {

bool AllFinite(const std::vector<float>& numbers) {
  return std::ranges::all_of(numbers, [](float number) { return std::isfinite(number); });
}

// What is wrong with a channel's keys; null: nothing.
const char* Fault(const AnimationClip::Channel& channel) {
  if (channel.keys.empty()) return "no keys";
  const std::size_t size = channel.keys.front().size();
  const bool isTurn = channel.what == "rotation", isPlace = channel.what == "position" || channel.what == "scale";
  if (size < 2 || size > 5 || (isTurn && size < 4) || (isPlace && size != 4))
    return "keys with a wrong count of numbers";
  float time = channel.keys.front().front();
  for (const std::vector<float>& key : channel.keys) {
    if (key.size() != size) return "keys of different length";
    if (!AllFinite(key)) return "a number that isn't finite";
    if (key.front() < time) return "keys out of order";
    time = key.front();
  }
  return nullptr;
}

Vec4 Numbers(const std::vector<float>& key) {
  Vec4 numbers{0};
  for (std::size_t i = 1; i < key.size(); ++i) numbers[static_cast<int>(i) - 1] = key[i];
  return numbers;
}

// Whether the object turns so far between two keys that the keys must stay angles. As quaternions they would take the
// shorter way round, and a full turn would be none.
bool TurnsFar(const AnimationClip::Channel& channel) {
  for (std::size_t i = 1; i < channel.keys.size(); ++i) {
    const Vec4 way = glm::abs(Numbers(channel.keys[i]) - Numbers(channel.keys[i - 1]));
    if (std::max({way.x, way.y, way.z}) > 120) return true;
  }
  return false;
}

KeyTrack MakeTrack(const AnimationClip::Channel& channel) {
  const bool isTurn = channel.what == "rotation", isEuler = isTurn && channel.keys.front().size() == 4;
  const bool staysAngles = isEuler && TurnsFar(channel);
  KeyTrack track(staysAngles ? KeyTrack::Kind::Angles
                 : isTurn    ? KeyTrack::Kind::Turn
                             : KeyTrack::Kind::Numbers,
                 channel.straight);
  for (const std::vector<float>& key : channel.keys) {
    Vec4 value = Numbers(key);
    if (isEuler && !staysAngles) {
      const Quat turn = FromEuler(Vec3(value));
      value = {turn.x, turn.y, turn.z, turn.w};
    }
    track.Add(key.front(), value);
  }
  return track;
}

}  // namespace

void AnimationClip::OnLoad() {
  if (!AllFinite({length, move.x, move.y, turn}) || length < 0) {
    Log::Error(path + ": length or root motion out of range");
    length = turn = 0;
    move = Vec2(0);
  }
  tracks.clear();
  for (const Channel& channel : channels) {
    const char* fault = Fault(channel);
    if (fault) Log::Error(path + ": channel \"" + channel.object + "\" " + channel.what + ": " + fault);
    tracks.push_back(fault ? KeyTrack(KeyTrack::Kind::Numbers, true) : MakeTrack(channel));
  }
  std::erase_if(calls, [](const Call& call) { return !std::isfinite(call.time); });
  std::ranges::stable_sort(calls, {}, &Call::time);
}

static const Registered<AnimationClip> registered;
static const AssetFormat format("anim", "AnimationClip");

}  // namespace engine

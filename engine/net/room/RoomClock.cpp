#include "engine/net/room/RoomClock.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr std::size_t TripsKept = 10;
constexpr double DriftPerSecond = 0.1;
constexpr double Rounding = 0.01;   // seconds, of clocks that are read once a frame
constexpr double LargestDrift = 1;  // more than that is set right at once

}  // namespace

void RoomClock::Start(double now, double serverTime) {
  m_trips.clear();
  m_now = now;
  m_offset = m_target = serverTime - now;
}

void RoomClock::Step(double now) {
  const double step = (now - m_now) * DriftPerSecond;
  m_now = now;
  const double missing = m_target - m_offset;
  m_offset += std::abs(missing) > LargestDrift ? missing : std::clamp(missing, -step, step);
}

void RoomClock::Heard(double sentAt, double now, double serverTime) {
  const Trip trip{now - sentAt, serverTime - (sentAt + now) / 2};
  // One's own clock has stood still since: a trip is wrong by half its length at most.
  std::erase_if(m_trips, [&](const Trip& before) {
    return std::abs(before.offset - trip.offset) > (before.length + trip.length) / 2 + Rounding;
  });
  m_trips.push_back(trip);
  if (m_trips.size() > TripsKept) m_trips.pop_front();
  m_target = std::ranges::min_element(m_trips, {}, &Trip::length)->offset;
}

int RoomClock::Ping() const {
  return m_trips.empty() ? 0 : static_cast<int>(std::lround(m_trips.back().length * 1000));
}

}  // namespace engine

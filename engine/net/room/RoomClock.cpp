#include "engine/net/room/RoomClock.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr std::size_t TripsKept = 10;
constexpr double DriftPerSecond = 0.1;
constexpr double Rounding = 0.01;   // seconds by which a clock may be wrong, since it is read once a frame
constexpr double LargestDrift = 1;  // seconds; a clock that is farther off is set right at once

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
  // A trip's offset is wrong by half its length at most. If two trips differ by more, this machine's clock has stood
  // still between them, and the earlier one counts no more.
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

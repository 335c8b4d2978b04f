#pragma once
#include <deque>

namespace engine {

// The room service's clock as this client knows it, estimated from the shortest of the last round trips. Small errors
// are mended so smoothly that time doesn't run back.
class RoomClock {
 public:
  void Start(double now, double serverTime);
  void Step(double now);
  void Heard(double sentAt, double now, double serverTime);

  double Time() const { return m_now + m_offset; }
  int Ping() const;

 private:
  struct Trip {
    double length, offset;
  };

  double m_now = 0, m_offset = 0, m_target = 0;
  std::deque<Trip> m_trips;
};

}  // namespace engine

#include "engine/net/room/RoomClock.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(RoomClock, TellsTheServersTimeHoweverLongTheWay) {
  for (double ahead : {100.3, 99.7}) {  // seconds by which the server's clock is ahead
    RoomClock clock;
    clock.Start(0, 100);
    const auto runFor = [&](double end, double start) {
      for (double now = start; now < end; now += 0.1) {
        const double before = clock.Time();
        clock.Heard(now - 0.4, now, now - 0.2 + ahead);
        clock.Step(now);
        EXPECT_GE(clock.Time(), before);
      }
      return clock.Time() - end;
    };
    EXPECT_NEAR(runFor(5, 0), ahead, 0.11);
    EXPECT_EQ(clock.Ping(), 400);
    ahead += 60;  // this machine has slept
    EXPECT_NEAR(runFor(6, 5), ahead, 0.11);
  }
}

}  // namespace
}  // namespace engine

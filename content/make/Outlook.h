// What somebody sees who enters a battle.
#pragma once
#include "content/make/Plan.h"

namespace make {

struct Outlook {
  float heading = 0;    // degrees about the vertical axis
  float nearShare = 0;  // of the picture's width that something nearer than 4 m fills
  float ahead = 0;      // metres to what ends the view

  // One begins with a lane before oneself, not with a wall.
  bool ShowsALane() const { return nearShare <= 0.25f && ahead >= 15; }
};

// Of all that show a lane the one that is nearest to the way out. There is none: that with the farthest view.
Outlook LookOut(const Plan&, engine::Vec3 place, float wayOut);

// Whether people who stand at these two places see each other, or would if each took a step of that length to a side.
bool Sees(const Plan&, engine::Vec3 from, engine::Vec3 to, float step = 0);

}  // namespace make

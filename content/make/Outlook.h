// What somebody sees who enters a battle.
#pragma once
#include "content/make/Plan.h"

namespace make {

struct Outlook {
  float heading = 0;    // degrees about the vertical axis
  float nearShare = 0;  // share of the picture's width that something nearer than 4 m fills
  float ahead = 0;      // metres to what ends the view

  // Whoever begins a life should see a lane, not a wall.
  bool ShowsALane() const { return nearShare <= 0.25f && ahead >= 15; }
};

// Finds the heading nearest to `wayOut` at which one looks into a lane; if there is none, the one at which one sees
// farthest.
Outlook LookOut(const Plan&, engine::Vec3 place, float wayOut);

// Whether people who stand at these two places see each other, or would if each took `step` metres to a side.
bool Sees(const Plan&, engine::Vec3 from, engine::Vec3 to, float step = 0);

}  // namespace make

// Legs of clips that go over the ground.
#pragma once
#include <vector>

#include "content/make/Motion.h"

namespace make {

// The legs in many moments of a clip that begins anew at its end, changed so that each foot stands still while it is down.
// `speed`: metres a second to the right and ahead.
std::vector<Moment> StepsOnGround(const std::vector<Moment>& moments, engine::Vec2 speed,
                                  const std::vector<Bone>& skeleton);

}  // namespace make

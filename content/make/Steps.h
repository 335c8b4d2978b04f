// Keeps the feet of walking people from sliding over the ground.
#pragma once
#include <vector>

#include "content/make/Motion.h"

namespace make {

// The poses of the legs at many moments of a clip that repeats. A foot that is down stays at its place on the ground.
// `speed`: metres a second to the right and ahead.
std::vector<Moment> StepsOnGround(const std::vector<Moment>& moments, engine::Vec2 speed,
                                  const std::vector<Bone>& skeleton);

}  // namespace make

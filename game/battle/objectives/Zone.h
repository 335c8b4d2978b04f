#pragma once
#include "game/battle/Objectives.h"

namespace game {

// Every client counts for itself. Nobody there, also before the battle's scene is.
ZoneCrowd WhoIsWithin(Vec3 center, float radius);

}  // namespace game

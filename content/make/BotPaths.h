// Tells whether a map can be walked, and makes the ways that bots take over it.
#pragma once
#include <string>

#include "content/make/MapMesh.h"

namespace make {

// A mark that nobody can walk to from most spawns is a fault. The paths go to "BotPath/SCENE/path_N".
void MakeBotPaths(const Plan&, const Hull&, const std::string& where, const std::string& scene, Product&);

}  // namespace make

// How a map plays, worked out from its plan: for whoever draws one.
#pragma once
#include "content/make/MapMesh.h"

namespace make {

// One line for each thing that a battle feels: when sides meet, how far one sees, where cover or a way out is missing.
std::vector<std::string> DescribeTactics(const Plan&, const Hull&);

}  // namespace make

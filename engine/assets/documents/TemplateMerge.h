#pragma once
#include "engine/assets/Json.h"

namespace engine {

// Replaces the "template" of an object's document by what stands there, merged with what stands beside it: components by
// type, children by name, null removes. "expanded" then tells where it came from.
void ExpandTemplate(Json& object, const std::string& place);

}  // namespace engine

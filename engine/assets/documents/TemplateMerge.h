#pragma once
#include "engine/assets/Json.h"

namespace engine {

// Replaces the "template" that an object's document names by that template's content, merged with what the document
// says: components by type, children by name, null removes. "expanded" then names the template.
void ExpandTemplate(Json& object, const std::string& place);

}  // namespace engine

#pragma once
#include "engine/assets/Json.h"

namespace engine {

// `object` is the document of an object. If it names a "template", it becomes the template's document, changed by what
// else `object` says. Components are merged by type and children by name; null in place of one removes it. "expanded"
// then names the template.
void ExpandTemplate(Json& object, const std::string& place);

}  // namespace engine

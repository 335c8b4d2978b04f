#pragma once
#include <vector>

#include "engine/ui/Graphic.h"

namespace engine {

// What can't be read or pressed as it should: a text over another one, a part of a button over another's sign, or a sign that
// stands on another's edge. What hides all behind it may lie anywhere.
struct UiOverlap {
  Ref<const Graphic> above, below;
  bool areTexts = false;
};

// Of all that the last frame has drawn.
std::vector<UiOverlap> FindOverlaps();

}  // namespace engine

#pragma once
#include <vector>

#include "engine/ui/Graphic.h"

namespace engine {

// Two things of which one can't be read or pressed as it should: a text lies over another one, a part of a button over
// another's sign, or a sign stands on the edge of another button. What hides all behind it may lie anywhere.
struct UiOverlap {
  Ref<const Graphic> above, below;
  bool areTexts = false;
};

// Looks through all that the last frame has drawn.
std::vector<UiOverlap> FindOverlaps();

}  // namespace engine

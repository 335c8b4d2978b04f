#pragma once
#include <vector>

#include "engine/ui/Graphic.h"

namespace engine {

// Two graphics that shouldn't overlap, but do: a text over another text, a button over a text or icon that isn't its
// own, or a button's text or icon across the edge of another button. A panel that hides all behind it is no fault.
struct UiOverlap {
  Ref<const Graphic> above, below;
  bool areTexts = false;
};

// Looks through all that the last frame has drawn.
std::vector<UiOverlap> FindOverlaps();

}  // namespace engine

#include "game/gui/widgets/AreaOfWords.h"

#include <algorithm>

#include "engine/ui/Text.h"
#include "engine/ui/UiRect.h"

namespace game {

Bounds AreaOfWords(const Text& text) {
  constexpr float AnyWidth = 10'000;
  const auto corners = RectOf(text.Object())->WorldCorners();
  const float width = RectOf(text.Object())->Size().x;
  const float free = width > 0 ? std::max(0.0f, 1 - text.Preferred(AnyWidth).x / width) : 0;
  const float before = free * PartOf(text.alignment).x;
  return {glm::mix(corners[0], corners[3], before), glm::mix(corners[2], corners[1], free - before)};
}

}  // namespace game

#include <algorithm>

#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Overlaps.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiFile.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"

namespace engine {
namespace {

bool IsMasked(const SceneObject& object) {
  for (const SceneObject* above = &object; above; above = above->Parent().Get()) {
    if (above->Find<Mask>()) return true;
  }
  return false;
}

std::string FaultOf(const Text& text) {
  return text.text.empty() || text.Fits() ? "" : "the text doesn't fit: " + text.text;
}

// Reports members that need more room than their group has: one button too many would hang out of a dialog.
std::string FaultOf(const LineGroup& group) {
  constexpr float Rounding = 1;
  const Vec2 size = RectOf(group.Object())->Size(), needed(group.Needs(0).minimum, group.Needs(1).minimum);
  const bool isFolded = size.x < 1 || size.y < 1;
  const bool hasRoom = glm::all(glm::lessThanEqual(needed, size + Rounding));
  if (hasRoom || isFolded || IsMasked(group.Object())) return "";
  const auto inWords = [](Vec2 area) { return std::to_string(int(area.x)) + "x" + std::to_string(int(area.y)); };
  return "is " + inWords(size) + ", but what stands in it needs " + inWords(glm::max(size, needed));
}

std::string FaultOf(const Widget& widget, const UiRect& rect) {
  const Vec2 size = rect.Size();
  if (size.x < 1 || size.y < 1) return "has no size";
  if (IsMasked(rect.Object())) return "";
  const std::array<Vec3, 4> corners = rect.WorldCorners();
  const Rect screen = rect.Object().FindInParents<Canvas>()->PixelRect();
  const bool isOutside = std::ranges::any_of(corners, [&](Vec2 corner) {
    const Vec2 from = corner - screen.min + 1.0f, to = screen.min + screen.size - corner + 1.0f;
    return from.x < 0 || from.y < 0 || to.x < 0 || to.y < 0;
  });
  if (isOutside) return "stands beyond the screen";
  const std::vector<UiHit> hits = PointerModule::Current().HitsAt((corners[0] + corners[2]) * 0.5f);
  const auto own =
      std::ranges::find_if(hits, [&](const UiHit& hit) { return hit.object->IsAtOrBelow(widget.Object()); });
  // A widget that isn't among the hits is hidden for now, not covered.
  const bool isCovered = own != hits.end() && own != hits.begin();
  return isCovered ? "is covered by " + hits[0].object->name : "";
}

}  // namespace

std::vector<UiProblem> CheckLayout(const UiRect& root) {
  std::vector<UiProblem> problems;
  for (const UiOverlap& overlap : FindOverlaps())
    problems.push_back({overlap.above->Object().Path(), 0, "lies over " + overlap.below->Object().Path()});
  auto add = [&](const Component& where, const std::string& fault) {
    if (!fault.empty()) problems.push_back({where.Object().Path(), 0, fault});
  };
  for (const Ref<Text>& text : root.Object().FindAllInChildren<Text>()) add(*text, FaultOf(*text));
  for (const Ref<LineGroup>& group : root.Object().FindAllInChildren<LineGroup>()) add(*group, FaultOf(*group));
  for (const Ref<Widget>& widget : root.Object().FindAllInChildren<Widget>()) {
    if (const UiRect* rect = RectOf(widget->Object())) add(*widget, FaultOf(*widget, *rect));
  }
  return problems;
}

}  // namespace engine

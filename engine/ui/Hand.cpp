#include "engine/ui/Hand.h"

#include "engine/core/Device.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"

namespace engine {
namespace {

// The object whose path ends like this; of several the first active one.
Ref<SceneObject> FindByPath(std::string_view path) {
  const std::string ending = "/" + std::string(path);
  Ref<SceneObject> found;
  for (const Ref<UiRect>& rect : Scenes::FindAll<UiRect>(Which::All)) {
    SceneObject& object = rect->Object();
    if (!("/" + object.Path()).ends_with(ending)) continue;
    if (object.IsActive()) return object;
    found = object;
  }
  return found;
}

std::string ShortPath(const SceneObject& object) {
  const Ref<SceneObject> parent = object.Parent();
  return parent ? parent->name + "/" + object.name : object.name;
}

std::string WhyNotTap(const SceneObject& object) {
  if (!object.IsActive()) return " is not active";
  const Vec2 middle = MiddleOf(object), screen(Device::Current().screenWidth, Device::Current().screenHeight);
  if (!Rect{Vec2(0), screen}.Contains(middle)) return " is off the screen";
  const std::vector<UiHit> hits = PointerModule::Current().HitsAt(middle);
  if (hits.empty()) return " can't be touched";
  const UiHit hit = PointerModule::Current().Choose(0, hits);
  if (!hit.object || !hit.object->IsAtOrBelow(object)) {
    return " is covered by " + (hit.object ? ShortPath(*hit.object) : "nothing that may be touched");
  }
  const Ref<SceneObject> clicker = NearestWith<PointerClick>(hit.object);
  const Ref<Widget> widget = clicker ? clicker->Find<Widget>() : nullptr;
  return (clicker && IsBlocked(*clicker)) || (widget && !widget->interactable) ? " is not interactable" : "";
}

Ref<ScrollView> ListThatHides(const SceneObject& object) {
  for (Ref<SceneObject> above = object.Parent(); above; above = above->Parent()) {
    const auto list = above->Find<ScrollView>();
    if (list && list->IsActiveAndEnabled() && CanTap(*above)) return list;
  }
  return nullptr;
}

}  // namespace

Vec2 MiddleOf(const SceneObject& object) {
  const std::array<Vec3, 4> corners = RectOf(object)->WorldCorners();
  return (corners[0] + corners[2]) * 0.5f;
}

std::string TapOn(std::string_view path) {
  const std::string name(path);
  const Ref<SceneObject> object = FindByPath(path);
  if (!object) return name + " is nowhere";
  if (const std::string obstacle = WhyNotTap(*object); !obstacle.empty()) return name + obstacle;
  Tap(*object);
  return "";
}
bool CanTap(const SceneObject& object) { return WhyNotTap(object).empty(); }
void Tap(const SceneObject& object) { Input::Current().Tap(MiddleOf(object)); }

bool CanScrollTo(const SceneObject& object) { return object.IsActive() && ListThatHides(object); }
void ScrollTo(const SceneObject& object) {
  const Ref<ScrollView> list = ListThatHides(object);
  if (!list) return;
  const Rect area = list->content->Area();
  list->SetPosition((Vec2(list->content->Object().ToLocal(object.Position())) - area.min) / area.size);
}

}  // namespace engine

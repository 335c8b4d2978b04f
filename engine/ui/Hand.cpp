#include "engine/ui/Hand.h"

#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"

namespace engine {
namespace {

// The active one is meant when others have the same name.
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

}  // namespace

std::string TapOn(std::string_view path) {
  const std::string name(path);
  const Ref<SceneObject> object = FindByPath(path);
  if (!object) return name + " is nowhere";
  if (!object->IsActive()) return name + " is not active";
  const std::array<Vec3, 4> corners = RectOf(*object)->WorldCorners();
  const Vec2 middle = (corners[0] + corners[2]) * 0.5f;
  const std::vector<UiHit> hits = PointerModule::Current().HitsAt(middle);
  if (hits.empty()) return name + " can't be touched";
  const UiHit hit = PointerModule::Current().Choose(0, hits);
  if (!hit.object || !hit.object->IsAtOrBelow(*object)) {
    return name + " is covered by " + (hit.object ? ShortPath(*hit.object) : "nothing that may be touched");
  }
  const Ref<SceneObject> clicker = NearestWith<PointerClick>(hit.object);
  const Ref<Widget> widget = clicker ? clicker->Find<Widget>() : nullptr;
  if (widget && !widget->IsInteractable()) return name + " is not interactable";
  Input::Current().Tap(middle);
  return "";
}

}  // namespace engine

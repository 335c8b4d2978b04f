#pragma once
#include <string>
#include <string_view>

#include "engine/core/Math.h"

namespace engine {

class SceneObject;

Vec2 MiddleOf(const SceneObject&);  // on the screen; the object needs a UiRect

// In the next frame a finger taps the middle of the object whose path ends with `path`. Gives "", or why the tap can't
// arrive or would do nothing: "LobbyFooter/battle is covered by SimpleDialog/mainFrame", "... is not interactable" (a
// view that is still opening).
std::string TapOn(std::string_view path);
bool CanTap(const SceneObject&);
void Tap(const SceneObject&);
// Whether the object stands in a list that a finger can scroll: ScrollTo then brings it into sight.
bool CanScrollTo(const SceneObject&);
void ScrollTo(const SceneObject&);

}  // namespace engine

#pragma once
#include <string>
#include <string_view>

#include "engine/core/Math.h"

namespace engine {

class SceneObject;

Vec2 MiddleOf(const SceneObject&);  // on the screen; the object needs a UiRect

// Somebody who taps, for tests, keys and `--until`: from the next frame on a finger taps the middle of an object. The
// last names of its path suffice. Gives "", or why the press can't arrive or would do nothing: "LobbyFooter/battle is
// covered by SimpleDialog/mainFrame", "... is not interactable" (a view that is still opening).
std::string TapOn(std::string_view path);
bool CanTap(const SceneObject&);
void Tap(const SceneObject&);
// Whether it is out of sight in a list that a finger can scroll.
bool CanScrollTo(const SceneObject&);
void ScrollTo(const SceneObject&);

}  // namespace engine

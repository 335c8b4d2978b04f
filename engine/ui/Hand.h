#pragma once
#include <string>
#include <string_view>

#include "engine/core/Math.h"

namespace engine {

class SceneObject;

Vec2 MiddleOf(const SceneObject&);  // on the screen, of what has a UiRect

// A person, for tests, keys and `--until`: taps the middle of an object from the next frame on. The last names of its path
// suffice. Answers "" or why the press can't arrive or would do nothing: "LobbyFooter/battle is covered by
// SimpleDialog/mainFrame", "... is not interactable" (a view that is still opening).
std::string TapOn(std::string_view path);
bool CanTap(const SceneObject&);
void Tap(const SceneObject&);
// It is out of sight in a list that can be touched.
bool CanScrollTo(const SceneObject&);
void ScrollTo(const SceneObject&);

}  // namespace engine

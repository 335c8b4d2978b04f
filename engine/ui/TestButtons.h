#pragma once
#include <set>
#include <string>

#include "engine/ui/Canvas.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Widgets.h"

namespace engine {

// The names of all buttons that one sees and could press now. Tests compare them: whatever opened and closed meanwhile,
// they should be the same.
inline std::set<std::string> ButtonsToPress() {
  const auto isSeen = [](Ref<SceneObject> object) {
    for (; object; object = object->Parent()) {
      const Ref<CanvasGroup> group = object->Find<CanvasGroup>();
      if (group && group->Alpha() == 0) return false;
    }
    return true;
  };
  std::set<std::string> names;
  for (const Ref<Button>& button : Scenes::FindAll<Button>())
    if (isSeen(button->Object()) && CanTap(button->Object())) names.insert(button->Object().name);
  return names;
}

}  // namespace engine

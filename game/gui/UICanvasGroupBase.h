#pragma once
#include "game/foundation/BaseGameObject.h"

namespace engine {
class CanvasGroup;
}

namespace game {

enum class TransitionType { MoveTowards, Lerp };  // at an even pace; fast at first

struct SetVisibleOptions {
  bool affectRaycasts = false;  // hidden, it lets touches through
  bool hideCompletely = false;  // to alpha 0, not to the template's own
};

// A panel that can be seen or not. Stands beside a CanvasGroup.
class UICanvasGroupBase : public BaseGameObject {
 public:
  bool Visible() const;
  bool InTransition() const;
  virtual void SetVisible(bool, SetVisibleOptions = {});  // at once
  // speed: alpha a second. Ends every other routine of this component.
  RoutineHandle CrossFadeAlpha(float to, float speed, float delay = 0, Action finished = {});
  RoutineHandle CrossFadeAlpha(float to, float speed, float delay, TransitionType, Action finished = {});
  Ref<engine::CanvasGroup> Group() const;
};

}  // namespace game

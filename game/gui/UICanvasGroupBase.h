#pragma once
#include "engine/ui/Canvas.h"
#include "game/foundation/BaseGameObject.h"

namespace engine {
class UiRect;
}

namespace game {

enum class TransitionType { MoveTowards, Lerp };  // MoveTowards: at an even pace; Lerp: fast at first

struct SetVisibleOptions {
  bool affectRaycasts = false;  // true: a hidden panel lets touches through
  bool hideCompletely = false;  // true: down to alpha 0, not to the template's m_hideAlpha
};

// A panel that can be shown, hidden and faded.
class UICanvasGroupBase : public BaseGameObject {
 public:
  bool Visible() const;
  bool InTransition() const;
  virtual void SetVisible(bool, SetVisibleOptions = {});  // at once, without fading

  // speed: change of alpha in a second; with Lerp it falls on the way. Stops all other routines of this component.
  RoutineHandle CrossFadeAlpha(float to, float speed, float delay = 0, Action finished = {});
  RoutineHandle CrossFadeAlpha(float to, float speed, float delay, TransitionType, Action finished = {});

  Ref<engine::CanvasGroup> Group() const;  // the one set in the template, else that on this object
  Ref<engine::UiRect> ThisRectTransform() const;

  static void Fields(auto&& field) {
    field(Names<&UICanvasGroupBase::m_hideAlpha>);
    field(Names<&UICanvasGroupBase::m_canvasGroup>, Optional);
  }

 private:
  Routine CrossFadeAlphaCoroutine(float to, float speed, float delay, TransitionType, Action finished);

  float m_hideAlpha = 0;
  mutable Ref<engine::CanvasGroup> m_canvasGroup;
};

}  // namespace game

/*
 * Shows, hides and fades a panel through the alpha of a single canvas group. SetVisible jumps to
 * the final value, while CrossFadeAlpha starts a coroutine that moves the alpha a step each frame.
 * Visible and InTransition read the group's current alpha instead of keeping flags, so they follow
 * both ways of changing it.
 */
#include "game/gui/UICanvasGroupBase.h"

#include <cmath>

#include "engine/core/Engine.h"
#include "engine/ui/UiRect.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

// Lerp comes ever closer to its target without quite getting there, so the fade needs a tolerance
// to end.
bool AlmostEquals(float a, float b) { return std::abs(a - b) <= 0.01f; }

float UpdateValue(float current, float to, float speed, TransitionType type) {
  const float step = Clock::FrameTime() * speed;
  switch (type) {
    case TransitionType::MoveTowards: return MoveTowards(current, to, step);
    case TransitionType::Lerp: return Lerp(current, to, step);
  }
  CinderLog::LogError("Invalid transition type {0}", type);
  return 0;
}

}  // namespace

Ref<engine::CanvasGroup> UICanvasGroupBase::Group() const {
  if (!m_canvasGroup) m_canvasGroup = Object().Find<engine::CanvasGroup>();
  return m_canvasGroup;
}

Ref<engine::UiRect> UICanvasGroupBase::ThisRectTransform() const { return RectOf(Object()); }

bool UICanvasGroupBase::Visible() const { return Object().IsActive() && Group()->Alpha() > m_hideAlpha; }

bool UICanvasGroupBase::InTransition() const { return Visible() && Group()->Alpha() < 1; }

void UICanvasGroupBase::SetVisible(bool visible, SetVisibleOptions options) {
  Group()->SetAlpha(visible ? 1 : options.hideCompletely ? 0 : m_hideAlpha);
  // Without this option the flag keeps its value, so a panel at alpha 0 can go on catching
  // touches.
  if (options.affectRaycasts) Group()->blocksTouches = visible;
}

RoutineHandle UICanvasGroupBase::CrossFadeAlpha(float to, float speed, float delay, Action finished) {
  return CrossFadeAlpha(to, speed, delay, TransitionType::MoveTowards, std::move(finished));
}

RoutineHandle UICanvasGroupBase::CrossFadeAlpha(float to, float speed, float delay, TransitionType type,
                                                Action finished) {
  // Two fades at once would pull the same alpha in different directions.
  StopRoutines();
  return StartRoutine(CrossFadeAlphaCoroutine(to, speed, delay, type, std::move(finished)));
}

Routine UICanvasGroupBase::CrossFadeAlphaCoroutine(float to, float speed, float delay, TransitionType type,
                                                   Action finished) {
  co_await seconds(delay);
  while (!AlmostEquals(Group()->Alpha(), to)) {
    Group()->SetAlpha(UpdateValue(Group()->Alpha(), to, speed, type));
    co_await nextFrame();
  }
  // Closes the last gap of up to 0.01; at 0.995 InTransition would stay true.
  Group()->SetAlpha(to);
  if (finished) finished();
}

static const Registered<UICanvasGroupBase> registered;

}  // namespace game

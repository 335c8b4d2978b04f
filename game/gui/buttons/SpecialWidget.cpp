#include "game/gui/buttons/SpecialWidget.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/render/Pipeline.h"
#include "engine/ui/UiRect.h"

namespace game {
namespace {

constexpr float PhaseSeconds = 0.05f;
// Shrinking around AnimationPivot can also move the widget. If it would move by less than this (canvas units, squared),
// its position stays untouched: a layout may be setting it.
constexpr float LeastMove = 0.001f;

}  // namespace

template <class Kind> void SpecialWidget<Kind>::Lock(bool locked, const Tracked& owner) {
  std::erase(m_locks, owner.Id());
  if (locked) m_locks.push_back(owner.Id());
  this->Enable(m_locks.empty());
}

template <class Kind> void SpecialWidget<Kind>::OnCreate() {
  if (!ScaleTarget) ScaleTarget = RectOf(this->Object());
}

template <class Kind> void SpecialWidget<Kind>::OnStart() {
  if (Rendering::QualityLevel() == 0) EnableAnimation = false;
}

template <class Kind> void SpecialWidget<Kind>::OnDisable() {
  m_animation.Stop();
  if (!std::exchange(m_isGiving, false) || !ScaleTarget) return;
  ScaleTarget->SetAnchoredPosition(PositionFor(*m_rest));
  ScaleTarget->Object().SetLocalScale(*m_rest);
}

template <class Kind> void SpecialWidget<Kind>::OnPointerDown(PointerEvent& pointer) {
  Kind::OnPointerDown(pointer);
  if (!EnableAnimation || !ScaleTarget || !this->IsInteractable()) return;
  if (!m_rest) m_rest = m_restShare * ScaleTarget->Object().LocalScale();
  m_isGiving = true;
  m_animation.Stop();
  m_animation = this->StartRoutine(Press());
}

// Lets the widget grow back, even if it can't be pressed any more.
template <class Kind> void SpecialWidget<Kind>::OnPointerUp(PointerEvent& pointer) {
  Kind::OnPointerUp(pointer);
  if (!m_isGiving) return;
  m_animation.Stop();
  m_animation = this->StartRoutine(Release());
}

template <class Kind> Routine SpecialWidget<Kind>::Press() { co_await Scale(*m_rest, m_pressedShare * *m_rest); }

template <class Kind> Routine SpecialWidget<Kind>::Release() {
  const Vec3 overshoot = m_overshootShare * *m_rest;
  co_await Scale(m_pressedShare * *m_rest, overshoot);
  co_await Scale(overshoot, *m_rest);
  m_isGiving = false;
}

template <class Kind> Routine SpecialWidget<Kind>::Scale(Vec3 from, Vec3 to) {
  const Vec2 start = PositionFor(from), end = PositionFor(to);
  const bool moves = glm::dot(end - start, end - start) >= LeastMove;
  float progress = 0;
  for (float elapsed = 0; progress <= 1; elapsed += Clock::FrameTime()) {
    progress = elapsed / PhaseSeconds;
    const float share = std::min(progress, 1.0f);
    ScaleTarget->Object().SetLocalScale(glm::mix(from, to, share));
    if (moves) ScaleTarget->SetAnchoredPosition(glm::mix(start, end, share));
    co_await nextFrame();
  }
}

template <class Kind> Vec2 SpecialWidget<Kind>::PositionFor(Vec3 scale) const {
  const Vec2 shrinksBy = ScaleTarget->Object().LocalScale() - scale;
  return ScaleTarget->AnchoredPosition() + shrinksBy * ScaleTarget->Size() * (AnimationPivot - ScaleTarget->Pivot());
}

template class SpecialWidget<Button>;
template class SpecialWidget<Toggle>;

}  // namespace game

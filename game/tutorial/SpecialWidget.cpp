#include "game/tutorial/SpecialWidget.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/render/Pipeline.h"
#include "engine/ui/UiRect.h"

namespace game {
namespace {

constexpr float PhaseSeconds = 0.05f;
constexpr float PressedShare = 0.95f, OvershootShare = 1.05f;

}  // namespace

template <class Kind> void SpecialWidget<Kind>::OnDisable() {
  m_animation.Stop();
  if (std::exchange(m_isGiving, false)) SetScale(*m_rest);
}

template <class Kind> void SpecialWidget<Kind>::OnPointerDown(PointerEvent& pointer) {
  Kind::OnPointerDown(pointer);
  if (Rendering::QualityLevel() == 0 || !this->IsInteractable()) return;
  if (!m_rest) m_rest = this->Object().LocalScale();
  m_isGiving = true;
  m_animation.Stop();
  m_animation = this->StartRoutine(Press());
}

// Also when it has ceased to be interactable: it shall not stay small.
template <class Kind> void SpecialWidget<Kind>::OnPointerUp(PointerEvent& pointer) {
  Kind::OnPointerUp(pointer);
  if (!m_isGiving) return;
  m_animation.Stop();
  m_animation = this->StartRoutine(Release());
}

template <class Kind> Routine SpecialWidget<Kind>::Press() { co_await Scale(*m_rest, PressedShare * *m_rest); }

template <class Kind> Routine SpecialWidget<Kind>::Release() {
  co_await Scale(PressedShare * *m_rest, OvershootShare * *m_rest);
  co_await Scale(OvershootShare * *m_rest, *m_rest);
  m_isGiving = false;
}

template <class Kind> Routine SpecialWidget<Kind>::Scale(Vec3 from, Vec3 to) {
  float progress = 0;
  for (float elapsed = 0; progress <= 1; elapsed += Clock::FrameTime()) {
    progress = elapsed / PhaseSeconds;
    SetScale(glm::mix(from, to, std::min(progress, 1.0f)));
    co_await nextFrame();
  }
}

template <class Kind> void SpecialWidget<Kind>::SetScale(Vec3 scale) {
  UiRect& rect = *RectOf(this->Object());
  const Vec2 shrinksBy = this->Object().LocalScale() - scale;
  rect.SetAnchoredPosition(rect.AnchoredPosition() + shrinksBy * rect.Size() * (Vec2(0.5f) - rect.Pivot()));
  this->Object().SetLocalScale(scale);
}

template class SpecialWidget<Button>;
template class SpecialWidget<Toggle>;

}  // namespace game

#include "game/gui/widgets/scrolling/SnapableScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiRect.h"
#include "game/data/settings/Vibration.h"

namespace game {
namespace {

float FixValue(float pixels) { return pixels * 1280 / static_cast<float>(Device::Current().screenWidth); }

}  // namespace

void SnapableScrollViewElement::SetAlpha(float alpha) { Object().Find<engine::CanvasGroup>()->SetAlpha(alpha); }

void SnapableScrollView::UpdateActiveElementCount(int count) {
  m_scrollEnabled = count > 1;
  m_mask->SetSize({m_mask->Size().x, m_cellSize * static_cast<float>(count)});
  m_mask->SetAnchoredPosition({0, count % 2 == 0 ? -m_cellSize / 2 : 0});
}

void SnapableScrollView::OnEnable() {
  m_elements = m_content->Object().FindAllInChildren<SnapableScrollViewElement>(Which::All);
  SetPosition(CalculateIndex(), true);
}

void SnapableScrollView::OnDisable() { m_selected = nullptr; }

int SnapableScrollView::CalculateIndex() const {
  const float height = m_content->Size().y;
  const float place = m_content->AnchoredPosition().y + m_mask->AnchoredPosition().y;
  return static_cast<int>(std::clamp(place, 0.0f, height - m_cellSize / 2) / m_cellSize);
}

void SnapableScrollView::SetPosition(int index, bool forceSetPosition) {
  m_target = (static_cast<float>(index) + 0.5f) * m_cellSize - m_mask->AnchoredPosition().y;
  if (forceSetPosition) m_content->SetAnchoredPosition({0, m_target});
  TrySelect(GetByIndex(index));
}

Ref<SnapableScrollViewElement> SnapableScrollView::GetByIndex(int index) const {
  const auto found =
      std::ranges::find_if(m_elements, [&](const auto& element) { return element && element->Index() == index; });
  return found == m_elements.end() ? nullptr : *found;
}

bool SnapableScrollView::TrySelect(Ref<SnapableScrollViewElement> element) {
  if (element == m_selected) return false;
  m_selected = element;
  if (element) element->OnSelected();
  Selected.Raise(element, m_currentDirection);
  return true;
}

void SnapableScrollView::ForceResellect() {
  m_selected = nullptr;
  SetPosition(CalculateIndex(), true);
}

void SnapableScrollView::OnPointerUp(PointerEvent& pointer) {
  if (!std::exchange(m_wantsToClick, false)) return;
  if (m_clickZone && m_clickZone->Contains(pointer.position)) Clicked.Raise();
}

void SnapableScrollView::OnBeginDrag(PointerEvent& pointer) {
  if (!m_scrollEnabled) return;
  m_wantsToClick = m_isSnapped = false;
  m_speed = FixValue(pointer.delta.y);
  m_currentDirection = ScrollSelectionDirection::None;
}

void SnapableScrollView::OnDrag(PointerEvent& pointer) {
  if (!m_scrollEnabled) return;
  m_movedAt = Clock::RealNow();
  m_speed = FixValue(pointer.delta.y);
  m_target += m_speed;
  m_currentDirection = std::abs(m_speed) < m_minSnapMagnitude ? ScrollSelectionDirection::None
                       : m_speed > 0                          ? ScrollSelectionDirection::Next
                                                              : ScrollSelectionDirection::Previous;
}

void SnapableScrollView::OnEndDrag(PointerEvent&) {
  if (IsResting(m_movedAt)) m_speed = 0;
}

void SnapableScrollView::OnFrame() {
  Coast();
  FadeElements();
  if (m_isSnapped) return;
  if (TrySelect(GetByIndex(CalculateIndex())) && m_vibrate) Vibration::Vibrate(m_vibrateTimeMS);
  UpdateLoop();
  if (IsDragged(Object()) || std::abs(m_speed) >= m_minSnapMagnitude) return;
  if (m_selected) SetPosition(m_selected->Index(), false);
  m_isSnapped = true;
}

void SnapableScrollView::Coast() {
  constexpr float Haste = 10;
  if (!m_isSnapped && !IsDragged(Object())) {
    m_speed = Lerp(m_speed, 0, Clock::FrameTime() * m_deccelerationSpeed);
    m_target += m_speed * Clock::FrameTime() * m_dragSpeed;
  }
  const float now = m_content->AnchoredPosition().y;
  m_content->SetAnchoredPosition({0, Lerp(now, m_target, Clock::RealFrameTime() * Haste)});
}

void SnapableScrollView::FadeElements() {
  constexpr float Reach = 300;
  const float middle = Object().Position().y;
  for (const Ref<SnapableScrollViewElement>& element : m_elements) {
    const float distance = FixValue(std::abs(middle - element->Object().Position().y));
    element->SetAlpha(m_alphaThresholdCurve.At(std::clamp((1 - distance / Reach) * m_alphaModificator, 0.0f, 1.0f)));
  }
}

// Elements that have left on one side come back on the other.
void SnapableScrollView::UpdateLoop() {
  constexpr float Away = 500;  // pixels
  const bool goesUp = m_speed > 0;
  std::vector<Ref<SceneObject>> gone;
  for (SceneObject* child : m_content->Object().Children()) {
    const float above = child->Position().y - Object().Position().y;
    if (goesUp ? above > Away : above < -Away) gone.push_back(*child);
  }
  if (!goesUp) std::ranges::reverse(gone);
  for (const Ref<SceneObject>& child : gone) {
    child->SetSiblingIndex(goesUp ? static_cast<int>(m_content->Object().Children().size()) - 1 : 0);
  }
  MoveContent(static_cast<float>(gone.size()) * (goesUp ? -m_cellSize : m_cellSize));
}

void SnapableScrollView::MoveContent(float by) {
  if (by == 0) return;
  m_target += by;
  m_content->SetAnchoredPosition(m_content->AnchoredPosition() + Vec2(0, by));
}

static const Registered<SnapableScrollView> registered;
static const Registered<SnapableScrollViewElement> registeredElement;

}  // namespace game

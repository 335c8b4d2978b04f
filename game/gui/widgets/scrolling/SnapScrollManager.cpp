#include "game/gui/widgets/scrolling/SnapScrollManager.h"

#include <algorithm>
#include <cmath>

namespace game {

void SnapScrollManager::Init(int countObj) {
  m_diffObj = countObj > 0 ? 1 / static_cast<float>(countObj) : 0;
  m_currentSliderValue = Scroll().Position().x;
}

void SnapScrollManager::SlideScroll(float way) { Turn(way < 0 ? 1 : way > 0 ? -1 : 0); }

void SnapScrollManager::Turn(float pages) {
  m_currentSliderValue = std::clamp(m_currentSliderValue + pages * m_diffObj, 0.0f, 1.0f);
  Scroll().GlideTo({m_currentSliderValue, 0});
}

// Finds out which page is in view: the list may also have been moved without a swipe.
void SnapScrollManager::OnBeginDrag(PointerEvent&) {
  if (m_diffObj > 0) m_currentSliderValue = std::round(Scroll().Position().x / m_diffObj) * m_diffObj;
}

void SnapScrollManager::OnEndDrag(PointerEvent& pointer) { SlideScroll(pointer.position.x - pointer.pressPosition.x); }

// Adds up parts of a wheel's notch, as touchpads and held keys send them, until a whole one turns a page.
void SnapScrollManager::OnPointerScroll(PointerEvent& pointer) {
  m_wheel += pointer.scroll.y;
  const float notches = std::trunc(m_wheel);
  m_wheel -= notches;
  Turn(-notches);  // even by 0 pages: Turn also stops the scroll view's own scrolling
}

static const Registered<SnapScrollManager> registered;

}  // namespace game

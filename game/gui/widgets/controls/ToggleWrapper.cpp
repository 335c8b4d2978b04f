#include "game/gui/widgets/controls/ToggleWrapper.h"

#include "engine/core/Engine.h"
#include "engine/ui/Text.h"

namespace game {

void ToggleWrapper::SetCurrentValue(bool value) {
  if (std::exchange(m_currentValue, value) != value) ValueChanged.Raise(value);
}

void ToggleWrapper::OnCreate() { UpdateView(m_currentValue); }

void ToggleWrapper::OnFrame() {
  constexpr float Speed = 10;  // a tenth of a second from end to end
  const float place = m_slider->Value(), target = m_currentValue;
  if (place != target) UpdateView(MoveTowards(place, target, Speed * Clock::RealFrameTime()));
}

void ToggleWrapper::UpdateView(float place) {
  constexpr float Faint = 0.5f;
  m_slider->SetQuietly(place);
  m_minValueLabel->color.a = Lerp(1, Faint, place);
  m_maxValueLabel->color.a = Lerp(Faint, 1, place);
}

static const Registered<ToggleWrapper> registered;

}  // namespace game

#include "game/gui/widgets/controls/SliderWrapper.h"

#include <cmath>

#include "engine/ui/Text.h"
#include "game/foundation/tools/Format.h"

namespace game {

float SliderWrapper::CurrentValue() const {
  constexpr float Noise = 0.001f;  // 0.7 - 0.1 gives a little less than 0.6, which would be rounded down to 0.5
  return std::floor(m_slider->Value() * 10 + Noise) / 10;
}

float SliderWrapper::Step() const {
  return m_concreteRelativeValue > 0 ? m_concreteRelativeValue : m_slider->Max() * m_relativeValue;
}

void SliderWrapper::OnFrame() {
  const float now = CurrentValue();
  const std::optional<float> before = std::exchange(m_shown, now);
  if (before == now) return;
  if (m_textCurrentValue) m_textCurrentValue->text = ToText(now);
  if (before) onValueChanged.Raise();
}

static const Registered<SliderWrapper> registered;

}  // namespace game

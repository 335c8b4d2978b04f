#pragma once
#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {

// A slider with its value beside it, and a button at each end for a step.
class SliderWrapper : public Component {
 public:
  Event<> onValueChanged;  // the shown value is another one, whoever changed it

  float CurrentValue() const;  // rounded down to one decimal
  void SetSliderValue(float value) { m_slider->Set(value); }
  engine::Slider& Slider() const { return *m_slider; }
  void OnLeftControl() { SetSliderValue(CurrentValue() - Step()); }
  void OnRightControl() { SetSliderValue(CurrentValue() + Step()); }

  void OnFrame() override;

  static void Fields(auto&& field) {
    using T = SliderWrapper;
    field(Names<&T::m_slider, &T::m_concreteRelativeValue, &T::m_relativeValue, &T::onValueChanged, &T::OnLeftControl,
                &T::OnRightControl>);
    field(Names<&T::m_textCurrentValue>, Optional);
  }

 private:
  float Step() const;

  Ref<engine::Slider> m_slider;
  Ref<Text> m_textCurrentValue;
  float m_concreteRelativeValue = 0, m_relativeValue = 0.1f;  // a step; if that is 0, the step as a part of the maximum
  std::optional<float> m_shown;
};

}  // namespace game

#pragma once
#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {

// A slider with its value beside it, and a button at each end for a step.
class SliderWrapper : public Component {
 public:
  Event<> onValueChanged;  // the shown value has changed, by whatever cause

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
  float m_concreteRelativeValue = 0;  // what one press changes; 0: m_relativeValue counts
  float m_relativeValue = 0.1f;       // what one press changes, as a part of the slider's maximum
  std::optional<float> m_shown;
};

}  // namespace game

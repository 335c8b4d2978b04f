#pragma once
#include "engine/ui/Widgets.h"
#include "game/foundation/Game.h"

namespace game {

// A switch between two words, which a tap anywhere on it moves.
class ToggleWrapper : public Component, public PointerClick {
 public:
  Event<bool> ValueChanged;

  bool CurrentValue() const { return m_currentValue; }
  void SetCurrentValue(bool value);
  void SetQuietly(bool value) { m_currentValue = value; }

  void OnCreate() override;
  void OnFrame() override;
  void OnPointerClick(PointerEvent&) override { SetCurrentValue(!m_currentValue); }

  static void Fields(auto&& field) {
    field(Names<&ToggleWrapper::m_slider, &ToggleWrapper::m_minValueLabel, &ToggleWrapper::m_maxValueLabel>);
  }

 private:
  void UpdateView(float place);  // where the switch stands, 0 to 1

  Ref<Slider> m_slider;
  Ref<Text> m_minValueLabel, m_maxValueLabel;
  bool m_currentValue = false;
};

}  // namespace game

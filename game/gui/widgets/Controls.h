#pragma once
#include <string_view>
#include "engine/core/Event.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class Slider;
class Toggle;
}  // namespace engine

namespace game {

// Controls with a little more to them than the engine's.

class ToggleWrapper : public Component {  // a slider with two places
 public:
  Event<bool> ValueChanged;
  bool CurrentValue() const;
  void SetCurrentValue(bool);
};

class SliderWrapper : public Component {  // with its value beside it and a button at each end
 public:
  Event<> onValueChanged;
  float CurrentValue() const;  // one decimal
  void SetSliderValue(float);
  engine::Slider& Slider() const;
};

class ToggleScreenCategory : public Component {  // a tab
 public:
  Event<bool> Changed;
  bool IsOn() const;
  void SetIsOn(bool);
  virtual void OnStateChanged(bool on);  // by whomever

  void OnEnable() override;
  void OnDisable() override;

  static void Fields(auto&& field) { field("toggle", &ToggleScreenCategory::m_toggle); }

 private:
  Ref<engine::Toggle> m_toggle;
};

class ToggleView : public Component {
 public:
  Event<> eActivateToggle;
  engine::Toggle& CurrentToggle() const;
  void ActivateToggle();
  void DeactivateToggle();
  void SetText(std::string_view);
};

}  // namespace game

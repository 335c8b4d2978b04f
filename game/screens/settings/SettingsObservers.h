#pragma once
#include <string>
#include <vector>

#include "engine/ui/Widgets.h"
#include "game/gui/widgets/SettingsValueObserver.h"

namespace game {

class SettingsBoolObserver final : public SettingsValueObserver<bool> {
 public:
  void OnCreate() override;
  static void Fields(auto&& field) { field(Names<&SettingsBoolObserver::m_toggle>); }

 private:
  void UpdateView(const bool& value) override { m_toggle->SetQuietly(value); }
  Ref<Toggle> m_toggle;
};

class SettingsFloatObserver final : public SettingsValueObserver<float> {
 public:
  void OnCreate() override;
  static void Fields(auto&& field) {
    using T = SettingsFloatObserver;
    field(Names<&T::m_slider, &T::m_sliderMinValue, &T::m_sliderMaxValue>);
  }

 private:
  void UpdateView(const float& value) override { m_slider->SetQuietly(value); }
  Ref<Slider> m_slider;
  float m_sliderMinValue = 0, m_sliderMaxValue = 10;
};

// One of several texts, each with a toggle.
class SettingsToggleGroupObserver final : public SettingsValueObserver<std::string> {
 public:
  void OnCreate() override;
  static void Fields(auto&& field) { field(Names<&SettingsToggleGroupObserver::m_toggles>); }

 private:
  struct ToggleStringPair {
    std::string key;
    Ref<Toggle> toggle;
  };
  void UpdateView(const std::string& value) override;
  std::vector<ToggleStringPair> m_toggles;
};

}  // namespace game

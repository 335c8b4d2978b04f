#include "game/screens/settings/SettingsObservers.h"

#include <algorithm>

#include "engine/assets/Record.h"

namespace game {

void SettingsBoolObserver::OnCreate() {
  m_toggle->changed += {this, [this](bool on) { SetValue(on); }};
}

void SettingsFloatObserver::OnCreate() {
  m_slider->SetRange(std::min(m_sliderMinValue, m_sliderMaxValue), m_sliderMaxValue);
  m_slider->changed += {this, [this](float value) { SetValue(value); }};
}

void SettingsToggleGroupObserver::OnCreate() {
  for (const ToggleStringPair& choice : m_toggles) {
    choice.toggle->changed += {this, [this, key = choice.key](bool on) {
                                 if (on) SetValue(key);
                               }};
  }
}

void SettingsToggleGroupObserver::UpdateView(const std::string& value) {
  for (const ToggleStringPair& choice : m_toggles) {
    if (choice.key == value) choice.toggle->SetQuietly(true);
  }
}

static const Registered<SettingsBoolObserver> registeredBool;
static const Registered<SettingsFloatObserver> registeredFloat;
static const Registered<SettingsToggleGroupObserver> registeredGroup;

}  // namespace game

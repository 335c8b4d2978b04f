#pragma once
#include "engine/core/Scene.h"
#include "game/data/settings/SettingValue.h"

namespace game {

// A control that shows a setting and changes it.
template <class T> class SettingsValueObserver : public Component {
 public:
  void Init(SettingValue<T>& setting) {  // which outlives it
    m_setting = &setting;
    UpdateView(setting.Value());
  }

 protected:
  virtual void UpdateView(const T&) = 0;  // shows, and writes nothing
  void SetValue(T value) {
    if (m_setting) m_setting->SetValue(std::move(value));
  }

 private:
  SettingValue<T>* m_setting = nullptr;
};

}  // namespace game

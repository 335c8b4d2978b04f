#pragma once
#include "engine/core/Scene.h"
#include "game/data/settings/SettingValue.h"

namespace game {

// A control that shows a setting and changes it.
template <class T> class SettingsValueObserver : public Component {
 public:
  virtual void Init(SettingValue<T>&);    // an override calls this, then listens to its control
  virtual void UpdateView(const T&) = 0;  // shows, and writes nothing
  void SetValue(T, bool updateView = false);
};

}  // namespace game

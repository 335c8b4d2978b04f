#pragma once
#include <string>

#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace game {

// One setting of the player: a bool, a float or a text. A change is stored at once, then told.
template <class T> class SettingValue {
 public:
  SettingValue(std::string key, T defaultValue, Delegate<> settingsChanged);

  const T& Value() const { return m_value; }
  operator const T&() const { return m_value; }
  void SetValue(T value);  // the same value: nothing

  Event<T> Changed;

 private:
  std::string m_key;
  T m_value;
  Delegate<> m_settingsChanged;  // before the others
};

}  // namespace game

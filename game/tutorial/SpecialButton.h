#pragma once
#include <string>
#include "engine/ui/Widgets.h"
#include "game/gui/Pool.h"

namespace game {

// The game's button: gives under the finger, clicks, can be held, and can be found and locked by name.
class SpecialButton : public Button, public IPoolable {
 public:
  std::string TutorialName;  // change it with SetButtonName
  bool LockOnBatch = true, DesaturateTextOnLock = false;
  bool HandlesLongPress = false, EnableAnimation = true;
  float LongPressTimeout = 1;  // seconds
  Event<> onLongPress;

  void Lock(bool locked, const Tracked& owner);  // enabled once nobody holds it
  void SetButtonName(std::string);
  void AddBeforeClickListner(Delegate<>);
  void RemoveBeforeClickListner(const Delegate<>&);
  void OnSpawn() override;
  void OnUnspawn() override;
};

class SpecialToggle : public Toggle {
 public:
  bool LockOnBatch = true, DesaturateTextOnLock = false, EnableAnimation = true;
  void Lock(bool locked, const Tracked& owner);  // and switches it off
};

}  // namespace game

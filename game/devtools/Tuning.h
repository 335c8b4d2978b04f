#pragma once
#include "game/data/settings/SettingsModel.h"

namespace game {

// Keeps designers' data and living objects at the developer's set of values, from its first use on. Who has saved none
// begins with what designers made.
class Tuning : public Tracked {
 public:
  static Tuning& Current();
  Tuning();
  void Reset();  // back to the designers' values, and forgets what was saved

 private:
  void Apply();
  SettingsData m_designed;
};

}  // namespace game

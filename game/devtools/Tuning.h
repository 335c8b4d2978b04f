#pragma once
#include "game/data/settings/SettingsModel.h"

namespace game {

// Puts the developer's set of values into designers' data and running objects: at the first call of Current(), and
// after each change. A set that was never saved has the designers' values.
class Tuning : public Tracked {
 public:
  static Tuning& Current();
  static bool IsFromTables(std::string_view field);  // whether the designers' online tables set the field now
  Tuning();
  void Save();             // keeps the selected set for the next start, if it differs from the designers' values
  void Reset();            // resets the selected set to the designers' values
  void ResetAll();         // resets each set, and forgets all else that this device has stored
  void Select(int index);  // saves the selected set, and selects another one

 private:
  void Begin();
  void Apply();
  const SettingsData& Designed() const;

  std::vector<SettingsData> m_designed;  // each set as designers made it
};

}  // namespace game

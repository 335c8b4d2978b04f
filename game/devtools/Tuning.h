#pragma once
#include "game/data/settings/SettingsModel.h"

namespace game {

// Keeps designers' data and living objects at the developer's set of values, from its first use on. A developer who has
// saved none begins with what designers made.
class Tuning : public Tracked {
 public:
  static Tuning& Current();
  static bool IsFromTables(std::string_view field);  // whether the designers' online tables decide it now
  Tuning();
  void Save();             // the selected set for the next start, if it differs from the designers' values
  void Reset();            // the selected set, to the designers' values
  void ResetAll();         // each set, and all else that this device has stored
  void Select(int index);  // another set; this one is saved

 private:
  void Begin();
  void Apply();
  const SettingsData& Designed() const;

  std::vector<SettingsData> m_designed;  // each set as designers made it
};

}  // namespace game

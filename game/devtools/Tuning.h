#pragma once
#include "game/data/settings/SettingsModel.h"

namespace game {

// Keeps designers' data and living objects at the developer's set of values, from its first use on. Who has saved none
// begins with what designers made.
class Tuning : public Tracked {
 public:
  static Tuning& Current();
  static bool IsFromTables(
      std::string_view field);  // the designers' online tables decide it, as long as one follows them
  Tuning();
  void Save();             // for the next start, if anything differs from the designers' values
  void Reset();            // back to them
  void ResetAll();         // each set, and all else that this device has stored
  void Select(int index);  // another set; this one is saved

 private:
  void Begin();
  void Apply();
  const SettingsData& Designed() const;

  std::vector<SettingsData> m_designed;  // each set
};

}  // namespace game

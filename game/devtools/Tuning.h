#pragma once
#include "game/data/settings/SettingsModel.h"

namespace game {

// Keeps designers' data and living objects at the developer's set of values, from its first use on. Who has saved none
// begins with what designers made.
class Tuning : public Tracked {
 public:
  static Tuning& Current();
  Tuning();
  void Save();             // for the next start, if anything differs from the designers' values
  void Reset();            // back to them
  void Select(int index);  // another set; this one is saved

 private:
  void Begin();
  void Apply();
  const SettingsData& Designed() const;

  std::vector<SettingsData> m_designed;  // each set
};

}  // namespace game

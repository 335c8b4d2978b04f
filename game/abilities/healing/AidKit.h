#pragma once
#include "game/data/abilities/AbilityContainers.h"

namespace game {

// When an aid kit runs, and what it restores: health, or armor where it is for that.
class AidKit {
 public:
  struct State {  // of whoever has it
    int points = 0, most = 0;
  };
  explicit AidKit(const AidKitContainer& preset) : m_preset(preset) {}

  bool IsActive() const { return m_isActive; }
  bool TryActivate();  // false: one runs, or its time isn't over yet
  int InstantPoints(State) const;
  int TotalRestorationPoints(State) const;
  bool ShouldStartByItself(State) const;
  int Advance(State);  // each frame while it runs: what is due. Ends it
  void Disable() { m_isActive = false; }
  void Reset() { m_isActive = false, m_end = 0; }  // the next one may start at once

 private:
  const AidKitContainer& m_preset;
  bool m_isActive = false;
  double m_end = 0, m_nextTick = 0;  // game time
};

}  // namespace game

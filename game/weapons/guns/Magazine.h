#pragma once
#include "game/foundation/Game.h"

namespace game {

class ServerWeaponContainer;

// The rounds of a gun.
struct Magazine {
  static constexpr int Endless = -1;

  int size = 0;     // rounds in a full clip
  int clip = 0;     // rounds in the gun
  int reserve = 0;  // rounds outside of the clip; may be Endless

  static Magazine Full(const ServerWeaponContainer& weapon);
  bool CanLoad() const { return clip < size && HasReserve(); }
  bool HasReserve() const { return reserve > 0 || reserve == Endless; }
  void Load();
  void Change(int rounds);  // adds rounds to the clip, as far as they fit
};

}  // namespace game

#include "game/battle/objectives/Influence.h"

#include <algorithm>

namespace game {

void Influence::Affect(game::Team aloneInZone, bool hasOwner, const ControlPointContainer& rules, float seconds) {
  const bool isTheirs = team == aloneInZone || team == game::Team::none;
  float change = 0;  // per second
  if (aloneInZone != game::Team::none) {
    if (isTheirs) team = aloneInZone;
    change = isTheirs ? 1 / rules.captureTime : -1 / rules.recaptureTime;
  } else if (value > 0 && value < 1) {
    change = hasOwner ? 1 / rules.RecaptureTimeKoefMul() : -1 / rules.CaptureTimeKoefMul();
  }
  value = std::clamp(value + change * seconds, 0.0f, 1.0f);
  if (value == 0) team = aloneInZone;
}

}  // namespace game

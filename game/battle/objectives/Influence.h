#pragma once
#include "game/data/ModeContainers.h"
#include "game/meta/PlayerModel.h"

namespace game {

// How far a team has come with taking a point.
struct Influence {
  game::Team team = game::Team::none;  // whose progress the value is
  float value = 0;                     // 0 to 1

  // A team alone in the zone works for itself; nobody there: it falls back to how it was. Not while both are there.
  void Affect(game::Team aloneInZone, bool hasOwner, const ControlPointContainer& rules, float seconds);
};

}  // namespace game

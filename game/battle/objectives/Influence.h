#pragma once
#include "game/data/ModeContainers.h"
#include "game/meta/PlayerModel.h"

namespace game {

// How far a team has come with taking a point.
struct Influence {
  game::Team team = game::Team::none;  // the team whose progress `value` is
  float value = 0;                     // 0 to 1

  // A team that is alone in the zone raises its own influence, after it has lowered that of the other team. In an empty
  // zone the owner wins the point back; without an owner the progress shrinks. Not called while both teams are there.
  void Affect(game::Team aloneInZone, bool hasOwner, const ControlPointContainer& rules, float seconds);
};

}  // namespace game

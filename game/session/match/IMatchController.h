#pragma once
#include "game/session/match/BattleMatchMaker.h"

namespace game {

struct IMatchController {
  virtual ~IMatchController() = default;
  virtual BattleMatchMaker& Battle() = 0;
};

}  // namespace game

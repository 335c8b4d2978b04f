#pragma once
#include "game/foundation/TheGame.h"
#include "game/session/match/BattleMatchMaker.h"

namespace game {

struct IMatchController {
  virtual ~IMatchController() = default;
  virtual BattleMatchMaker& Battle() = 0;
};
inline BattleMatchMaker& Matches() { return TheGame::ioc().getClass<IMatchController>()->Battle(); }

}  // namespace game

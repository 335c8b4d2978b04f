#pragma once
#include "game/foundation/TheGame.h"
#include "game/session/match/BattleMatchMaker.h"

namespace game {

struct IMatchController {
  virtual ~IMatchController() = default;
  virtual BattleMatchMaker& Battle() = 0;
};
struct BattleMatchMakerCreated {  // raised for each new IMatchController: a full reset makes another one
  IMatchController& matches;
};
inline BattleMatchMaker& Matches() { return TheGame::ioc().getClass<IMatchController>()->Battle(); }

}  // namespace game

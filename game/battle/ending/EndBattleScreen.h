#pragma once
#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace game {

struct BattleFinished;

// Tells the server how the battle has ended, and shows it.
class EndBattlePresenter : public Tracked {
 public:
  EndBattlePresenter();

 private:
  void OnBattleFinished(const BattleFinished& battle);
};

}  // namespace game

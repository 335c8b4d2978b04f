#pragma once
#include "game/foundation/Game.h"

namespace game {

// The steps a new player has done. The profile keeps the number.
enum class TutorialStepNames {
  CharacterEditStep = 1,
  Battle1StartStep,
  Battle1FinishStep,
  Battle2StartStep,
  Battle2FinishStep,
  Battle3StartStep,
  Battle3FinishStep,
  Battle4StartStep  // the last step
};

struct ITutorialManager {
  virtual ~ITutorialManager() = default;
  virtual bool TryIncreaseTutorialStep() = 0;  // asks the server; false: nothing left to do
};

}  // namespace game

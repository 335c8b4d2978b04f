#pragma once
#include "game/foundation/Game.h"

namespace game {

// The steps of the tutorial. The profile keeps the number of the last one that the player has done.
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
  virtual bool TryIncreaseTutorialStep() = 0;  // asks the server for the next step; false: all are done
};

}  // namespace game

#pragma once
#include "game/gui/GuiController.h"

namespace game {

struct CurrentMatchInfo;

// Shows the match one waits for.
class MatchPendingInfoBase : public GuiController {
 public:
  virtual void UpdateInfo(const CurrentMatchInfo&) = 0;
};

}  // namespace game

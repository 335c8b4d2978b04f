#pragma once
#include "game/battle/modes/ModeController.h"

namespace game {

// Blue wins with the wagon at the end of its track, red once blue can't bring it there any more. The score is 1 : 0.
class WagonCaptureController final : public ModeController {
 public:
  using ModeController::ModeController;
  float RespawnTime(Team team) const override;
  void Update(IBattleSceneController& scene) override;
  void TimeIsUp() override;

 private:
  Team m_winner = Team::none;
};

}  // namespace game

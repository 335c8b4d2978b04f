#pragma once
#include "game/battle/modes/ModeController.h"

namespace game {

// A team's score is what its players carry. Who leads with enough of it wins once the timer has run down.
class CACController final : public ModeController {
 public:
  CACController(const GameModeParameters& parameters, const CACMatchModeData& data)
      : ModeController(parameters), m_seconds(static_cast<float>(data.timer)) {}
  void Update(IBattleSceneController& scene) override;

 private:
  Team FindLead(const IBattleSceneController& scene) const;

  const float m_seconds;
  std::optional<Team> m_lead;  // none: not looked yet, as a new master
};

}  // namespace game

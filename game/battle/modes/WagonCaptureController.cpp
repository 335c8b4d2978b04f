#include "game/battle/modes/ModeController.h"
#include "game/battle/objectives/OvertimeController.h"
#include "game/battle/objectives/WagonController.h"
#include "game/foundation/ControllersManager.h"

namespace game {
namespace {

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
const RulesOf<WagonCaptureController> registered{GameModeType::TeamWagonCapture};

float WagonCaptureController::RespawnTime(Team team) const {
  const auto overtime = FindController<IOvertimeController>();
  if (!overtime || !overtime->IsOvertime()) return ModeController::RespawnTime(team);
  return team == Team::blue ? Parameters().OvertimeBlueRespawn : Parameters().OvertimeRedRespawn;
}

void WagonCaptureController::Update(IBattleSceneController& scene) {
  const auto wagon = FindController<WagonController>();
  const auto overtime = FindController<OvertimeController>();
  if (wagon && wagon->HasArrived()) {
    m_winner = Team::blue;
  } else if (overtime && overtime->OvertimeWasUped()) {
    m_winner = Team::red;
  }
  if (m_winner == Team::none) return;
  for (const Team team : {Team::red, Team::blue}) scene.SetTeamScore(team, team == m_winner ? 1 : 0);
  EndBattle();
}

// Who stands at the wagon in that moment may go on.
void WagonCaptureController::TimeIsUp() {
  const auto wagon = FindController<WagonController>();
  const auto overtime = FindController<OvertimeController>();
  if (overtime && overtime->IsOvertime()) return;
  if (wagon && overtime && wagon->Contact().blue > 0) return overtime->StartOvertime();
  m_winner = Team::red;
}

}  // namespace
}  // namespace game

#include <optional>

#include "engine/net/NetObject.h"
#include "game/battle/Objectives.h"
#include "game/battle/modes/ModeController.h"
#include "game/foundation/ControllersManager.h"

namespace game {
namespace {

// A team's score is the number of pickups that its players carry. The timer runs while a team leads with at least
// MaxScore. If that team still leads once the timer has run down, it wins.
class CACController final : public ModeController {
 public:
  using ModeController::ModeController;

  void Update(IBattleSceneController& scene) override {
    const auto stuff = FindController<IStuffManager>();
    if (!stuff) return;
    int red = 0, blue = 0;
    for (const Ref<PlayerModel>& player : scene.AllPlayerModels()) {
      if (player->IsPlayer) (player->Team == Team::red ? red : blue) += stuff->CountOf(player->PhotonView->Owner());
    }
    if (scene.TeamScore(Team::red) != red) scene.SetTeamScore(Team::red, red);
    if (scene.TeamScore(Team::blue) != blue) scene.SetTeamScore(Team::blue, blue);

    const Team lead = FindLead(scene);
    if (m_lead == lead) return;
    const bool hadLead = m_lead.value_or(Team::none) != Team::none;
    if (hadLead || lead == Team::none) ResetedTimer.Raise();
    if (lead != Team::none) StartedTimer.Raise(static_cast<float>(Parameters().Timer));
    m_lead = lead;
  }

 private:
  Team FindLead(const IBattleSceneController& scene) const {
    const int red = scene.TeamScore(Team::red), blue = scene.TeamScore(Team::blue);
    if (std::max(red, blue) < Parameters().MaxScore || red == blue) return Team::none;
    return red > blue ? Team::red : Team::blue;
  }

  std::optional<Team> m_lead;  // who led in the last frame; empty: this client has just become the master
};
const RulesOf<CACController> registered{GameModeType::TeamCAC};

}  // namespace
}  // namespace game

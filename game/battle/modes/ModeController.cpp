#include "game/battle/modes/ModeController.h"

#include <algorithm>
#include <map>

#include "game/battle/score/IPointsController.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

std::map<GameModeType, AnyRules::Maker>& AllRules() {
  static std::map<GameModeType, AnyRules::Maker> all;
  return all;
}

struct DeathMatchController final : ModeController {
  using ModeController::ModeController;
  void Update(IBattleSceneController& scene) override {
    const std::vector<Ref<StatPlayer>> stats = scene.PlayersStats();
    if (!stats.empty() && stats.front()->points >= Parameters().MaxScore) EndBattle();
  }
};
const RulesOf<DeathMatchController> alone{GameModeType::Deathmatch};

struct TeamDeathmatchController final : ModeController {
  using ModeController::ModeController;
  void Update(IBattleSceneController& scene) override {
    if (std::max(scene.TeamScore(Team::red), scene.TeamScore(Team::blue)) >= Parameters().MaxScore) EndBattle();
  }
};
const RulesOf<TeamDeathmatchController> teams{GameModeType::TeamDeathmatch};
const RulesOf<TeamDeathmatchController> points{GameModeType::TeamDeathmatchTakePoint};

struct TestMatchController final : ModeController {
  using ModeController::ModeController;
  void Update(IBattleSceneController&) override {}
};
const RulesOf<TestMatchController> test{GameModeType::Test}, art{GameModeType::Art}, paths{GameModeType::BuildingPath};

}  // namespace

AnyRules::AnyRules(GameModeType mode, Maker maker) { AllRules()[mode] = maker; }

std::unique_ptr<ModeController> ModeController::Create(GameModeType mode, const GameModeParameters& parameters) {
  const auto rules = AllRules().find(mode);
  if (rules != AllRules().end()) return rules->second(parameters);
  CinderLog::LogError("There are no rules for {0}: its battle only lasts its time", EnumName(mode));
  return std::make_unique<TestMatchController>(parameters);
}

}  // namespace game

#include "game/battle/modes/ModeController.h"

#include <limits>

#include "game/battle/modes/CACController.h"
#include "game/battle/modes/WagonCaptureController.h"
#include "game/battle/score/IPointsController.h"
#include "game/data/settings/SettingsModel.h"

namespace game {
namespace {

class DeathMatchController final : public ModeController {
 public:
  using ModeController::ModeController;
  void Update(IBattleSceneController& scene) override {
    const std::vector<Ref<StatPlayer>> stats = scene.PlayersStats();
    if (!stats.empty() && stats.front()->points >= Parameters().MaxScore) EndBattle();
  }
};

class TeamDeathmatchController final : public ModeController {
 public:
  using ModeController::ModeController;
  void Update(IBattleSceneController& scene) override {
    if (std::max(scene.TeamScore(Team::red), scene.TeamScore(Team::blue)) >= Parameters().MaxScore) EndBattle();
  }
};

class TestMatchController final : public ModeController {
 public:
  using ModeController::ModeController;
  void Update(IBattleSceneController&) override {}
};

bool IsSent(const GameModeParameters& parameters) { return parameters.MatchDuration > 0; }

GameModeParameters Designed(const ModeData& data) {
  constexpr int Endless = std::numeric_limits<int>::max();
  const bool isTest = data.ModeBattle() == GameModeType::Test;
  const auto* payload = dynamic_cast<const WagonCaptureModeData*>(&data);
  return {.MatchDuration = isTest ? Endless : SettingsModel::Instance().CurrentConfig().MatchDuration,
          .MaxScore = isTest ? Endless : data.maxScore,
          .BlueRespawnTime = static_cast<float>(data.blueRespawnTime),
          .RedRespawnTime = static_cast<float>(data.redRespawnTime),
          .MinPlayersCount = data.minPlayersCount,
          .ClosingTime = data.roomClosingTime,
          .OvertimeBlueRespawn = static_cast<float>(payload ? payload->overtimeBlueRespawn : 0),
          .OvertimeRedRespawn = static_cast<float>(payload ? payload->overtimeRedRespawn : 0)};
}

}  // namespace

std::unique_ptr<ModeController> ModeController::Create(const ModeData& data,
                                                       const std::optional<MatchStartData>& match) {
  const bool isServers = data.useServerSettings && match && IsSent(match->Configuration.Parameters);
  const GameModeParameters parameters = isServers ? match->Configuration.Parameters : Designed(data);
  switch (data.ModeBattle()) {
    case GameModeType::Deathmatch: return std::make_unique<DeathMatchController>(parameters);
    case GameModeType::Test: return std::make_unique<TestMatchController>(parameters);
    case GameModeType::TeamCAC:
      return std::make_unique<CACController>(parameters, dynamic_cast<const CACMatchModeData&>(data));
    case GameModeType::TeamWagonCapture: return std::make_unique<WagonCaptureController>(parameters);
    default: return std::make_unique<TeamDeathmatchController>(parameters);
  }
}

}  // namespace game

#pragma once
#include <memory>

#include "engine/core/Event.h"
#include "game/battle/IBattleSceneController.h"
#include "game/data/ModeData.h"

namespace game {

// The rules of one mode in one battle. Every client has them; the master's decide.
class ModeController : public Tracked {
 public:
  static std::unique_ptr<ModeController> Create(GameModeType, const GameModeParameters&);

  explicit ModeController(const GameModeParameters& parameters) : m_parameters(parameters) {}
  const GameModeParameters& Parameters() const { return m_parameters; }
  virtual float RespawnTime(Team team) const {
    return team == Team::blue ? m_parameters.BlueRespawnTime : m_parameters.RedRespawnTime;
  }

  // For the master, while the battle runs. The battle ends in the frame after the one that has decided it: what the
  // last kill was worth is still to be counted.
  virtual void Update(IBattleSceneController&) = 0;  // each frame
  virtual void TimeIsUp() { EndBattle(); }           // each frame from then on
  bool MatchFinished() const { return m_isMatchFinished; }

  Event<float> StartedTimer;  // the battle ends sooner, in so many seconds, unless the timer is reset
  Event<> ResetedTimer;       // it ends at its usual time after all

 protected:
  void EndBattle() { m_isMatchFinished = true; }

 private:
  GameModeParameters m_parameters;
  bool m_isMatchFinished = false;
};

// Makes rules known; the last line of their .cpp:
//   static const RulesOf<CACController> registered{GameModeType::TeamCAC};
struct AnyRules {
  using Maker = std::unique_ptr<ModeController> (*)(const GameModeParameters&);
  AnyRules(GameModeType, Maker);
};
template <class Rules> struct RulesOf : AnyRules {
  explicit RulesOf(GameModeType mode)
      : AnyRules(mode, [](const GameModeParameters& parameters) -> std::unique_ptr<ModeController> {
          return std::make_unique<Rules>(parameters);
        }) {}
};

}  // namespace game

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

  // The master calls these while the battle runs, and ends it for everybody as soon as MatchFinished returns true.
  virtual void Update(IBattleSceneController&) = 0;  // called in each frame
  virtual void TimeIsUp() { EndBattle(); }           // called in each frame once the time is up
  bool MatchFinished() const { return m_isMatchFinished; }

  Event<float> StartedTimer;  // seconds after which the battle ends early, unless the timer is reset
  Event<> ResetedTimer;       // the battle ends at its usual time after all

 protected:
  void EndBattle() { m_isMatchFinished = true; }

 private:
  GameModeParameters m_parameters;
  bool m_isMatchFinished = false;
};

// Makes the rules of a mode known, by a line at the end of their .cpp:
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

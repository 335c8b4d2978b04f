#pragma once
#include "engine/animation/AimSolver.h"
#include "game/foundation/Game.h"

namespace game {

// Fades the aim of the solver on the same object out and in, since some clips need the whole body.
class AimIKController final : public Component {
 public:
  using Needs = Beside<AimSolver>;

  float Weight() const { return Solver().weight; }
  void SetWeight(float weight);
  void EnableWeight() { Fade(1, m_fadeTime); }
  void DisableWeight() { Fade(0, m_fadeTime); }
  void Fade(float target, float speed);  // speed: change of the weight in a second

  static void Fields(auto&& field) {
    using T = AimIKController;
    field(Names<&T::m_fadeTime, &T::m_weightOverride, &T::EnableWeight, &T::DisableWeight>);
  }

 private:
  AimSolver& Solver() const { return *Object().Find<AimSolver>(); }
  Routine FadeTo(float target, float speed);

  float m_fadeTime = 0.1f;     // despite its name a speed, as Fade takes it
  float m_weightOverride = 1;  // the solver's weight while the aim is fully on
  RoutineHandle m_fade;
};

}  // namespace game

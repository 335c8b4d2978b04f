/*
 * Hooks one handler into the engine's Animate phase and raises three events from it in a fixed
 * order, so that aim solvers come after the frame's animators and clip players.
 */
#include "engine/animation/AnimationPhase.h"

#include "engine/core/Engine.h"

namespace engine {
namespace {

struct Lists {
  Event<> animators, clipPlayers, aimSolvers;

  Lists() {
    Engine::Current().At(Phase::Animate) += [this] {
      animators.Raise();
      clipPlayers.Raise();
      aimSolvers.Raise();
    };
  }
};

Global<Lists> lists;

}  // namespace

Event<>& AnimationPhase::Animators() { return lists->animators; }
Event<>& AnimationPhase::ClipPlayers() { return lists->clipPlayers; }
Event<>& AnimationPhase::AimSolvers() { return lists->aimSolvers; }

}  // namespace engine

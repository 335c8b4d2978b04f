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

Global<Lists> s_lists;

}  // namespace

Event<>& AnimationPhase::Animators() { return s_lists->animators; }
Event<>& AnimationPhase::ClipPlayers() { return s_lists->clipPlayers; }
Event<>& AnimationPhase::AimSolvers() { return s_lists->aimSolvers; }

}  // namespace engine

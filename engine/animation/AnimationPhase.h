#pragma once
#include "engine/core/Event.h"

namespace engine {

// Who is called in the frame's Animate phase: all animators, then clip players, then aim solvers, each in the order in
// which they were enabled.
struct AnimationPhase {
  static Event<>& Animators();
  static Event<>& ClipPlayers();
  static Event<>& AimSolvers();
};

}  // namespace engine

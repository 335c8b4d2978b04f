#pragma once
#include <functional>
#include <utility>
#include "engine/core/Engine.h"
#include "engine/core/Routine.h"
#include "game/foundation/Game.h"

namespace game {

// Runs the action on the main thread as a frame begins, in the order of the calls. Any thread may call it.
struct OnMainThread {
  static void Call(std::function<void()> action) { Engine::Post(std::move(action)); }
};

// Runs routines for callers that aren't components. A change of the scene doesn't end them.
struct CoroutineExtention {
  static void Init();  // start-up hook, after the first scene
  static RoutineHandle Run(Routine);
};

}  // namespace game

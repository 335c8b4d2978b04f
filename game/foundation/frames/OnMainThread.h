#pragma once
#include <functional>
#include <utility>
#include "engine/core/Engine.h"
#include "engine/core/Routine.h"
#include "game/foundation/Game.h"

namespace game {

// For other threads: runs the action on the main thread, in the order of the calls.
struct OnMainThread {
  static void Call(std::function<void()> action) { Engine::Post(std::move(action)); }
};

// For whoever isn't a component: a routine that no scene change ends.
struct CoroutineExtention {
  static void Init();  // start-up hook, after the first scene
  static RoutineHandle Run(Routine);
};

}  // namespace game

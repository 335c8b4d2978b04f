#pragma once
#include "game/foundation/tools/TaskQueue.h"

namespace game {

// Drops everything that came from a server, so that the game can start again. Finishes inside Start.
class ExecuteOnResetTask final : public ITask<ExecuteOnResetTask> {
 public:
  void Start() override;
};

}  // namespace game

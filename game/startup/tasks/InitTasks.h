#pragma once
#include "game/startup/ILoadingTask.h"

namespace game {

// The first tasks of the start. They finish inside Start.

struct InitConfigTask final : ILoadingTask {
  InitConfigTask() : ILoadingTask(1, "CON") {}
  void Start() override;
};

// The player's language and the texts that came with the game.
struct InitLocalesTask final : ILoadingTask {
  InitLocalesTask() : ILoadingTask(1, "ILT") {}
  void Start() override;
};

struct InitNetworkTask final : ILoadingTask {
  InitNetworkTask() : ILoadingTask(0, "INT") {}
  void Start() override;
};

// Tells of the session once analytics has started, which is after the sign-in.
struct InitStatisticsTask final : ILoadingTask {
  InitStatisticsTask() : ILoadingTask(0, "") {}
  void Start() override;
  void Stop() override;
  float Progress() const override { return 0; }
};

}  // namespace game

#pragma once
#include "game/startup/ILoadingTask.h"
#include "game/startup/web/HttpRequest.h"

namespace game {

// The first tasks of the start. All but LoadLocaleTask finish inside Start.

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

// Reports the session as soon as analytics runs, which is after the sign-in.
struct InitStatisticsTask final : ILoadingTask {
  InitStatisticsTask() : ILoadingTask(0, "") {}
  void Start() override;
  void Stop() override;
  float Progress() const override { return 0; }
};

// The current texts from the server, over those that came with the game.
class LoadLocaleTask final : public ILoadingTask {
 public:
  LoadLocaleTask();
  void Start() override { m_request.Start(); }
  void Stop() override { m_request.Stop(); }

 private:
  void OnLoaded(HttpRequest& request);

  HttpRequest m_request{UrlType::Locale};
};

// Drops everything that came from a server, so that the game can start again. Finishes inside Start.
class ExecuteOnResetTask final : public ITask<ExecuteOnResetTask> {
 public:
  void Start() override;
};

}  // namespace game

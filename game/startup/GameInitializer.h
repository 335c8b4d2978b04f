/*
 * Holds one start of the game at a time, with all that belongs to it in a Run that lives only
 * until the start ends.
 */
#pragma once
#include <memory>
#include <vector>

#include "game/startup/IGameInitializer.h"
#include "game/startup/ILoadingTask.h"

namespace game {

class GameInitializer final : public Tracked, public IGameInitializer {
 public:
  ~GameInitializer() override { StopQueue(); }
  void StartInit() override;
  void StopQueue() override;
  float LoadingProgress() const override;
  std::string LoadingText() const override { return m_run ? m_run->queue.LoadingText() : ""; }

 private:
  // The queue refers to the tasks, so it is declared after them and destroyed first.
  struct Run {
    std::vector<std::unique_ptr<ILoadingTask>> tasks;
    LoadingQueue queue{1, TaskQueueMode::StopOnError};
  };
  void OnQueueComplete(ILoadingTask*);
  void OnQueueError(ILoadingTask& task);

  std::unique_ptr<Run> m_run;  // null: no start is under way
  // Tells a finished start from one that never ran, as m_run is null in both cases.
  bool m_isLoadingComplete = false;
};

}  // namespace game

/*
 * Runs the start-up tasks in order and reports how they ended. StartInit throws away a run that is
 * still going, builds a new one and starts its queue; the queue then calls back on completion or
 * on the first error, and both ways free the run and raise OnInitEnd. Stopping raises nothing.
 */
#include "game/startup/GameInitializer.h"

#include <algorithm>

#include "engine/assets/Record.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/log/CinderLog.h"
#include "game/meta/server/ErrorData.h"
#include "game/services/StatisticSystem.h"
#include "game/session/IClientStatusController.h"
#include "game/startup/tasks/InitTasks.h"
#include "game/startup/tasks/LoadBundlesTask.h"

namespace game {
namespace {

using Tasks = std::vector<std::unique_ptr<ILoadingTask>>;

// The bundles task keeps references to both manifest tasks. Moving the pointers leaves the tasks
// where they are, so the references hold as long as the whole list lives. The manifests must also
// come before the bundles task, which uses what they load.
Tasks StartTasks() {
  auto remoteManifest = std::make_unique<LoadBundleManifiestRemote>();
  auto localManifest = std::make_unique<LoadBundleManifiestStreamingAssets>();
  auto bundles = std::make_unique<LoadBundlesTask>(*remoteManifest, *localManifest);
  Tasks tasks;
  tasks.push_back(std::make_unique<InitConfigTask>());
  tasks.push_back(std::make_unique<InitLocalesTask>());
  tasks.push_back(std::make_unique<InitNetworkTask>());
  tasks.push_back(std::make_unique<InitStatisticsTask>());
  tasks.push_back(std::make_unique<LoadLocaleTask>());
  tasks.push_back(std::move(remoteManifest));
  tasks.push_back(std::move(localManifest));
  tasks.push_back(std::move(bundles));
  return tasks;
}

}  // namespace

void GameInitializer::StartInit() {
  StopQueue();
  // Either service may be missing, and the start goes on without it.
  if (const auto errors = TheGame::ioc().getClass<IErrorListener>()) errors->init();
  if (const auto status = TheGame::ioc().getClass<IClientStatusController>()) status->Init();
  StatisticSystem::AppStart();

  m_run = std::make_unique<Run>();
  m_run->tasks = StartTasks();
  LoadingQueue& queue = m_run->queue;
  queue.TaskDone += [](ILoadingTask& task) { CinderLog::Log("QueueOnTaskDone {0}", NameOf(task)); };
  queue.Complete += {this, &GameInitializer::OnQueueComplete};
  queue.Error += {this, &GameInitializer::OnQueueError};
  // The queue only refers to the tasks; the run owns them.
  for (const auto& task : m_run->tasks) queue.Add(*task);
  queue.Start();
  OnInitStart.Raise();
}

void GameInitializer::OnQueueComplete(ILoadingTask*) {
  CinderLog::Log("OnQueueComplete");
  // Set before OnInitEnd is raised, so a listener that asks for the progress gets 1 although the
  // run is gone.
  m_isLoadingComplete = true;
  m_run.reset();
  OnInitEnd.Raise(false, "");
}

void GameInitializer::OnQueueError(ILoadingTask& task) {
  // Built before the reset, because the task belongs to the run and dies with it.
  const std::string message = "Initializing queue error of task " + task.ErrorCode() + " : " + task.ErrorMsg();
  m_run.reset();
  OnInitEnd.Raise(true, message);
}

void GameInitializer::StopQueue() {
  // Needed even without a run: after a finished start the progress has to fall from 1 back to 0.
  m_isLoadingComplete = false;
  if (!m_run) return;
  // m_run is null before the queue is stopped, so whatever asks meanwhile sees no start under way.
  const std::unique_ptr<Run> run = std::move(m_run);
  run->queue.StopImmediately();
  run->queue.Clear();
}

float GameInitializer::LoadingProgress() const {
  if (m_isLoadingComplete) return 1;
  return m_run ? std::max(m_run->queue.ProgressCurrentTasks(), 0.0f) : 0;
}

}  // namespace game

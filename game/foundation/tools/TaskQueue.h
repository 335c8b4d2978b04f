#pragma once
#include <algorithm>
#include <exception>
#include <vector>

#include "engine/core/Engine.h"
#include "engine/core/Event.h"
#include "engine/core/Guard.h"
#include "game/foundation/Game.h"

namespace game {

// A piece of work that raises either Complete or Error once, possibly from inside Start.
template <class Task> struct ITask {
  virtual ~ITask() = default;
  virtual void Start() = 0;
  virtual void Stop() {}  // gives the work up, without Complete or Error
  Event<Task&> Complete, Error;
};

enum class TaskQueueMode { RunAll, StopOnComplete, StopOnError };

// Runs tasks in order, up to `maxThreads` at a time. It borrows them: whoever adds a task keeps it until the queue
// is done.
template <class Task> class TaskQueue : public Tracked {
 public:
  explicit TaskQueue(int maxThreads = 1, TaskQueueMode mode = TaskQueueMode::RunAll)
      : m_maxThreads(std::max(maxThreads, 1)), m_mode(mode) {}
  Event<Task*> Complete;  // null: all tasks are done; else the completed task that has stopped the queue
  Event<Task&> Error;     // the failed task that has stopped the queue

  void Start() {
    if (!std::exchange(m_isRunning, true)) Check();
  }
  void Stop() { m_isRunning = false; }  // running tasks finish
  void StopImmediately() {              // running tasks are stopped, too
    StopRunning();
    Stop();
  }
  void Clear() {
    m_queued.clear();
    StopRunning();
  }
  virtual void Add(Task& task) {
    m_queued.push_back(&task);
    Check();
  }
  virtual void AddFront(Task& task) {
    m_queued.insert(m_queued.begin(), &task);
    Check();
  }
  void Remove(Task& task) {
    if (std::erase(m_queued, &task) > 0 || !Detach(task)) return;
    task.Stop();
    Check();
  }

  bool IsRunning() const { return m_isRunning; }
  int TaskCount() const { return static_cast<int>(m_running.size() + m_queued.size()); }
  const std::vector<Task*>& GetRunningTasks() const { return m_running; }
  std::vector<Task*> GetAllTasks() const;  // running ones first
  // When each of GetRunningTasks has started, by Clock::RealNow.
  const std::vector<double>& GetRunningTasksTimeStart() const { return m_runningTasksTimeStart; }

 protected:
  virtual void OnTaskComplete(Task& task) { Finish(task, TaskQueueMode::StopOnComplete); }

 private:
  void OnTaskError(Task& task) { Finish(task, TaskQueueMode::StopOnError); }
  void Check();
  void StartNext();
  void Finish(Task& task, TaskQueueMode stopsIn);
  bool Detach(Task& task);  // false: it wasn't running
  void StopRunning();

  std::vector<Task*> m_queued, m_running;
  std::vector<double> m_runningTasksTimeStart;
  int m_maxThreads;
  TaskQueueMode m_mode;
  bool m_isRunning = false;
};

template <class Task> std::vector<Task*> TaskQueue<Task>::GetAllTasks() const {
  std::vector<Task*> all = m_running;
  all.insert(all.end(), m_queued.begin(), m_queued.end());
  return all;
}

template <class Task> void TaskQueue<Task>::Check() {
  const Ref<TaskQueue> self(this);  // a task may finish at once, and the owner then end the queue
  while (self && m_isRunning && !m_queued.empty() && std::ssize(m_running) < m_maxThreads) StartNext();
  if (!self || !m_isRunning || !m_running.empty()) return;
  m_isRunning = false;
  Complete.Raise(nullptr);
}

template <class Task> void TaskQueue<Task>::StartNext() {
  Task& task = *m_queued.front();
  m_queued.erase(m_queued.begin());
  task.Complete += {this, &TaskQueue::OnTaskComplete};
  task.Error += {this, &TaskQueue::OnTaskError};
  m_running.push_back(&task);
  m_runningTasksTimeStart.push_back(Clock::RealNow());
  const Ref<TaskQueue> self(this);
  const bool hasStarted = Guarded("TaskQueue.StartNext", [&] { task.Start(); });
  if (!hasStarted && self) OnTaskError(task);  // left among the running ones, it would block the queue for ever
}

template <class Task> void TaskQueue<Task>::Finish(Task& task, TaskQueueMode stopsIn) {
  if (!Detach(task)) return;
  if (m_mode != stopsIn) return Check();
  StopImmediately();
  if (stopsIn == TaskQueueMode::StopOnComplete) {
    Complete.Raise(&task);
  } else {
    Error.Raise(task);
  }
}

template <class Task> bool TaskQueue<Task>::Detach(Task& task) {
  const auto running = std::ranges::find(m_running, &task);
  if (running == m_running.end()) return false;
  m_runningTasksTimeStart.erase(m_runningTasksTimeStart.begin() + (running - m_running.begin()));
  m_running.erase(running);
  task.Complete -= {this, &TaskQueue::OnTaskComplete};
  task.Error -= {this, &TaskQueue::OnTaskError};
  return true;
}

template <class Task> void TaskQueue<Task>::StopRunning() {
  while (!m_running.empty()) {
    Task& task = *m_running.front();
    Detach(task);
    task.Stop();
  }
}

}  // namespace game

#pragma once
#include <vector>
#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace game {

// A piece of work that reports once, possibly from inside Start.
template <class Task> struct ITask {
  virtual ~ITask() = default;
  virtual void Start() = 0;
  virtual void Stop() = 0;  // gives the work up without a report
  Event<Task&> Complete, Error;
};

enum class TaskQueueMode { RunAll, StopOnComplete, StopOnError };

// Runs tasks in order, up to `maxThreads` at a time. It borrows them: whoever adds a task keeps it until the queue is done.
template <class Task> class TaskQueue {
 public:
  explicit TaskQueue(int maxThreads = 1, TaskQueueMode = TaskQueueMode::RunAll);
  virtual ~TaskQueue() = default;
  Event<Task*> Complete;  // the run has ended; null when no task ended it
  Event<Task&> Error;     // the run has stopped on this one

  void Start();
  void Stop();             // running tasks finish
  void StopImmediately();  // and those are stopped too
  void Clear();
  virtual void Add(Task&);
  virtual void AddFront(Task&);
  void Remove(Task&);

  bool IsRunning() const;
  int TaskCount() const;
  std::vector<Task*> GetRunningTasks() const;
  std::vector<Task*> GetAllTasks() const;  // running ones first

 protected:
  virtual void OnTaskComplete(Task&);
};

}  // namespace game

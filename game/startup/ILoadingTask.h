#pragma once
#include <string>

#include "game/foundation/tools/TaskQueue.h"

namespace game {

// A step of the start. Fails with a text for the player and a short code.
struct ILoadingTask : Tracked, ITask<ILoadingTask> {
  virtual int Weight() const = 0;                // its share of the whole
  virtual float Progress() const { return -1; }  // 0..1; below 0: can't say
  virtual std::string LoadingText() const { return {}; }
  virtual std::string ErrorMsg() const { return {}; }
  virtual std::string ErrorCode() const = 0;
};

class LoadingQueue : public TaskQueue<ILoadingTask> {
 public:
  using TaskQueue::TaskQueue;
  Event<ILoadingTask&> TaskDone;  // with success

  int Weight() const;                  // of what runs and waits
  float ProgressCurrentTasks() const;  // the mean of those that can say; none: -1
  std::string LoadingText() const;     // the first that there is

 protected:
  void OnTaskComplete(ILoadingTask& task) override;
};

}  // namespace game

#pragma once
#include <string>

#include "game/foundation/tools/TaskQueue.h"

namespace game {

// A step of the game's start, or the loading of a room. Fails with a text for the player and a short code.
struct ILoadingTask : Tracked, ITask<ILoadingTask> {
  ILoadingTask(int weight, std::string errorCode, std::string errorMsg = "")
      : m_weight(weight), m_errorCode(std::move(errorCode)), m_errorMsg(std::move(errorMsg)) {}
  int Weight() const { return m_weight; }        // how long it takes, compared with others
  virtual float Progress() const { return -1; }  // 0..1; below 0: can't say
  virtual std::string LoadingText() const { return {}; }
  const std::string& ErrorMsg() const { return m_errorMsg; }
  const std::string& ErrorCode() const { return m_errorCode; }

 protected:
  void Fail(std::string message) {
    m_errorMsg = std::move(message);
    Error.Raise(*this);
  }

 private:
  int m_weight;
  std::string m_errorCode, m_errorMsg;
};

class LoadingQueue : public TaskQueue<ILoadingTask> {
 public:
  using TaskQueue::TaskQueue;
  Event<ILoadingTask&> TaskDone;  // a task has ended with success

  int Weight() const;         // the sum over all tasks that run or wait
  int WeightRunning() const;  // the sum over those that run
  int WeightQueued() const { return Weight() - WeightRunning(); }
  float ProgressCurrentTasks() const;  // the mean over running tasks that know their progress; -1: none does
  std::string LoadingText() const;     // the first text that a running task has

 protected:
  void OnTaskComplete(ILoadingTask& task) override;
};

}  // namespace game

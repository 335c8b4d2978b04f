#include "game/startup/ILoadingTask.h"

namespace game {
namespace {

int SumOf(const std::vector<ILoadingTask*>& tasks) {
  int sum = 0;
  for (const ILoadingTask* task : tasks) sum += task->Weight();
  return sum;
}

}  // namespace

int LoadingQueue::Weight() const { return SumOf(GetAllTasks()); }
int LoadingQueue::WeightRunning() const { return SumOf(GetRunningTasks()); }

float LoadingQueue::ProgressCurrentTasks() const {
  float sum = 0;
  int count = 0;
  for (const ILoadingTask* task : GetRunningTasks()) {
    const float progress = task->Progress();
    if (progress < 0) continue;
    sum += progress;
    ++count;
  }
  return count > 0 ? sum / static_cast<float>(count) : -1;
}

std::string LoadingQueue::LoadingText() const {
  for (const ILoadingTask* task : GetRunningTasks()) {
    if (std::string text = task->LoadingText(); !text.empty()) return text;
  }
  return {};
}

void LoadingQueue::OnTaskComplete(ILoadingTask& task) {
  TaskDone.Raise(task);
  TaskQueue::OnTaskComplete(task);
}

}  // namespace game

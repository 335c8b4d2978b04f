#include "engine/core/Guard.h"
#include "game/startup/ILoadingTask.h"

namespace game {

void LoadingQueue::Start() {
  if (m_waiting.empty()) return Complete.Raise();
  m_running = m_waiting.front();
  m_waiting.pop_front();
  ILoadingTask& task = *m_running;
  task.Complete += {this, &LoadingQueue::OnTaskComplete};
  task.Error += {this, &LoadingQueue::OnTaskError};
  const Ref<LoadingQueue> self(this);  // the task may finish at once, and the owner then end the queue
  const bool hasStarted = Guarded("LoadingQueue.Start", [&] { task.Start(); });
  if (!hasStarted && self && m_running == &task) OnTaskError(task);
}

void LoadingQueue::Stop() {
  m_waiting.clear();
  ILoadingTask* const running = m_running;
  Release();
  if (running) running->Stop();
}

void LoadingQueue::Release() {
  if (!m_running) return;
  m_running->Complete -= {this, &LoadingQueue::OnTaskComplete};
  m_running->Error -= {this, &LoadingQueue::OnTaskError};
  m_running = nullptr;
}

void LoadingQueue::OnTaskComplete(ILoadingTask& task) {
  Release();
  TaskDone.Raise(task);
  Start();
}

void LoadingQueue::OnTaskError(ILoadingTask& task) {
  Release();
  m_waiting.clear();
  Error.Raise(task);
}

}  // namespace game

#pragma once
#include <deque>
#include <string>

#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace game {

// A step of the start. Reports once, possibly from inside Start. Fails with a text for the player and a short code.
struct ILoadingTask : Tracked {
  virtual void Start() = 0;
  virtual void Stop() {}                        // gives the work up without a report
  virtual float Progress() const { return 0; }  // 0..1
  virtual std::string LoadingText() const { return {}; }
  virtual std::string ErrorMsg() const { return {}; }
  virtual std::string ErrorCode() const = 0;
  Event<ILoadingTask&> Complete, Error;
};

// Runs tasks one after the other, until one fails. It borrows them: whoever adds a task keeps it until the queue is done.
class LoadingQueue : public Tracked {
 public:
  Event<ILoadingTask&> TaskDone, Error;
  Event<> Complete;

  void Add(ILoadingTask& task) { m_waiting.push_back(&task); }
  void Start();
  void Stop();                                               // gives up the one that runs, and forgets the others
  const ILoadingTask* Running() const { return m_running; }  // null: none

 private:
  void OnTaskComplete(ILoadingTask& task);
  void OnTaskError(ILoadingTask& task);
  void Release();

  std::deque<ILoadingTask*> m_waiting;
  ILoadingTask* m_running = nullptr;
};

}  // namespace game

#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Routine.h"

namespace engine {

class Component;

struct RunningRoutine : std::enable_shared_from_this<RunningRoutine> {
  RunningRoutine(Routine routine, Component& startedBy) : outermost(std::move(routine)), owner(startedBy) {}

  // Runs the routine to its first wait.
  void Begin();
  // Goes on until the routine waits or ends. What it throws is logged and ends it.
  void Resume();
  void Suspend(Routine::Coroutine waiting, Wait reason);
  bool IsDue() const;
  void Stop();
  void End();

  std::optional<Routine> outermost;  // none: the routine has ended
  Routine::Coroutine innermost = nullptr;
  Component& owner;  // outlives the routine
  bool isOnStack = false, isStopping = false;

  Wait wait;
  std::uint64_t dueFrame = 0;
  double dueTime = 0, dueRealTime = 0;
};

// The routines that wait, by the point of the frame at which they go on; each list in the order in which waits began.
class Schedule {
 public:
  static Schedule& Current();
  void Add(std::shared_ptr<RunningRoutine> waiting);
  void Resume(Wait::Point point);

 private:
  std::vector<std::shared_ptr<RunningRoutine>> m_waiting[3];
};

}  // namespace engine

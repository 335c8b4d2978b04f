/*
 * Runs coroutines that wait for frames, times or conditions. A RunningRoutine holds the outermost
 * Routine and the innermost coroutine, the one to resume next. A wait passes through WaitFor to
 * Suspend, which notes when it is due and adds the routine to the Schedule; Schedule::Resume later
 * continues the due ones at their point. A Routine awaited within another runs at once and hands
 * control, or its exception, back to the outer one when it ends.
 */
#include "engine/core/Routine.h"

#include "engine/core/Engine.h"
#include "engine/core/Guard.h"
#include "engine/core/frame/Schedule.h"

namespace engine {

namespace {

// Seconds by which a wait may end early. Else rounding could stretch a wait of six frames to seven.
constexpr double Tolerance = 1e-6;

Global<Schedule> schedule;

}  // namespace

bool RoutineHandle::IsRunning() const { return m_running && m_running->outermost; }

void RoutineHandle::Stop() {
  if (m_running) m_running->Stop();
}

bool Routine::promise_type::WaitFor::await_ready() const {
  // True means going on without a pause. A wait for another point has to suspend even if its
  // condition holds, since the routine must go on at that point.
  return wait.point == Wait::Point::Frame && (wait.frames <= 0 || (wait.until && wait.until()));
}

void Routine::promise_type::WaitFor::await_suspend(Coroutine waiting) {
  waiting.promise().running->Suspend(waiting, std::move(wait));
}

Routine::Coroutine Routine::promise_type::RunInside::await_suspend(Coroutine outer) {
  promise_type& promise = inner.Get().promise();
  promise.outer = outer;
  // Nested coroutines share one RunningRoutine, so a wait deep inside suspends the whole chain.
  promise.running = outer.promise().running;
  return inner.Get();
}

void Routine::promise_type::RunInside::await_resume() const {
  if (std::exception_ptr error = inner.Get().promise().error) std::rethrow_exception(error);
}

std::coroutine_handle<> Routine::promise_type::GoOnOutside::await_suspend(Coroutine ended) noexcept {
  promise_type& promise = ended.promise();
  // The outermost has no outer coroutine, so innermost becomes null. Resume takes that as the end.
  promise.running->innermost = promise.outer;
  if (promise.outer) return promise.outer;
  return std::noop_coroutine();
}

void RunningRoutine::Begin() {
  innermost = outermost->Get();
  // Must be set before the first resume, because the first wait already uses it.
  innermost.promise().running = this;
  Resume();
}

void RunningRoutine::Resume() {
  // The schedule has given up its pointer by now, and the routine may drop others; this one keeps
  // the object alive to the end of the call.
  const std::shared_ptr<RunningRoutine> keep = shared_from_this();
  isOnStack = true;
  innermost.resume();
  isOnStack = false;
  if (!innermost) {
    // Errors of inner routines were rethrown outwards, so one that nobody caught ends up in the
    // outermost promise.
    if (std::exception_ptr error = outermost->Get().promise().error) LogThrown(error, owner, "routine");
  }
  if (!innermost || isStopping) End();
}

void RunningRoutine::Suspend(Routine::Coroutine waiting, Wait reason) {
  innermost = waiting;
  wait = std::move(reason);
  dueFrame = Clock::Frame() + static_cast<std::uint64_t>(wait.frames);
  dueTime = Clock::Now() + wait.seconds - Tolerance;
  dueRealTime = Clock::RealNow() + wait.realSeconds - Tolerance;
  // A routine that stopped itself isn't scheduled again; Resume ends it as soon as control is
  // back.
  if (!isStopping) Schedule::Current().Add(shared_from_this());
}

bool RunningRoutine::IsDue() const {
  // All parts of the wait must be met. The condition comes last, so it isn't called before the
  // frame and the times are reached.
  return Clock::Frame() >= dueFrame && (wait.seconds <= 0 || Clock::Now() >= dueTime) &&
         (wait.realSeconds <= 0 || Clock::RealNow() >= dueRealTime) && (!wait.until || wait.until());
}

void RunningRoutine::Stop() {
  isStopping = true;
  // A coroutine that is executing must not be destroyed, so in that case Resume calls End
  // afterwards.
  if (!isOnStack) End();
}

void RunningRoutine::End() {
  innermost = nullptr;
  // The routine counts as ended before its locals are destroyed, since their destructors may ask whether it runs.
  const std::optional<Routine> ending = std::exchange(outermost, std::nullopt);
}

Schedule& Schedule::Current() { return *schedule; }

void Schedule::Add(std::shared_ptr<RunningRoutine> waiting) {
  m_waiting[static_cast<int>(waiting->wait.point)].push_back(std::move(waiting));
}

void Schedule::Resume(Wait::Point point) {
  std::vector<std::shared_ptr<RunningRoutine>>& list = m_waiting[static_cast<int>(point)];
  const std::size_t count = list.size();  // waits that begin meanwhile come behind these, and are due next time
  std::size_t kept = 0;
  for (std::size_t i = 0; i < count; ++i) {
    // Moved out first, because a routine that waits again appends to this list and may reallocate
    // it.
    std::shared_ptr<RunningRoutine> routine = std::move(list[i]);
    if (!routine->outermost) continue;
    bool isDue = false;
    // A condition that throws ends its routine, and the others go on.
    if (!Guarded(routine->owner, "routine", [&] { isDue = routine->IsDue(); })) routine->End();
    // The condition itself may have stopped the routine.
    if (!routine->outermost) continue;
    if (isDue) {
      routine->Resume();
    } else {
      list[kept++] = std::move(routine);
    }
  }
  // Removes only the gap: with count 5 and kept 2, places 2 to 4 go, and waits added meanwhile
  // move up behind the kept ones.
  list.erase(list.begin() + static_cast<std::ptrdiff_t>(kept), list.begin() + static_cast<std::ptrdiff_t>(count));
}

}  // namespace engine

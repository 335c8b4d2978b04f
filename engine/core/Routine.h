#pragma once
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

namespace engine {

// What a routine waits for: a plain value, which may be kept and awaited again.
struct Wait {
  enum class Point { Step, Frame, EndOfFrame };
  Point point = Point::Frame;
  int frames = 1;      // how many frames must begin before the routine goes on
  double seconds = 0;  // of game time
  double realSeconds = 0;
  std::function<bool()> until = {};
};

inline Wait nextFrame() { return {}; }
// `count` 0 or less: goes on at once.
inline Wait frames(int count) { return {.frames = count}; }
// `gameTime` 0 or less: still waits for one frame.
inline Wait seconds(double gameTime) { return {.seconds = gameTime}; }
inline Wait realSeconds(double time) { return {.realSeconds = time}; }
// Goes on after the next physics step and its trigger callbacks.
inline Wait nextStep() { return {.point = Wait::Point::Step, .frames = 0}; }
// Goes on at the end of this frame, or of the next one if the end of this frame is running already.
inline Wait endOfFrame() { return {.point = Wait::Point::EndOfFrame, .frames = 0}; }
// Asks `holds` at once, then once a frame.
template <class F> Wait until(F holds) { return {.until = std::move(holds)}; }

// A routine under way: the coroutine that was started, and the inner ones that it awaits at the moment.
struct RunningRoutine;

// Copies mean the same routine. May be awaited by other routines, which then only wait for its end.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  explicit RoutineHandle(std::shared_ptr<RunningRoutine> running) : m_running(std::move(running)) {}

  // True if a routine was started, also after its end.
  explicit operator bool() const { return m_running != nullptr; }
  bool IsRunning() const;
  // Ends the routine and destroys its locals at once. If it stops itself, it first runs on to its next wait.
  void Stop();

 private:
  std::shared_ptr<RunningRoutine> m_running;
};

// The result of a coroutine, which runs when given to StartRoutine or to co_await. Write no coroutine with reference
// parameters, nor as a lambda with captures: what these refer to may be gone after the first wait.
class [[nodiscard]] Routine {
 public:
  struct promise_type;
  using Coroutine = std::coroutine_handle<promise_type>;

  explicit Routine(Coroutine coroutine) : m_coroutine(coroutine) {}
  Routine(Routine&& other) noexcept : m_coroutine(std::exchange(other.m_coroutine, nullptr)) {}
  ~Routine() {
    if (m_coroutine) m_coroutine.destroy();
  }

  Coroutine Get() const { return m_coroutine; }

 private:
  Coroutine m_coroutine;
};

struct Routine::promise_type {
  struct WaitFor {
    Wait wait;
    bool await_ready() const;
    void await_suspend(Coroutine waiting);
    void await_resume() const {}
  };
  struct RunInside {
    Routine inner;
    bool await_ready() const { return false; }
    Coroutine await_suspend(Coroutine outer);
    void await_resume() const;
  };
  struct GoOnOutside {
    bool await_ready() const noexcept { return false; }
    std::coroutine_handle<> await_suspend(Coroutine ended) noexcept;
    void await_resume() const noexcept {}
  };

  Routine get_return_object() { return Routine(Coroutine::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  GoOnOutside final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { error = std::current_exception(); }

  WaitFor await_transform(Wait wait) { return {std::move(wait)}; }
  RunInside await_transform(Routine inner) { return {std::move(inner)}; }
  WaitFor await_transform(RoutineHandle other) {
    return {until([other] { return !other.IsRunning(); })};
  }

  RunningRoutine* running = nullptr;
  Coroutine outer = nullptr;
  std::exception_ptr error;
};

}  // namespace engine

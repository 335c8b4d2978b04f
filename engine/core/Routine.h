#pragma once
#include <coroutine>

namespace engine {

struct Wait {  // a plain value: may be kept and awaited again
  bool await_ready() const;
  void await_suspend(std::coroutine_handle<>) const;
  void await_resume() const;
};
Wait nextFrame();
Wait frames(int count);  // 0 or less: goes on at once
Wait seconds(double gameTime);
Wait realSeconds(double time);                   // 0 or less: still one frame
Wait nextStep();                                 // after the next physics step and its trigger callbacks
Wait endOfFrame();                               // of this frame; from there: of the next
template <class F> Wait until(F) { return {}; }  // asked at once, then once a frame
class [[nodiscard]] Routine : public Wait {      // result of a coroutine; runs when given to StartRoutine or co_await
 public:
  struct promise_type {
    Routine get_return_object();
    void return_void();
    void unhandled_exception();
    std::suspend_always initial_suspend() noexcept;
    std::suspend_always final_suspend() noexcept;
  };
};
class RoutineHandle : public Wait {  // copies mean the same routine; may be awaited by others
 public:
  explicit operator bool() const;  // one was started: stays true after its end
  bool IsRunning() const;
  void Stop();  // its locals are destroyed now; from inside: at its next wait
};

}  // namespace engine

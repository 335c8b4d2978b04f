#pragma once
#include <exception>
#include <string_view>

#include "engine/core/Event.h"

namespace engine {

class Component;

// Writes one `Exception` record that names the hook and the object: "PlayerController.OnFrame on Player-1-Ann".
void LogThrown(const std::exception_ptr& thrown, const Component& where, std::string_view hook);
void LogThrown(const std::exception_ptr& thrown, std::string_view where);

// Calls game code from the frame. An exception is logged and ends only this call, which then returns false.
template <class F> bool Guarded(const Component& where, std::string_view hook, F&& call) {
  try {
    call();
    return true;
  } catch (...) {
    LogThrown(std::current_exception(), where, hook);
    return false;
  }
}
template <class F> bool Guarded(std::string_view where, F&& call) {
  try {
    call();
    return true;
  } catch (...) {
    LogThrown(std::current_exception(), where);
    return false;
  }
}

// Raises an event so that an exception of one listener ends neither the others nor the caller.
template <class... A, class... B> void RaiseGuarded(const Event<A...>& event, B&&... arguments) {
  event.RaiseEach([&](const Delegate<A...>& listener) { Guarded("an event", [&] { listener(arguments...); }); });
}

}  // namespace engine

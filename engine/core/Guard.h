#pragma once
#include <exception>
#include <string_view>

#include "engine/core/Event.h"

namespace engine {

class Component;

// One `Exception` record that names the hook and the object: "PlayerController.OnFrame on Player-1-Ann".
void LogThrown(const std::exception_ptr& thrown, const Component& where, std::string_view hook);
void LogThrown(const std::exception_ptr& thrown, std::string_view where);

// Calls game code from the frame. What it throws is logged and ends only this call; false then.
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

// What a listener throws ends neither the others nor what must follow.
template <class... A, class... B> void RaiseGuarded(const Event<A...>& event, B&&... arguments) {
  event.RaiseEach([&](const Delegate<A...>& listener) { Guarded("an event", [&] { listener(arguments...); }); });
}

}  // namespace engine

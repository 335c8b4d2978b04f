#pragma once
#include <cstddef>
#include <string>
#include <type_traits>
#include <variant>

#include "engine/core/Ref.h"

namespace engine {

using Value = std::variant<std::monostate, bool, int, float, std::string>;  // what a document can pass to a method
template <class... Args> class Delegate {  // a callback without result; where one is needed, std::function
 public:
  Delegate(std::nullptr_t = nullptr);
  template <class T, class R, class U>
  Delegate(T* receiver, R (U::*method)(Args...));  // const ones too; R no Routine. Equal: same receiver and method
  template <class T, class F>
    requires std::is_invocable_v<F&, Args...>
  Delegate(T*, F) {}  // equal: only to its own copies
  template <class F>
    requires std::is_invocable_v<F&, Args...>
  Delegate(F) {}                        // the same, without an owner
  void operator()(Args... args) const;  // does nothing when none, or when the Tracked receiver is destroyed
  explicit operator bool() const;
};
template <class... Args> class Event {  // also as a public member of an interface
 public:
  void operator+=(Delegate<Args...> listener);         // call order is the order of adding; twice added is twice called
  void operator-=(const Delegate<Args...>& listener);  // the most recently added equal one; absent: nothing
  void Raise(Args... args) const;  // the list as it is now; a listener that throws ends it, to the raiser
  void Clear();
  std::size_t Count() const;
};

}  // namespace engine

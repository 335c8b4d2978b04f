#pragma once
#include <array>
#include <cstdint>
#include <cstring>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/Ref.h"

namespace engine {

class Routine;

// What a document can pass to a method.
using Value = std::variant<std::monostate, bool, int, float, std::string>;

// A callback without result that knows its receiver; where a result is needed, std::function serves. A listener may
// also take no arguments, whatever Args are.
template <class... Args> class Delegate {
  template <class F> static constexpr bool IsListener = std::is_invocable_v<F&, Args...> || std::is_invocable_v<F&>;

 public:
  Delegate(std::nullptr_t = nullptr) {}

  // A method. Two of these are equal if receiver and method are the same.
  template <class T, class R, class U>
    requires std::is_base_of_v<U, T>
  Delegate(T* receiver, R (U::*method)(Args...)) {
    static_assert(!std::is_same_v<R, Routine>, "a routine runs when given to StartRoutine");
    Bind(static_cast<U*>(receiver), method);
    Follow(receiver);
  }
  template <class T, class R, class U>
    requires std::is_base_of_v<U, T>
  Delegate(T* receiver, R (U::*method)(Args...) const) {
    Bind(static_cast<const U*>(receiver), method);
    Follow(receiver);
  }
  template <class T, class R, class U>
  requires(std::is_base_of_v<U, T> && sizeof...(Args) > 0) Delegate(T* receiver, R (U::*method)()) {
    Bind(static_cast<U*>(receiver), method);
    Follow(receiver);
  }

  // A lambda that is silent once its owner is destroyed. It only equals its own copies.
  template <class T, class F>
  requires(IsListener<F> && !std::is_member_pointer_v<F>) Delegate(T* owner, F lambda) : Delegate(std::move(lambda)) {
    Follow(owner);
  }
  template <class F>
  requires(IsListener<F> && !std::is_same_v<F, Delegate>) Delegate(F lambda)
      : m_lambda(std::make_shared<F>(std::move(lambda))), m_life(Life::Endless()) {
    m_receiver = m_lambda.get();
    m_call = &CallLambda<F>;
  }

  // Does nothing when it is empty, or when the Tracked receiver is destroyed.
  void operator()(Args... args) const {
    if (!m_life.IsOver()) m_call(*this, std::forward<Args>(args)...);
  }
  explicit operator bool() const { return !m_life.IsOver(); }

  // The object whose method or lambda it is; null: there is none, or it is destroyed.
  const Tracked* Owner() const { return m_life.IsOver() ? nullptr : m_owner; }
  // The lambda inside; null when it is of another type.
  template <class F> const F* Lambda() const {
    return m_call == &CallLambda<F> ? static_cast<const F*>(m_receiver) : nullptr;
  }

  friend bool operator==(const Delegate& a, const Delegate& b) {
    return a.m_call == b.m_call && a.m_receiver == b.m_receiver && a.m_method == b.m_method;
  }

 private:
  using MethodBytes = std::array<std::uintptr_t, 2>;

  template <class F> static void CallLambda(const Delegate& self, Args... args) {
    F& lambda = *static_cast<F*>(self.m_receiver);
    if constexpr (std::is_invocable_v<F&, Args...>) {
      lambda(std::forward<Args>(args)...);
    } else {
      lambda();
    }
  }

  template <class U, class Method> void Bind(U* receiver, Method method) {
    static_assert(sizeof method == sizeof m_method);
    m_life = Life::Endless();
    m_receiver = const_cast<std::remove_const_t<U>*>(receiver);
    std::memcpy(m_method.data(), &method, sizeof method);
    m_call = [](const Delegate& self, Args... args) {
      Method method;
      std::memcpy(&method, self.m_method.data(), sizeof method);
      U* receiver = static_cast<U*>(self.m_receiver);
      if constexpr (std::is_invocable_v<Method, U*, Args...>) {
        (receiver->*method)(std::forward<Args>(args)...);
      } else {
        (receiver->*method)();
      }
    };
  }

  template <class T> void Follow(T* receiver) {
    if constexpr (std::is_base_of_v<Tracked, T>) {
      m_owner = receiver;
    } else if constexpr (std::is_polymorphic_v<T>) {
      m_owner = dynamic_cast<const Tracked*>(receiver);
    }
    if (m_owner) m_life = Life(*m_owner);
  }

  void* m_receiver = nullptr;
  void (*m_call)(const Delegate&, Args...) = nullptr;
  MethodBytes m_method{};
  std::shared_ptr<void> m_lambda;
  const Tracked* m_owner = nullptr;
  Life m_life;
};

// By(this, [this] {...}) is the same as {this, [this] {...}}, but lets the formatter indent a lambda of several lines
// as usual.
template <class T, class F> struct OwnedLambda {
  T* owner;
  F lambda;
  template <class... Args> operator Delegate<Args...>() && { return {owner, std::move(lambda)}; }
};
template <class T, class F> OwnedLambda<T, F> By(T* owner, F lambda) { return {owner, std::move(lambda)}; }

// Listeners, called in the order in which they were added.
template <class... Args> class Event {
 public:
  using Listener = Delegate<Args...>;

  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;
  ~Event() { Clear(); }

  // A listener that is added twice is called twice.
  void operator+=(Listener listener) {
    if (!listener) return;
    std::vector<Listener>& listeners = Editable();
    if (listeners.size() == listeners.capacity()) std::erase_if(listeners, [](const Listener& l) { return !l; });
    listeners.push_back(std::move(listener));
  }

  // Takes off one listener that equals `listener`: if there are several, the one added last.
  void operator-=(const Listener& listener) {
    if (!m_list) return;
    for (std::size_t i = m_list->listeners.size(); i-- > 0;) {
      if (m_list->listeners[i] != listener) continue;
      std::vector<Listener>& listeners = Editable();
      listeners.erase(listeners.begin() + static_cast<std::ptrdiff_t>(i));
      return;
    }
  }

  // Calls the list as it is now: a listener that is taken off meanwhile is still called, one that is destroyed isn't.
  // If one throws, the others aren't called, and the exception reaches the caller.
  void Raise(Args... args) const {
    RaiseEach([&](const Listener& listener) { listener(args...); });
  }
  // Like Raise, but hands each listener to `call`.
  template <class Call> void RaiseEach(Call&& call) const {
    if (!m_list) return;
    const Hold hold(m_list);
    for (const Listener& listener : hold.list->listeners) call(listener);
  }

  void Clear() { Release(std::exchange(m_list, nullptr)); }

  std::size_t Count() const {
    std::size_t count = 0;
    if (m_list) {
      for (const Listener& listener : m_list->listeners) count += static_cast<bool>(listener);
    }
    return count;
  }

  // The listeners that are lambdas of type F.
  template <class F> std::vector<const F*> FindAll() const {
    std::vector<const F*> all;
    if (!m_list) return all;
    for (const Listener& listener : m_list->listeners) {
      if (const F* lambda = listener ? listener.template Lambda<F>() : nullptr) all.push_back(lambda);
    }
    return all;
  }

 private:
  // The event holds this list, and so does each Raise under way. If a listener is added or taken off during a Raise,
  // the event goes on with a changed copy, and the Raise with the old list.
  struct List {
    int holders = 1;
    std::vector<Listener> listeners;
  };
  struct Hold {
    explicit Hold(List* held) : list(held) { ++list->holders; }
    ~Hold() { Release(list); }
    List* list;
  };

  static void Release(List* list) {
    if (list && --list->holders == 0) delete list;
  }

  std::vector<Listener>& Editable() {
    if (!m_list) {
      m_list = new List;
    } else if (m_list->holders > 1) {
      List* copy = new List{1, m_list->listeners};
      Release(std::exchange(m_list, copy));
    }
    return m_list->listeners;
  }

  List* m_list = nullptr;
};

}  // namespace engine

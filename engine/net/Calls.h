#pragma once
#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/assets/Record.h"
#include "engine/core/Ref.h"
#include "engine/net/Values.h"

namespace engine {

enum class From : std::uint8_t { Anybody, Controller, Master };  // who may send a call

// Who sent a call, and what it was at that moment.
struct Caller {
  Actor player;
  double time = 0;  // of the room's clock
  bool controller = false, master = false;
};

// A component that answers calls of other players. What it inherits it lists by calling the inherited ListCalls.
struct NetCalls {
  virtual ~NetCalls() = default;
  virtual void ListCalls(class Calls& calls) = 0;
};

// The calls that a component answers, with their typed signature and who may send them:
//
//   calls.On("SetHealth", &PlayerController::SetHealth, From::Controller);
//
// The method may be virtual. A parameter `const Caller&` is filled in; the others must be kinds of NetValue, enums, or
// NetValue itself. A call with other arguments, or from somebody without the right, isn't made.
class Calls {
 public:
  enum class Outcome { Unknown, Made, NoRight, OtherArguments };

  Calls(NetCalls& receiver, std::string_view name, const NetValues& arguments, const Caller& caller)
      : m_receiver(receiver), m_name(name), m_arguments(arguments), m_caller(caller) {}

  template <class T, class R, class... A>
  void On(std::string_view name, R (T::*method)(A...), From from = From::Anybody) {
    if (name != m_name) return;
    if ((from == From::Controller && !m_caller.controller) || (from == From::Master && !m_caller.master)) {
      m_outcome = Outcome::NoRight;
    } else {
      Make(dynamic_cast<T&>(m_receiver), method, std::index_sequence_for<A...>{});
    }
  }

  Outcome Result() const { return m_outcome; }

 private:
  template <class A> static constexpr bool IsCaller = std::is_same_v<std::decay_t<A>, Caller>;

  template <class T, class R, class... A, std::size_t... I>
  void Make(T& receiver, R (T::*method)(A...), std::index_sequence<I...>) {
    constexpr std::size_t wanted = (0 + ... + (IsCaller<A> ? 0 : 1));
    if (m_arguments.size() != wanted || !(Fits<std::decay_t<A>>(I) && ...)) {
      m_outcome = Outcome::OtherArguments;
      return;
    }
    m_outcome = Outcome::Made;
    (receiver.*method)(Argument<std::decay_t<A>>(I)...);
  }

  // No value fits everything, and reads as the default.
  template <class A> bool Fits(std::size_t index) const {
    if constexpr (IsCaller<A>) return true;
    if (index >= m_arguments.size()) return false;
    if constexpr (std::is_same_v<A, NetValue>) {
      return true;
    } else if constexpr (std::is_enum_v<A>) {
      if (std::holds_alternative<std::monostate>(m_arguments[index])) return true;
      const auto* value = std::get_if<std::underlying_type_t<A>>(&m_arguments[index]);
      return value && !EnumName(A{*value}).empty();
    } else if constexpr (!IsCaller<A>) {
      return std::holds_alternative<A>(m_arguments[index]) ||
             std::holds_alternative<std::monostate>(m_arguments[index]);
    }
  }

  template <class A> A Argument(std::size_t index) const {
    if constexpr (IsCaller<A>) {
      return m_caller;
    } else if constexpr (std::is_same_v<A, NetValue>) {
      return m_arguments[index];
    } else if constexpr (std::is_enum_v<A>) {
      return A{Argument<std::underlying_type_t<A>>(index)};
    } else {
      const A* value = std::get_if<A>(&m_arguments[index]);
      return value ? *value : A{};
    }
  }

  NetCalls& m_receiver;
  const std::string_view m_name;
  const NetValues& m_arguments;
  const Caller& m_caller;
  Outcome m_outcome = Outcome::Unknown;
};

}  // namespace engine

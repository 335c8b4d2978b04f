#pragma once
#include <optional>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Ref.h"
#include "engine/net/Values.h"

namespace engine {

enum class From : std::uint8_t { Anybody, Controller, Master };  // who may send a call or an event

// The sender of a call, and whether it was controller or master when the call passed the server.
struct Caller {
  Actor player;
  double time = 0;  // when the call passed the server, by the room's clock
  bool controller = false, master = false;

  bool Has(From right) const { return right == From::Anybody || (right == From::Controller ? controller : master); }
};

// For components with methods that other players may call: ListCalls lists these. An override of ListCalls also calls
// that of its base class.
struct NetCalls {
  virtual ~NetCalls() = default;
  virtual void ListCalls(class Calls& calls) = 0;
};

// The values that a call or an event carries. Their types are kinds of NetValue, enumerations, or NetValue itself.
template <class... A> struct NetContent {
  // Whether an argument fits its parameter. An integer may become a floating-point number, but no smaller integer.
  template <class Given, class Wanted>
  static constexpr bool Becomes = std::is_convertible_v<Given, Wanted> &&
                                  (std::is_floating_point_v<Wanted> || requires(Given given) { Wanted{given}; });

  template <class... Given> static NetValues Write(const Given&... given) {
    static_assert(sizeof...(Given) == sizeof...(A), "another number of arguments");
    static_assert((Becomes<Given, A> && ...), "an argument of another type");
    return {ToValue<A>(given)...};
  }

  static NetValues Example() { return {ToValue(A())...}; }

  // An empty NetValue fits every type, and reads as its default.
  static std::optional<std::tuple<A...>> Read(const NetValues& values) {
    std::tuple<A...> content;
    const auto read = [&]<std::size_t... I>(std::index_sequence<I...>) {
      return (FromValue(values[I], std::get<I>(content)) && ...);
    };
    if (values.size() != sizeof...(A) || !read(std::index_sequence_for<A...>())) return std::nullopt;
    return content;
  }

 private:
  template <class Type> static NetValue ToValue(const Type& value) {
    if constexpr (std::is_enum_v<Type>) {
      return static_cast<std::underlying_type_t<Type>>(value);
    } else {
      return value;
    }
  }
  template <class Type> static bool FromValue(const NetValue& value, Type& to) {
    if (std::holds_alternative<std::monostate>(value)) return true;
    if constexpr (std::is_same_v<Type, NetValue>) {
      to = value;
    } else if constexpr (std::is_enum_v<Type>) {
      const auto* number = std::get_if<std::underlying_type_t<Type>>(&value);
      if (!number || EnumName(Type{*number}).empty()) return false;
      to = Type{*number};
    } else {
      const Type* same = std::get_if<Type>(&value);
      if (!same) return false;
      to = *same;
    }
    return true;
  }
};

// The name and the arguments of a call, taken from the method's declaration. A `Caller` as the last parameter isn't
// sent: the receiving side fills it in.
template <auto Method> class NetCall {
  template <class T, class R, class... A> static std::type_identity<T> ReceiverOf(R (T::*)(A...));
  template <class... A> static NetContent<A...> Pack(std::tuple<A...>);
  template <class A> using Travelling =
      std::conditional_t<std::is_same_v<std::decay_t<A>, Caller>, std::tuple<>, std::tuple<std::decay_t<A>>>;
  template <class T, class R, class... A>
  static decltype(Pack(std::tuple_cat(std::declval<Travelling<A>>()...))) ContentOf(R (T::*)(A...));

 public:
  using Receiver = typename decltype(ReceiverOf(Method))::type;
  using Content = decltype(ContentOf(Method));
  static constexpr std::string_view Name = reflection::memberName<Method>;
};

// A call that this program answers or sends, listed so that a test can compare both ends.
struct CallKind {
  std::string_view name;
  NetValues arguments;  // an example of each: only their types count
  From from = From::Anybody;

  template <auto Method> static CallKind Of(From from = From::Anybody) {
    return {NetCall<Method>::Name, NetCall<Method>::Content::Example(), from};
  }
  static std::vector<CallKind>& Answered() {
    static std::vector<CallKind> kinds;
    return kinds;
  }
  static std::vector<CallKind>& Sent() {
    static std::vector<CallKind> kinds;
    return kinds;
  }
};
template <auto Method, From Right>
inline const bool isAnswered = (CallKind::Answered().push_back(CallKind::Of<Method>(Right)), true);
template <auto Method> inline const bool isSent = (CallKind::Sent().push_back(CallKind::Of<Method>()), true);

// The calls that a component answers, and who may send them:
//
//   calls.On<From::Controller, &PlayerController::SetHealth, &PlayerController::RemotePlayerRespawn>();
//
// A call with other arguments, or from somebody without the right, isn't made.
class Calls {
 public:
  enum class Outcome { Unknown, Made, NoRight, OtherArguments };

  Calls(NetCalls& receiver, std::string_view name, const NetValues& arguments, const Caller& caller)
      : m_receiver(receiver), m_name(name), m_arguments(arguments), m_caller(caller) {}

  template <From Right, auto... Methods> void On() { (Answer<Right, Methods>(), ...); }

  Outcome Result() const { return m_outcome; }

  static void TellIfDropped(const std::string& what, Outcome outcome, const Caller& sender);

 private:
  template <From Right, auto Method> void Answer() {
    using Call = NetCall<Method>;
    static_cast<void>(isAnswered<Method, Right>);
    if (Call::Name != m_name) return;
    if (!m_caller.Has(Right)) {
      m_outcome = Outcome::NoRight;
    } else if (auto arguments = Call::Content::Read(m_arguments)) {
      m_outcome = Outcome::Made;
      auto& receiver = dynamic_cast<typename Call::Receiver&>(m_receiver);
      std::apply([&](auto&... each) { Make<Method>(receiver, each...); }, *arguments);
    } else {
      m_outcome = Outcome::OtherArguments;
    }
  }
  template <auto Method, class T, class... A> void Make(T& receiver, A&... arguments) {
    if constexpr (std::is_invocable_v<decltype(Method), T&, A&..., const Caller&>) {
      (receiver.*Method)(arguments..., m_caller);
    } else {
      (receiver.*Method)(arguments...);
    }
  }

  NetCalls& m_receiver;
  const std::string_view m_name;
  const NetValues& m_arguments;
  const Caller& m_caller;
  Outcome m_outcome = Outcome::Unknown;
};

}  // namespace engine

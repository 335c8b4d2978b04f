#pragma once
#include <array>
#include <cstddef>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>

#include "engine/core/Ref.h"
#include "game/foundation/Game.h"

namespace game {

// The arguments of one event. Every listener gets a copy of its own and reads it from the start.
// Objects travel as Ref and are read as Ref to any class or interface that they have; text travels as std::string; all
// else is read by its exact type.
class EventParams {
 public:
  EventParams() = default;
  template <class... Arguments>
    requires(sizeof...(Arguments) > 0 && !(std::is_same_v<std::remove_cvref_t<Arguments>, EventParams> || ...))
  EventParams(Arguments&&... arguments) : m_pack(new PackOf(Stored(std::forward<Arguments>(arguments))...)) {}

  EventParams(const EventParams& other) : m_pack(other.m_pack), m_next(other.m_next) {
    if (m_pack) ++m_pack->holders;
  }
  EventParams(EventParams&& other) noexcept
      : m_pack(std::exchange(other.m_pack, nullptr)), m_next(std::exchange(other.m_next, 0)) {}
  EventParams& operator=(EventParams other) noexcept {
    std::swap(m_pack, other.m_pack);
    std::swap(m_next, other.m_next);
    return *this;
  }
  ~EventParams() {
    if (m_pack && --m_pack->holders == 0) delete m_pack;
  }

  // The one after the last read. Another type: T{}, and the next call still goes on.
  template <class T> T Next() { return ElementAt<T>(m_next++); }
  // Too far: T{} and an error line.
  template <class T> T ElementAt(unsigned index) const;
  // The first that is a T.
  template <class T> T FirstOf() const;
  unsigned Count() const { return m_pack ? m_pack->count : 0; }

 private:
  using Object = Ref<Tracked>;
  template <class T> static constexpr char TypeId = 0;  // its address tells types apart

  struct Argument {
    const void* type;
    const void* value;
  };
  // What all copies share.
  struct Pack {
    virtual ~Pack() = default;
    unsigned holders = 1, count = 0;
    const Argument* arguments = nullptr;
  };
  template <class... Values> struct PackOf final : Pack {
    explicit PackOf(Values... given) : values(std::move(given)...) {
      std::apply([this](const Values&... value) { table = {Argument{&TypeId<Values>, &value}...}; }, values);
      count = sizeof...(Values);
      arguments = table.data();
    }
    std::tuple<Values...> values;
    std::array<Argument, sizeof...(Values)> table;
  };

  template <class T> static constexpr bool IsRef = false;
  template <class T> static constexpr bool IsRef<Ref<T>> = true;

  template <class T> static Object ToObject(T* object) {
    if constexpr (std::is_base_of_v<Tracked, T>) {
      return Object(object);
    } else {
      return Object(dynamic_cast<Tracked*>(object));
    }
  }
  template <class T> static auto Stored(T&& argument) {
    using Plain = std::remove_cvref_t<T>;
    if constexpr (IsRef<Plain>) {
      return ToObject(argument.Get());
    } else if constexpr (std::is_convertible_v<T, std::string_view>) {
      return std::string(std::forward<T>(argument));
    } else {
      return Plain(std::forward<T>(argument));
    }
  }

  // Whether the argument is a T; if so it is put into `value`.
  template <class T> static bool Read(const Argument& argument, T& value) {
    if constexpr (IsRef<T>) {
      if (argument.type != &TypeId<Object>) return false;
      using Wanted = std::remove_pointer_t<decltype(value.Get())>;
      value = dynamic_cast<Wanted*>(static_cast<const Object*>(argument.value)->Get());
      return static_cast<bool>(value);
    } else {
      if (argument.type != &TypeId<T>) return false;
      value = *static_cast<const T*>(argument.value);
      return true;
    }
  }
  void ReportTooFar(unsigned index) const;

  Pack* m_pack = nullptr;
  unsigned m_next = 0;
};

template <class T> T EventParams::ElementAt(unsigned index) const {
  T value{};
  if (index < Count()) {
    Read(m_pack->arguments[index], value);
  } else {
    ReportTooFar(index);
  }
  return value;
}

template <class T> T EventParams::FirstOf() const {
  T value{};
  for (unsigned i = 0; i < Count(); ++i) {
    if (Read(m_pack->arguments[i], value)) break;
  }
  return value;
}

}  // namespace game

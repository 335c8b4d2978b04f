// How a TypeInfo comes from a class: the templates of Record.h.
#pragma once
#include <bit>
#include <cstring>
#include <map>
#include <tuple>
#include <utility>

#include "engine/assets/Members.h"

namespace engine {

struct Curve;
struct Key;

// Described once in Record.cpp, so that no other file compiles them.
template <> const TypeInfo& TypeOf<bool>();
template <> const TypeInfo& TypeOf<int>();
template <> const TypeInfo& TypeOf<float>();
template <> const TypeInfo& TypeOf<std::string>();
template <> const TypeInfo& TypeOf<Value>();
template <> const TypeInfo& TypeOf<LayerMask>();
template <> const TypeInfo& TypeOf<Vec2>();
template <> const TypeInfo& TypeOf<Vec3>();
template <> const TypeInfo& TypeOf<Vec4>();
template <> const TypeInfo& TypeOf<Quat>();
template <> const TypeInfo& TypeOf<Color>();
template <> const TypeInfo& TypeOf<Rect>();
template <> const TypeInfo& TypeOf<Bounds>();
template <> const TypeInfo& TypeOf<Ray>();
template <> const TypeInfo& TypeOf<Key>();
template <> const TypeInfo& TypeOf<Curve>();
template <> const TypeInfo& TypeOf<std::vector<std::string>>();

namespace reflection {

// "game::Outer::Inner<int>" -> "Inner<int>"
constexpr std::string_view WithoutScope(std::string_view name) {
  const std::size_t colon = name.substr(0, name.find('<')).rfind("::");
  return colon == std::string_view::npos ? name : name.substr(colon + 2);
}
// "m_title" -> "title"
constexpr std::string_view WithoutPrefix(std::string_view name) {
  if (name.starts_with("m_")) return name.substr(2);
  return name.starts_with('_') ? name.substr(1) : name;
}

// The compiler's own text of the template's argument.
template <class T> constexpr std::string_view TextOfType() {
  constexpr std::string_view text = __PRETTY_FUNCTION__;
  constexpr std::size_t from = text.find("T = ") + 4;
  return text.substr(from, text.find_first_of(";]", from) - from);
}
}  // namespace reflection

template <class T> constexpr std::string_view NameOf() { return reflection::WithoutScope(reflection::TextOfType<T>()); }

namespace reflection {

template <auto Member> constexpr std::string_view MemberName() {
  constexpr std::string_view text = __PRETTY_FUNCTION__;
  return WithoutPrefix(text.substr(text.rfind("::") + 2, text.rfind(']') - text.rfind("::") - 2));
}
template <auto Member> inline constexpr std::string_view memberName = MemberName<Member>();
// One function for all values of an enumeration keeps the compiler fast; the text is taken apart when it is needed.
template <class E, auto... Values> std::string_view TextOfValues() { return __PRETTY_FUNCTION__; }
inline constexpr int FirstEnumNumber = -8, EnumNumbers = 136;
template <class E, int... Numbers> std::string_view TextOfEnum(std::integer_sequence<int, Numbers...>) {
  return TextOfValues<E, static_cast<E>(Numbers + FirstEnumNumber)...>();
}
void ReadEnumNames(std::string_view compilersText, TypeInfo& type);

void Register(std::string_view name, const std::type_info& type, const TypeInfo& (*describe)());
template <class T> inline std::string_view registeredName = NameOf<T>();

// For integers and enumerations: whether the type can hold a number, and which number a value holds.
bool Fits(std::int64_t number, const TypeInfo& type);
std::int64_t ReadWhole(const void* from, const TypeInfo& type);
std::string_view NameOfNumber(const TypeInfo& type, std::int64_t number);
std::optional<std::int64_t> NumberOfName(const TypeInfo& type, std::string_view nameOrNumber, bool anyCase);

// Values on their way into and out of methods.
double ToNumber(const Value& value);
std::string ToText(const Value& value);
template <class T> inline constexpr bool IsText = std::is_same_v<T, std::string> || std::is_same_v<T, std::string_view>;

template <class T> auto FromValue(const Value& value) {
  if constexpr (std::is_same_v<T, Value>) {
    return value;
  } else if constexpr (IsText<T>) {
    return ToText(value);
  } else if constexpr (std::is_enum_v<T>) {
    return static_cast<T>(NumberOfName(TypeOf<T>(), ToText(value), false).value_or(0));
  } else if constexpr (std::is_same_v<T, bool>) {
    return ToNumber(value) != 0;
  } else if constexpr (std::is_floating_point_v<T>) {
    return static_cast<T>(ToNumber(value));
  } else {
    static_assert(std::is_integral_v<T>, "documents can only call methods with one simple argument");
    return static_cast<T>(ToInt(ToNumber(value)));
  }
}

template <class T> Value ToValue(const T& from) {
  if constexpr (std::is_same_v<T, Value> || std::is_same_v<T, bool>) {
    return from;
  } else if constexpr (IsText<T>) {
    return std::string(from);
  } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
    return static_cast<int>(from);
  } else if constexpr (std::is_floating_point_v<T>) {
    return static_cast<float>(from);
  } else {
    return {};
  }
}

template <class Method> struct Signature;
template <class C, class Result, class... Args> struct Signature<Result (C::*)(Args...)> {
  static_assert(sizeof...(Args) <= 1, "documents can only call methods with one simple argument");
  using Argument = std::decay_t<std::tuple_element_t<0, std::tuple<Args..., void>>>;
};
template <class C, class Result, class... Args> struct Signature<Result (C::*)(Args...) const>
    : Signature<Result (C::*)(Args...)> {};

template <class Argument> const TypeInfo& TypeOfMethod() {
  static const TypeInfo type = [] {
    TypeInfo method{.kind = TypeInfo::Kind::Method};
    if constexpr (IsText<Argument>) {
      method.item = &TypeOf<std::string>();
    } else if constexpr (!std::is_void_v<Argument>) {
      method.item = &TypeOf<Argument>();
    }
    return method;
  }();
  return type;
}

template <class... Args> struct EventListener {
  BoundMethod bound;
  void operator()(const Args&... args) const {
    if (!bound.receiver) return;
    void* object = dynamic_cast<void*>(bound.receiver.Get());
    if constexpr (sizeof...(Args) == 1) {
      if (bound.argument.index() == 0) return (*bound.method)(object, ToValue<std::decay_t<Args>...>(args...));
    }
    (*bound.method)(object, bound.argument);
  }
};

std::string Spelled(std::string_view name, Spelling spelling);
TypeInfo::Member& AddMember(TypeInfo& record, std::string_view name, const TypeInfo& type, std::ptrdiff_t offset);

// What a class's `Fields` is called with.
template <class R> class FieldList {
 public:
  explicit FieldList(TypeInfo& type) : m_type(type) {}

  template <class Member, class... More> void operator()(std::string_view name, Member member, More... more) const {
    if constexpr (std::is_member_function_pointer_v<Member>) {
      const TypeInfo& type = TypeOfMethod<typename Signature<Member>::Argument>();
      AddMember(m_type, name, type, 0).method = AnyMethod::Of<R>(member);
    } else {
      TypeInfo::Member& listed = AddField(name, member);
      (Add(listed, more), ...);
    }
  }
  template <Spelling spelling, auto... Members, class... More>
  void operator()(NameList<spelling, Members...>, More... more) const {
    ((*this)(Spelled(memberName<Members>, spelling), Members, more...), ...);
  }

 private:
  template <class C, class T> TypeInfo::Member& AddField(std::string_view name, T C::*field) const {
    T R::*own = field;
    return AddMember(m_type, name, TypeOf<T>(), std::bit_cast<std::ptrdiff_t>(own));
  }
  static void Add(TypeInfo::Member& listed, MayStayEmpty) { listed.optional = true; }
  template <class Method> static void Add(TypeInfo::Member& listed, Method changed) {
    listed.method = AnyMethod::Of<R>(changed);
  }

  TypeInfo& m_type;
};

template <std::size_t Size> void CopyBytes(void* to, const void* from) { std::memcpy(to, from, Size); }

template <class T> void DescribeCopy(TypeInfo& type) {
  if constexpr (std::is_trivially_copyable_v<T>) {
    type.copy = &CopyBytes<sizeof(T)>;  // one function for many types
  } else if constexpr (std::is_copy_assignable_v<T>) {
    type.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
  }
}

template <class... Components> std::vector<std::string> NamesOf(Beside<Components...>) {
  return {std::string(registeredName<Components>)...};
}

// A record, component, asset, enumeration or number.
template <class T> struct Description {
  static void Fill(TypeInfo& type) {
    if constexpr (std::is_enum_v<T>) {
      type.kind = TypeInfo::Kind::Enum;
      DescribeCopy<T>(type);
      ReadEnumNames(TextOfEnum<T>(std::make_integer_sequence<int, EnumNumbers>()), type);
      type.isSigned = std::is_signed_v<std::underlying_type_t<T>>;
    } else if constexpr (std::is_arithmetic_v<T>) {
      type.kind = std::is_integral_v<T> ? TypeInfo::Kind::Integer : TypeInfo::Kind::Real;
      DescribeCopy<T>(type);
      type.isSigned = std::is_signed_v<T>;
    } else {
      FillRecord(type);
    }
  }

  static void FillRecord(TypeInfo& type) {
    DescribeCopy<T>(type);
    if constexpr (requires { T::Fields(FieldList<T>(type)); }) {
      T::Fields(FieldList<T>(type));
    } else {
      static_assert(std::is_aggregate_v<T>, "only a plain struct needs no `Fields`");
      ForEachMember<T>([&type]<class Member>(std::string_view name, const Member&, std::ptrdiff_t offset) {
        AddMember(type, WithoutPrefix(name), TypeOf<Member>(), offset);
      });
    }
    if constexpr (std::is_base_of_v<Component, T>) Component::CommonFields(FieldList<T>(type));
    if constexpr (requires { typename T::Needs; }) type.needs = NamesOf(typename T::Needs());
    if constexpr (std::is_base_of_v<Tracked, T> && std::is_default_constructible_v<T>) {
      type.make = []() -> Tracked* { return new T; };
      if constexpr (std::is_base_of_v<Component, T>) type.component = &ComponentKindOf<T>;
    }
  }
};

template <class List, class Item> void DescribeList(TypeInfo& type) {
  static_assert(!std::is_same_v<Item, bool>,
                "std::vector<bool> has no items to point at; use a record or std::uint8_t");
  type.kind = TypeInfo::Kind::List;
  type.item = &TypeOf<Item>();
  if constexpr (std::is_copy_assignable_v<Item>) DescribeCopy<List>(type);
  type.items = [](void* list) -> TypeInfo::Items {
    return {static_cast<List*>(list)->data(), static_cast<List*>(list)->size()};
  };
  type.resize = [](void* list, std::size_t count) -> void* {
    *static_cast<List*>(list) = List();
    static_cast<List*>(list)->resize(count);
    return static_cast<List*>(list)->data();
  };
}
template <class Item> struct Description<std::vector<Item>> {
  static void Fill(TypeInfo& type) { DescribeList<std::vector<Item>, Item>(type); }
};

template <class Item> struct Description<std::optional<Item>> {
  static void Fill(TypeInfo& type) {
    using Box = std::optional<Item>;
    type.kind = TypeInfo::Kind::Optional;
    type.item = &TypeOf<Item>();
    if constexpr (std::is_copy_assignable_v<Item>) DescribeCopy<Box>(type);
    type.items = [](void* box) -> TypeInfo::Items {
      Box& optional = *static_cast<Box*>(box);
      return {optional ? &*optional : nullptr, optional ? 1u : 0u};
    };
    type.resize = [](void* box, std::size_t count) -> void* {
      static_cast<Box*>(box)->reset();
      return count ? &static_cast<Box*>(box)->emplace() : nullptr;
    };
  }
};

template <class Key, class Item> struct Description<std::map<Key, Item>> {
  using Map = std::map<Key, Item>;
  static void Fill(TypeInfo& type) {
    type.kind = TypeInfo::Kind::Map;
    type.key = &TypeOf<Key>();
    type.item = &TypeOf<Item>();
    if constexpr (std::is_copy_assignable_v<Item>) DescribeCopy<Map>(type);
    type.clear = [](void* map) { static_cast<Map*>(map)->clear(); };
    type.insert = [](void* map, std::string_view key) -> void* { return &(*static_cast<Map*>(map))[ToKey(key)]; };
    type.entries = [](void* map) {
      std::vector<std::pair<std::string, void*>> entries;
      for (auto& [key, item] : *static_cast<Map*>(map)) entries.emplace_back(ToString(key), &item);
      return entries;
    };
  }

 private:
  static Key ToKey(std::string_view key) {
    if constexpr (std::is_enum_v<Key>) {
      return *EnumValue<Key>(key);
    } else {
      return Key(key);
    }
  }
  static std::string ToString(const Key& key) {
    if constexpr (std::is_enum_v<Key>) {
      const std::string_view name = EnumName(key);
      return name.empty() ? std::to_string(static_cast<std::int64_t>(key)) : std::string(name);
    } else {
      return key;
    }
  }
};

template <class First, class Second> struct Description<std::pair<First, Second>> {
  static void Fill(TypeInfo& type) {
    using Pair = std::pair<First, Second>;
    DescribeCopy<Pair>(type);
    const FieldList<Pair> field(type);
    field("first", &Pair::first);
    field("second", &Pair::second);
  }
};

template <class T> struct Description<Ref<T>> {
  static void Fill(TypeInfo& type) {
    static_assert(sizeof(T) > 0, "a reference in `Fields` needs the header of the type that it refers to");
    type.kind = TypeInfo::Kind::Reference;
    type.name = registeredName<T>;
    type.mayHoldReferences = true;
    DescribeCopy<Ref<T>>(type);
    type.get = [](const void* reference) -> Tracked* {
      T* object = static_cast<const Ref<T>*>(reference)->Get();
      if constexpr (std::is_base_of_v<Tracked, T>) {
        return object;
      } else {
        return dynamic_cast<Tracked*>(object);
      }
    };
    type.set = [](void* reference, Tracked* object) {
      T* fitting = dynamic_cast<T*>(object);
      if (fitting || !object) *static_cast<Ref<T>*>(reference) = fitting;
      return fitting || !object;
    };
    type.fits = [](const Tracked& object) { return dynamic_cast<const T*>(&object) != nullptr; };
  }
};

template <class... Args> struct Description<Event<Args...>> {
  static void Fill(TypeInfo& type) {
    using Listener = EventListener<std::decay_t<Args>...>;
    type.kind = TypeInfo::Kind::Event;
    type.mayHoldReferences = true;
    type.listen = [](void* event, const BoundMethod& bound) {
      *static_cast<Event<Args...>*>(event) += Delegate<Args...>(bound.receiver.Get(), Listener{bound});
    };
    type.listeners = [](const void* event) {
      std::vector<BoundMethod> all;
      for (const Listener* listener : static_cast<const Event<Args...>*>(event)->template FindAll<Listener>()) {
        all.push_back(listener->bound);
      }
      return all;
    };
  }
};

void FinishDescription(TypeInfo& type);
template <class T> void Describe(TypeInfo& type) {
  type.name = registeredName<T>;
  type.size = sizeof(T);
  type.mayHoldReferences = true;  // as long as it isn't known: a record may hold a list of itself
  Description<T>::Fill(type);
  FinishDescription(type);
}

}  // namespace reflection

template <class T> const TypeInfo& TypeOf() {
  static const TypeInfo* type = nullptr;
  if (!type) {
    TypeInfo* fresh = new TypeInfo;
    type = fresh;
    reflection::Describe<T>(*fresh);
  }
  return *type;
}

template <class T> Registered<T>::Registered() {
  reflection::Register(reflection::registeredName<T>, typeid(T), &TypeOf<T>);
}
template <class T> Registered<T>::Registered(std::string_view name) {
  reflection::registeredName<T> = name;
  reflection::Register(name, typeid(T), &TypeOf<T>);
}

template <class E> std::string_view EnumName(E value) {
  return reflection::NameOfNumber(TypeOf<E>(), static_cast<std::int64_t>(value));
}
template <class E> std::optional<E> EnumValue(std::string_view nameOrNumber, bool anyCase) {
  const std::optional<std::int64_t> number = reflection::NumberOfName(TypeOf<E>(), nameOrNumber, anyCase);
  return number ? std::optional(static_cast<E>(*number)) : std::nullopt;
}

template <class T> bool ReadJson(std::string_view text, T& into) { return ReadJson(text, &into, TypeOf<T>()); }
template <class T> std::string WriteJson(const T& from, JsonStyle style) {
  return WriteJson(&from, TypeOf<T>(), style);
}

template <class R, class Method> AnyMethod AnyMethod::Of(Method method) {
  static_assert(sizeof method == sizeof m_method);
  AnyMethod any;
  std::memcpy(any.m_method.data(), &method, sizeof method);
  any.m_call = [](void* object, const MethodBytes& bytes, const Value& argument) {
    Method method;
    std::memcpy(&method, bytes.data(), sizeof method);
    using Argument = typename reflection::Signature<Method>::Argument;
    if constexpr (std::is_void_v<Argument>) {
      (static_cast<R*>(object)->*method)();
    } else {
      (static_cast<R*>(object)->*method)(reflection::FromValue<Argument>(argument));
    }
  };
  return any;
}

}  // namespace engine

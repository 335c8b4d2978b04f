#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/assets/TypeInfo.h"

namespace engine {

// Makes a component or designer asset known to documents. The last line of its .cpp:
//   static const Registered<Weapon> registered;
template <class T> struct Registered {
  Registered();
  explicit Registered(std::string_view name);
};

template <class T> const TypeInfo& TypeOf();
// Null: no type is registered by that name.
const TypeInfo* FindType(std::string_view registeredName);
const TypeInfo* FindType(const Tracked& object);
std::vector<const TypeInfo*> RegisteredTypes();  // sorted by name

// The class's name without its namespace.
template <class T> constexpr std::string_view NameOf();
const std::string& NameOf(const Tracked& object);

// The name of an enum's value; "": the value has none. Values below -8 or above 127 never have one.
template <class E> std::string_view EnumName(E value);
template <class E> std::optional<E> EnumValue(std::string_view nameOrNumber, bool anyCase = false);

struct JsonStyle {
  bool enumNames = false, indent = false;
  bool unsetMembers = true;  // an empty optional is written as null, not left out
};

// Sets the members of `into` that `text` names. False: a value doesn't fit; then nothing has changed, and a log line
// names the member. Unknown members are skipped, and so is null, but it empties an optional. An array replaces the
// whole list. Enums are given by name or number. Numbers, texts and booleans turn into each other if nothing is lost.
template <class T> [[nodiscard]] bool ReadJson(std::string_view text, T& into);
// Fields in listed order. Equal records give equal texts.
template <class T> std::string WriteJson(const T& from, JsonStyle style = {});

[[nodiscard]] bool ReadJson(std::string_view text, void* into, const TypeInfo& type);
std::string WriteJson(const void* from, const TypeInfo& type, JsonStyle style = {});

// Writes a registered field by name, in any spelling, and calls the method listed with it. False: no such field, or a
// bad value.
bool SetField(Tracked& object, std::string_view field, std::string_view json);

// A field of one to four numbers, for clips that write it each frame. Does nothing once its object is destroyed.
class Numbers {
 public:
  int count = 0;
  void Get(float* into) const;
  // Also calls the method listed with the field. A bool becomes true from 0.5 on.
  void Set(const float* from);

 private:
  friend std::optional<Numbers> FindNumbers(Tracked& object, std::string_view field);
  Ref<Tracked> m_owner;
  void* m_object = nullptr;
  const TypeInfo::Member* m_field = nullptr;
};
// None: there is no such field, or it isn't made of one to four numbers.
std::optional<Numbers> FindNumbers(Tracked& object, std::string_view field);

}  // namespace engine

#include "engine/assets/Record.inl"

#pragma once
#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Scene.h"

namespace engine {

// A method of any class, without an argument or with one that a Value can hold.
class AnyMethod {
 public:
  AnyMethod() = default;
  // R: the class of the objects that the method is called on. The method may be inherited.
  template <class R, class Method> static AnyMethod Of(Method method);

  explicit operator bool() const { return m_call != nullptr; }
  void operator()(void* object, const Value& argument = {}) const { m_call(object, m_method, argument); }

 private:
  using MethodBytes = std::array<std::uintptr_t, 2>;
  void (*m_call)(void*, const MethodBytes&, const Value&) = nullptr;
  MethodBytes m_method{};
};

// A method that a document bound to an event. It is called with `argument`; if that is empty, with what the event
// tells.
struct BoundMethod {
  Ref<Tracked> receiver;
  const AnyMethod* method = nullptr;
  Value argument;
};

// What is known of a type that documents and messages can hold.
struct TypeInfo {
  enum class Kind {
    Bool,
    Integer,
    Real,
    Text,
    Enum,
    Layers,
    Value,
    List,
    Map,
    Optional,
    Record,
    Reference,
    Event,
    Method
  };
  struct Member {
    std::string name;
    const TypeInfo* type = nullptr;
    bool optional = false;  // a reference that may stay empty
    std::ptrdiff_t offset = 0;
    AnyMethod method;  // of a field: called after it was written by name
  };
  struct Items {
    void* first;
    std::size_t count;
  };

  Kind kind = Kind::Record;
  std::string name;                 // of a Reference: the type that it wants
  const TypeInfo* item = nullptr;   // of a List, Map or Optional; of a Method: its argument, if any
  std::vector<Member> members;      // of a Record, component or asset, inherited ones first
  std::vector<std::string> values;  // names of an Enum
  std::vector<std::string> needs;   // components that must stand beside this one

  // Null: there is no such member.
  const Member* Find(std::string_view exactName) const;
  // As documents spell it: "_title", "m_Title", "Title" and "title" are one.
  const Member* FindAnySpelling(std::string_view memberName) const;

  // The rest is for those who read and write objects of a type known only at run time.
  std::size_t size = 0;
  bool isSigned = false;
  bool mayHoldReferences = false;
  std::vector<std::int64_t> numbers;  // of an Enum: the numbers that `values` stand for
  const TypeInfo* key = nullptr;      // of a Map: text or an enum

  void (*copy)(void* to, const void* from) = nullptr;  // null: a value is copied member by member
  Tracked* (*make)() = nullptr;                        // of a component or asset
  const ComponentKind* component = nullptr;

  // Set only for a List or Optional, whose items lie side by side.
  Items (*items)(void* list) = nullptr;
  void* (*resize)(void* list, std::size_t count) = nullptr;  // replaces all items by new ones; returns the first

  // Set only for a Map.
  void (*clear)(void* map) = nullptr;
  void* (*insert)(void* map, std::string_view key) = nullptr;  // an enum's `key` must be one of its names
  std::vector<std::pair<std::string, void*>> (*entries)(void* map) = nullptr;

  // Set only for a Reference.
  Tracked* (*get)(const void* reference) = nullptr;
  bool (*set)(void* reference, Tracked* object) = nullptr;  // false: the object has another type
  bool (*fits)(const Tracked& object) = nullptr;

  // Set only for an Event.
  void (*listen)(void* event, const BoundMethod& listener) = nullptr;
  std::vector<BoundMethod> (*listeners)(const void* event) = nullptr;
};

}  // namespace engine

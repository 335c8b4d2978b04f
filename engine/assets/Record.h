#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Math.h"

namespace engine {

template <class T> struct Registered {
  Registered();
  explicit Registered(std::string_view name);
};
struct TypeInfo {  // for the content checker, .ui files and clips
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
  } kind;
  std::string name;                // of a Reference: the type that it wants
  const TypeInfo* item = nullptr;  // of a List, Map or Optional
  struct Member {
    std::string name;
    const TypeInfo* type;
    bool optional;
  };
  std::vector<Member> members;             // of a Record, component or asset, inherited ones first
  std::vector<std::string> values, needs;  // names of an Enum; components that must stand beside this one
};
const TypeInfo* FindType(std::string_view registeredName);
template <class T> const TypeInfo& TypeOf();
inline constexpr struct MayStayEmpty {
} Optional{};  // field("_icon", &X::m_icon, Optional)
template <auto... Members> struct NameList {};
template <auto... Members> inline constexpr NameList<Members...> Names{};
// field(Names<&X::m_icon, &X::m_title, &X::OnOk>): listed as "icon", "title", "OnOk", taken from the members themselves (tried)
template <class... Components> struct Beside;  // in a class: using Needs = Beside<NetObject, Animator>;
template <class T> constexpr std::string_view NameOf();
std::string NameOf(const Tracked&);                     // class name, no namespace
template <class E> std::string_view EnumName(E value);  // "" when it has none
template <class E> std::optional<E> EnumValue(std::string_view nameOrNumber, bool anyCase = false);
struct JsonStyle {
  bool enumNames = false, indent = false;
};
template <class T> [[nodiscard]] bool ReadJson(std::string_view text, T& into);  // whole or not at all (rule 20)
template <class T> std::string WriteJson(const T& from, JsonStyle = {});
bool SetField(Tracked& object, std::string_view field, std::string_view json);  // by registered name
struct Numbers {  // a field of one to four numbers, for clips that write it each frame
  int count = 0;
  void Get(float* into) const;
  void Set(const float* from);  // Set calls the field's method; a bool is on from 0.5
};
std::optional<Numbers> FindNumbers(Tracked& object, std::string_view field);  // none: no such field, or of another kind

}  // namespace engine

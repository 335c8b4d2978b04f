#include "engine/assets/JsonReader.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/core/Log.h"
#include "engine/core/PlainText.h"

namespace engine {

namespace {

using Kind = TypeInfo::Kind;

void* At(void* record, const TypeInfo::Member& member) {
  return record ? static_cast<char*>(record) + member.offset : nullptr;
}

// Types that may be written as a row of values without names: everybody knows their order.
constexpr std::string_view Rows[] = {"Vec3",    "Vec4", "Quat",       "Color", "Key",
                                     "Padding", "Call", "Transition", "Blend", "Channel"};

std::optional<double> ToReal(const Json& from, const TypeInfo& type) {
  std::optional<double> real;
  if (from.is_number()) real = from.get<double>();
  if (from.is_boolean()) real = from.get<bool>();
  if (from.is_string()) real = ReadNumber<double>(from.get_ref<const std::string&>());
  const double limit =
      type.size == sizeof(float) ? double{std::numeric_limits<float>::max()} : std::numeric_limits<double>::max();
  return real && std::abs(*real) <= limit ? real : std::nullopt;
}

// The whole number as it is stored in a field of this type. None: it doesn't fit, or isn't whole.
std::optional<std::int64_t> ToInteger(const Json& from, const TypeInfo& type) {
  constexpr double ExactLimit = 9007199254740992;  // above it a double skips whole numbers
  if (from.is_number_unsigned()) {
    const auto number = from.get<std::uint64_t>();
    if (!type.isSigned && type.size == sizeof number) return static_cast<std::int64_t>(number);
    if (number > std::numeric_limits<std::int64_t>::max()) return std::nullopt;
  }
  std::optional<std::int64_t> integer;
  if (from.is_number_integer()) {
    integer = from.get<std::int64_t>();
  } else if (from.is_number_float()) {
    const double real = from.get<double>();
    if (std::trunc(real) == real && std::abs(real) <= ExactLimit) integer = static_cast<std::int64_t>(real);
  } else if (from.is_boolean()) {
    integer = from.get<bool>();
  } else if (from.is_string()) {
    integer = ReadNumber<std::int64_t>(from.get_ref<const std::string&>());
  }
  return integer && reflection::Fits(*integer, type) ? integer : std::nullopt;
}

std::optional<std::int64_t> ToEnum(const Json& from, const TypeInfo& type) {
  if (from.is_string()) return reflection::NumberOfName(type, from.get_ref<const std::string&>(), false);
  return ToInteger(from, type);
}

std::optional<bool> ToBool(const Json& from) {
  if (from.is_boolean()) return from.get<bool>();
  if (from == 0 || from == "false" || from == "False" || from == "0") return false;
  if (from == 1 || from == "true" || from == "True" || from == "1") return true;
  return std::nullopt;
}

std::optional<std::string> ToText(const Json& from) {
  if (from.is_string()) return from.get<std::string>();
  if (from.is_number() || from.is_boolean()) return from.dump();
  return std::nullopt;
}

std::optional<Value> ToValue(const Json& from) {
  if (from.is_null()) return Value();
  if (from.is_boolean()) return from.get<bool>();
  if (from.is_string()) return from.get<std::string>();
  if (const auto integer = from.is_number_integer() ? ToInteger(from, TypeOf<int>()) : std::nullopt) {
    return static_cast<int>(*integer);
  }
  const std::optional<double> real = from.is_number() ? ToReal(from, TypeOf<float>()) : std::nullopt;
  return real ? std::optional<Value>(static_cast<float>(*real)) : std::nullopt;
}

// Stores the value, unless `into` is null. False: there is no value.
template <class T, class From> bool Put(const std::optional<From>& value, void* into) {
  if (value && into) *static_cast<T*>(into) = static_cast<T>(*value);
  return value.has_value();
}

bool PutInteger(std::optional<std::int64_t> value, void* into, const TypeInfo& type) {
  if (value && into) std::memcpy(into, &*value, type.size);  // all our machines put the low byte first
  return value.has_value();
}

}  // namespace

// While this object lives, faults are told one name deeper: "weapon.sight".
class JsonReader::Inside {
 public:
  Inside(JsonReader& reader, std::string_view name) : m_place(reader.m_place), m_length(m_place.size()) {
    if (!m_place.empty() && name[0] != '[') m_place += '.';
    m_place += name;
  }
  ~Inside() { m_place.resize(m_length); }

 private:
  std::string& m_place;
  std::size_t m_length;
};

bool JsonReader::Fail(std::string what) {
  m_fault = m_place + ": " + std::move(what);
  if (m_mode == Mode::Document) Log::Error(m_fault);
  return false;
}

// Names the type, but not the value, which may be secret.
bool JsonReader::FailSimple(const Json& from, const TypeInfo& type) {
  return Fail(from.is_number() ? "the number doesn't fit into " + type.name
                               : "needs " + type.name + ", not this " + from.type_name());
}

bool JsonReader::Read(const Json& from, void* into, const TypeInfo& type) {
  switch (type.kind) {
    case Kind::Record: return from.is_array() ? ReadPlainList(from, into, type) : ReadFields(from, into, type);
    case Kind::List: return ReadList(from, into, type);
    case Kind::Map: return ReadMap(from, into, type);
    case Kind::Optional: return ReadOptional(from, into, type);
    case Kind::Layers: return ReadLayers(from, into);
    case Kind::Reference: return AddLink(from, into, type, {});
    case Kind::Event: return ReadListeners(from, into, type);
    case Kind::Method: return Fail("a method has no value");
    default: return ReadSimple(from, into, type) || FailSimple(from, type);
  }
}

bool JsonReader::ReadSimple(const Json& from, void* into, const TypeInfo& type) {
  switch (type.kind) {
    case Kind::Bool: return Put<bool>(ToBool(from), into);
    case Kind::Integer: return PutInteger(ToInteger(from, type), into, type);
    case Kind::Enum: return PutInteger(ToEnum(from, type), into, type);
    case Kind::Text: return Put<std::string>(ToText(from), into);
    case Kind::Value: return Put<Value>(ToValue(from), into);
    case Kind::Real:
      return type.size == sizeof(float) ? Put<float>(ToReal(from, type), into) : Put<double>(ToReal(from, type), into);
    default: return false;
  }
}

bool JsonReader::ReadMember(const Json& from, void* record, const TypeInfo::Member& member) {
  if (from.is_null() && member.type->kind != Kind::Optional) return true;
  const Inside inside(*this, member.name);
  return Read(from, At(record, member), *member.type);
}

// A member may come twice, in two spellings: from a template, and from the document that changes the template. Only the
// last one is read: if both were lists, references into the first would point to nothing once the last replaces it.
bool JsonReader::ReadFields(const Json& from, void* into, const TypeInfo& type) {
  if (!from.is_object()) return Fail("needs " + type.name + ", not " + from.type_name());
  const bool isDocument = m_mode == Mode::Document;
  std::vector<const Json*> values(type.members.size());
  for (const auto& [name, value] : from.items()) {
    const TypeInfo::Member* member = isDocument ? type.FindAnySpelling(name) : type.Find(name);
    if (member) {
      values[static_cast<std::size_t>(member - type.members.data())] = &value;
    } else if (isDocument) {
      Fail(type.name + " has no field " + name);
    }
  }
  for (std::size_t i = 0; i < values.size(); ++i) {
    if (values[i] && !GoesOn(ReadMember(*values[i], into, type.members[i]))) return false;
  }
  return true;
}

bool JsonReader::ReadPlainList(const Json& from, void* into, const TypeInfo& type) {
  if (&type == &TypeOf<Quat>() && from.size() == 3) {
    Vec3 angles(0);
    if (!Read(from, &angles, TypeOf<Vec3>())) return false;
    if (into) *static_cast<Quat*>(into) = FromEuler(angles);
    return true;
  }
  if (from.size() > type.members.size()) return Fail(type.name + " has fewer fields");
  // Three or more values need names: nobody could tell which is which, and a new member would shift those behind it.
  if (m_mode == Mode::Document && from.size() > 2 && std::ranges::find(Rows, type.name) == std::end(Rows))
    return Fail(type.name + " needs its values' names");
  for (std::size_t i = 0; i < from.size(); ++i) {
    if (!GoesOn(ReadMember(from[i], into, type.members[i]))) return false;
  }
  return true;
}

bool JsonReader::ReadList(const Json& from, void* into, const TypeInfo& type) {
  if (!from.is_array()) return Fail("needs a list, not " + std::string(from.type_name()));
  char* item = into ? static_cast<char*>(type.resize(into, from.size())) : nullptr;
  for (std::size_t i = 0; i < from.size(); ++i) {
    const Inside inside(*this, "[" + std::to_string(i) + "]");
    if (!from[i].is_null() && !GoesOn(Read(from[i], item, *type.item))) return false;
    if (item) item += type.item->size;
  }
  return true;
}

bool JsonReader::ReadMap(const Json& from, void* into, const TypeInfo& type) {
  if (!from.is_object()) return Fail("needs an object, not " + std::string(from.type_name()));
  if (into) type.clear(into);
  for (const auto& [name, value] : from.items()) {
    const Inside inside(*this, name);
    if (type.key->kind == Kind::Enum && !reflection::NumberOfName(*type.key, name, false)) {
      if (!GoesOn(Fail("no such " + type.key->name))) return false;
    } else {
      void* item = into ? type.insert(into, name) : nullptr;
      if (!value.is_null() && !GoesOn(Read(value, item, *type.item))) return false;
    }
  }
  return true;
}

bool JsonReader::ReadOptional(const Json& from, void* into, const TypeInfo& type) {
  if (!from.is_null()) return Read(from, into ? type.resize(into, 1) : nullptr, *type.item);
  if (into) type.resize(into, 0);
  return true;
}

// `from` is a number, or the names of the layers.
bool JsonReader::ReadLayers(const Json& from, void* into) {
  LayerMask mask;
  if (from.is_array() || from.is_string()) {
    for (const Json& name : from.is_string() ? Json::array({from}) : from) {
      const int layer = name.is_string() ? Layers::Index(name.get_ref<const std::string&>()) : -1;
      if (layer < 0 || layer > 31) return Fail("no layer " + name.dump());
      mask.bits |= 1u << layer;
    }
  } else {
    const std::optional<std::int64_t> bits = ToInteger(from, TypeOf<std::uint32_t>());
    if (!bits) return Fail("needs layers, not " + std::string(from.type_name()));
    mask.bits = static_cast<std::uint32_t>(*bits);
  }
  if (into) *static_cast<LayerMask*>(into) = mask;
  return true;
}

// Each listener is "path:Component.Method", or a pair of that and the argument.
bool JsonReader::ReadListeners(const Json& from, void* into, const TypeInfo& type) {
  if (!from.is_array()) return Fail("needs a list of listeners, not " + std::string(from.type_name()));
  for (const Json& listener : from) {
    const bool isPair = listener.is_array() && listener.size() == 2;
    const std::optional<Value> argument = isPair ? ToValue(listener[1]) : Value();
    if (!argument) return Fail("a listener's argument must be simple");
    if (!GoesOn(AddLink(isPair ? listener[0] : listener, into, type, *argument))) return false;
  }
  return true;
}

bool JsonReader::AddLink(const Json& path, void* into, const TypeInfo& type, Value argument) {
  if (!path.is_string()) return Fail("needs a path, not " + std::string(path.type_name()));
  if (into) links.push_back({into, &type, path.get<std::string>(), std::move(argument), m_place});
  return true;
}

}  // namespace engine

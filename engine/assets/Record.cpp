#include "engine/assets/Record.h"

#include <cxxabi.h>

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <typeindex>
#include <unordered_map>

#include "engine/assets/Curve.h"
#include "engine/core/PlainText.h"

namespace engine {

namespace {

struct RegisteredType {
  const std::type_info* type;
  const TypeInfo& (*describe)();
};

struct Registry {
  std::map<std::string_view, RegisteredType> byName;
  std::unordered_map<const std::type_info*, const TypeInfo& (*)()> byType;
};

Registry& AllTypes() {
  static Registry& registry = *new Registry;
  return registry;
}

bool SameMember(std::string_view a, std::string_view b) {
  a = reflection::WithoutPrefix(a);
  b = reflection::WithoutPrefix(b);
  return a.size() == b.size() && !a.empty() && a.substr(1) == b.substr(1) &&
         IsSameIgnoringCase(a.substr(0, 1), b.substr(0, 1));
}

template <class T, class... Fields>
TypeInfo DescribeFields(std::string_view name, std::initializer_list<std::string_view> names, Fields... fields) {
  TypeInfo type{.name = std::string(name), .size = sizeof(T)};
  reflection::DescribeCopy<T>(type);
  const reflection::FieldList<T> field(type);
  const std::string_view* next = names.begin();
  (field(*next++, fields), ...);
  return type;
}

template <class T> TypeInfo DescribeSimple(TypeInfo::Kind kind, std::string_view name) {
  TypeInfo type{.kind = kind, .name = std::string(name), .size = sizeof(T), .isSigned = true};
  reflection::DescribeCopy<T>(type);
  return type;
}

}  // namespace

template <> const TypeInfo& TypeOf<bool>() {
  static const TypeInfo type = DescribeSimple<bool>(TypeInfo::Kind::Bool, "bool");
  return type;
}
template <> const TypeInfo& TypeOf<int>() {
  static const TypeInfo type = DescribeSimple<int>(TypeInfo::Kind::Integer, "int");
  return type;
}
template <> const TypeInfo& TypeOf<float>() {
  static const TypeInfo type = DescribeSimple<float>(TypeInfo::Kind::Real, "float");
  return type;
}
template <> const TypeInfo& TypeOf<std::string>() {
  static const TypeInfo type = DescribeSimple<std::string>(TypeInfo::Kind::Text, "text");
  return type;
}
template <> const TypeInfo& TypeOf<Value>() {
  static const TypeInfo type = DescribeSimple<Value>(TypeInfo::Kind::Value, "Value");
  return type;
}
template <> const TypeInfo& TypeOf<LayerMask>() {
  static const TypeInfo type = DescribeSimple<LayerMask>(TypeInfo::Kind::Layers, "LayerMask");
  return type;
}
template <> const TypeInfo& TypeOf<Vec2>() {
  static const TypeInfo type = DescribeFields<Vec2>("Vec2", {"x", "y"}, &Vec2::x, &Vec2::y);
  return type;
}
template <> const TypeInfo& TypeOf<Vec3>() {
  static const TypeInfo type = DescribeFields<Vec3>("Vec3", {"x", "y", "z"}, &Vec3::x, &Vec3::y, &Vec3::z);
  return type;
}
template <> const TypeInfo& TypeOf<Vec4>() {
  static const TypeInfo type =
      DescribeFields<Vec4>("Vec4", {"x", "y", "z", "w"}, &Vec4::x, &Vec4::y, &Vec4::z, &Vec4::w);
  return type;
}
template <> const TypeInfo& TypeOf<Quat>() {
  static const TypeInfo type =
      DescribeFields<Quat>("Quat", {"x", "y", "z", "w"}, &Quat::x, &Quat::y, &Quat::z, &Quat::w);
  return type;
}
template <> const TypeInfo& TypeOf<Color>() {
  static const TypeInfo type =
      DescribeFields<Color>("Color", {"r", "g", "b", "a"}, &Color::r, &Color::g, &Color::b, &Color::a);
  return type;
}
template <> const TypeInfo& TypeOf<Rect>() {
  static const TypeInfo type = DescribeFields<Rect>("Rect", {"min", "size"}, &Rect::min, &Rect::size);
  return type;
}
template <> const TypeInfo& TypeOf<Bounds>() {
  static const TypeInfo type = DescribeFields<Bounds>("Bounds", {"min", "max"}, &Bounds::min, &Bounds::max);
  return type;
}
template <> const TypeInfo& TypeOf<Ray>() {
  static const TypeInfo type = DescribeFields<Ray>("Ray", {"origin", "direction"}, &Ray::origin, &Ray::direction);
  return type;
}
template <> const TypeInfo& TypeOf<Key>() {
  static const TypeInfo type =
      DescribeFields<Key>("Key", {"time", "value", "in", "out"}, &Key::time, &Key::value, &Key::in, &Key::out);
  return type;
}
template <> const TypeInfo& TypeOf<Curve>() {
  static const TypeInfo type = [] {
    TypeInfo curve{.name = "Curve", .size = sizeof(Curve)};
    reflection::DescribeList<Curve, Key>(curve);
    return curve;
  }();
  return type;
}
template <> const TypeInfo& TypeOf<std::vector<std::string>>() {
  static const TypeInfo type = [] {
    TypeInfo list{.name = "list of text", .size = sizeof(std::vector<std::string>)};
    reflection::DescribeList<std::vector<std::string>, std::string>(list);
    return list;
  }();
  return type;
}

const TypeInfo::Member* TypeInfo::Find(std::string_view exactName) const {
  for (const Member& member : members) {
    if (member.name == exactName) return &member;
  }
  return nullptr;
}

const TypeInfo::Member* TypeInfo::FindAnySpelling(std::string_view memberName) const {
  if (const Member* exact = Find(memberName)) return exact;
  for (const Member& member : members) {
    if (SameMember(member.name, memberName)) return &member;
  }
  return nullptr;
}

const TypeInfo* FindType(std::string_view name) {
  const auto found = AllTypes().byName.find(name);
  return found == AllTypes().byName.end() ? nullptr : &found->second.describe();
}

const TypeInfo* FindType(const Tracked& object) {
  const auto found = AllTypes().byType.find(&typeid(object));
  return found == AllTypes().byType.end() ? nullptr : &found->second();
}

std::vector<const TypeInfo*> RegisteredTypes() {
  std::vector<const TypeInfo*> all;
  for (const auto& [name, type] : AllTypes().byName) all.push_back(&type.describe());
  return all;
}

const std::string& NameOf(const Tracked& object) {
  static auto& names = *new std::unordered_map<std::type_index, std::string>;
  std::string& known = names[typeid(object)];
  if (!known.empty()) return known;
  const std::unique_ptr<char, void (*)(void*)> name(
      abi::__cxa_demangle(typeid(object).name(), nullptr, nullptr, nullptr), std::free);
  return known = reflection::WithoutScope(name ? name.get() : typeid(object).name());
}

namespace reflection {

void Register(std::string_view name, const std::type_info& type, const TypeInfo& (*describe)()) {
  if (!AllTypes().byName.emplace(name, RegisteredType{&type, describe}).second) {
    std::fprintf(stderr, "Two types are registered as %.*s\n", static_cast<int>(name.size()), name.data());
    std::abort();
  }
  AllTypes().byType.emplace(&type, describe);
}

std::string Spelled(std::string_view name, Spelling spelling) {
  if (spelling == Spelling::AsItIs) return std::string(name);
  std::string spelled;
  for (const char letter : name) {
    const bool isCapital = letter >= 'A' && letter <= 'Z', isFirst = spelled.empty();
    if (spelling == Spelling::Snake && isCapital && !isFirst) spelled += '_';
    const bool becomesSmall = isCapital && (isFirst || spelling == Spelling::Snake);
    spelled += static_cast<char>(becomesSmall ? letter - 'A' + 'a' : letter);
  }
  return spelled;
}

TypeInfo::Member& AddMember(TypeInfo& record, std::string_view name, const TypeInfo& type, std::ptrdiff_t offset) {
  return record.members.emplace_back(TypeInfo::Member{.name = std::string(name), .type = &type, .offset = offset});
}

void FinishDescription(TypeInfo& type) {
  using Kind = TypeInfo::Kind;
  type.mayHoldReferences = type.kind == Kind::Reference || type.kind == Kind::Event ||
                           (type.item && type.item->mayHoldReferences) ||
                           std::any_of(type.members.begin(), type.members.end(),
                                       [](const TypeInfo::Member& member) { return member.type->mayHoldReferences; });
}

// "... Values = <(Side)255, Side::Left, Side::Right, (Side)3>]": a number in place of a name means
// that there is none.
void ReadEnumNames(std::string_view text, TypeInfo& type) {
  text.remove_prefix(text.find("Values = ") + std::string_view("Values = <").size());
  for (int number = FirstEnumNumber; number < FirstEnumNumber + EnumNumbers; ++number) {
    const std::string_view value = text.substr(0, text.find_first_of(",>"));
    text.remove_prefix(std::min(text.size(), value.size() + 2));
    const std::string_view name = value.substr(value.find_last_of(":)") + 1);
    if (name.empty() || name[0] == '-' || (name[0] >= '0' && name[0] <= '9')) continue;
    type.values.emplace_back(name);
    type.numbers.push_back(number);
  }
}

std::string_view NameOfNumber(const TypeInfo& type, std::int64_t number) {
  const auto found = std::find(type.numbers.begin(), type.numbers.end(), number);
  return found == type.numbers.end() ? std::string_view()
                                     : type.values[static_cast<std::size_t>(found - type.numbers.begin())];
}

std::optional<std::int64_t> NumberOfName(const TypeInfo& type, std::string_view name, bool anyCase) {
  for (std::size_t i = 0; i < type.values.size(); ++i) {
    if (type.values[i] == name || (anyCase && IsSameIgnoringCase(type.values[i], name))) return type.numbers[i];
  }
  const std::optional<std::int64_t> number = ReadNumber<std::int64_t>(name);
  return number && Fits(*number, type) ? number : std::nullopt;
}

bool Fits(std::int64_t number, const TypeInfo& type) {
  const int bits = static_cast<int>(type.size) * 8;
  if (!type.isSigned && number < 0) return false;
  if (bits == 64) return true;
  const std::int64_t limit = std::int64_t{1} << (type.isSigned ? bits - 1 : bits);
  return number < limit && number >= -limit;
}

std::int64_t ReadWhole(const void* from, const TypeInfo& type) {
  std::uint64_t bits = 0;
  std::memcpy(&bits, from, type.size);  // all our machines put the low byte first
  const int unused = 64 - 8 * static_cast<int>(type.size);
  const auto whole = static_cast<std::int64_t>(bits << unused);
  return type.isSigned ? whole >> unused : static_cast<std::int64_t>(bits);
}

double ToNumber(const Value& value) {
  if (const bool* flag = std::get_if<bool>(&value)) return *flag;
  if (const int* integer = std::get_if<int>(&value)) return *integer;
  if (const float* real = std::get_if<float>(&value)) return *real;
  if (const std::string* text = std::get_if<std::string>(&value)) return std::strtod(text->c_str(), nullptr);
  return 0;
}

std::string ToText(const Value& value) {
  if (const std::string* text = std::get_if<std::string>(&value)) return *text;
  if (const bool* flag = std::get_if<bool>(&value)) return *flag ? "true" : "false";
  if (const int* integer = std::get_if<int>(&value)) return std::to_string(*integer);
  if (const float* real = std::get_if<float>(&value)) {
    char text[32];
    return std::string(text, std::to_chars(text, text + sizeof text, *real).ptr);
  }
  return "";
}

}  // namespace reflection

}  // namespace engine

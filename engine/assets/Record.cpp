/*
 * Keeps the table of described types and the small conversions that reading and writing by
 * description rest on. Each TypeOf specialization builds its TypeInfo once, in a static of the
 * helper it calls, and then hands out that same object. Register files only a function that
 * describes the type, and FindType calls it, so a description is built when it is first asked for
 * and not at registration. The functions in reflection fill in descriptions and turn enum names,
 * whole numbers and Values into one another.
 */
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

using Describe = const TypeInfo& (*)();
// Both maps lead to the same describe functions. The keys of byName are views, so the registered
// names must outlive the table, and its order is what sorts RegisteredTypes. The keys of byType
// are addresses, so a type is found only by the very type_info object it was filed with.
struct Registry {
  std::map<std::string_view, Describe> byName;
  std::unordered_map<const std::type_info*, Describe> byType;
};

// Made on the first call, so static objects in other files can register before this file's own
// statics are set up. It is never deleted, so lookups still work while statics are destroyed at
// exit.
Registry& AllTypes() {
  static Registry& registry = *new Registry;
  return registry;
}

// Only the first letter may differ in case: "m_Next" finds m_next because N matches n and "ext" is
// equal. The check for an empty name comes before substr(1), which would throw on it; equal sizes
// make that one check cover both names.
bool SameMember(std::string_view a, std::string_view b) {
  a = reflection::WithoutPrefix(a);
  b = reflection::WithoutPrefix(b);
  return a.size() == b.size() && !a.empty() && a.substr(1) == b.substr(1) &&
         IsSameIgnoringCase(a.substr(0, 1), b.substr(0, 1));
}

// The static belongs to T alone, so the kind and name of the first call stay; each T needs a
// single caller.
template <class T> const TypeInfo& Simple(TypeInfo::Kind kind, const char* name) {
  static const TypeInfo type = [&] {
    TypeInfo simple{.kind = kind, .name = name, .size = sizeof(T), .isSigned = true};
    reflection::DescribeCopy<T>(simple);
    return simple;
  }();
  return type;
}

// Members are described in the order of the template arguments, which is also the order WriteJson
// writes them in.
template <class T, auto... Members> const TypeInfo& RecordOf(const char* name) {
  static const TypeInfo type = [&] {
    TypeInfo record{.name = name, .size = sizeof(T)};
    reflection::DescribeCopy<T>(record);
    const reflection::FieldList<T> field(record);
    field(Names<Members...>);
    return record;
  }();
  return type;
}

// The element type comes from List::value_type, so Curve is described as a list just like a
// std::vector and is written as an array.
template <class List> const TypeInfo& ListOf(const char* name) {
  static const TypeInfo type = [&] {
    TypeInfo list{.name = name, .size = sizeof(List)};
    reflection::DescribeList<List, typename List::value_type>(list);
    return list;
  }();
  return type;
}

using Kind = TypeInfo::Kind;

}  // namespace

template <> const TypeInfo& TypeOf<bool>() { return Simple<bool>(Kind::Bool, "bool"); }
template <> const TypeInfo& TypeOf<int>() { return Simple<int>(Kind::Integer, "int"); }
template <> const TypeInfo& TypeOf<float>() { return Simple<float>(Kind::Real, "float"); }
template <> const TypeInfo& TypeOf<std::string>() { return Simple<std::string>(Kind::Text, "text"); }
template <> const TypeInfo& TypeOf<Value>() { return Simple<Value>(Kind::Value, "Value"); }
template <> const TypeInfo& TypeOf<LayerMask>() { return Simple<LayerMask>(Kind::Layers, "LayerMask"); }
template <> const TypeInfo& TypeOf<Vec2>() { return RecordOf<Vec2, &Vec2::x, &Vec2::y>("Vec2"); }
template <> const TypeInfo& TypeOf<Vec3>() { return RecordOf<Vec3, &Vec3::x, &Vec3::y, &Vec3::z>("Vec3"); }
template <> const TypeInfo& TypeOf<Vec4>() { return RecordOf<Vec4, &Vec4::x, &Vec4::y, &Vec4::z, &Vec4::w>("Vec4"); }
template <> const TypeInfo& TypeOf<Quat>() { return RecordOf<Quat, &Quat::x, &Quat::y, &Quat::z, &Quat::w>("Quat"); }
template <> const TypeInfo& TypeOf<Color>() {
  return RecordOf<Color, &Color::r, &Color::g, &Color::b, &Color::a>("Color");
}
template <> const TypeInfo& TypeOf<Rect>() { return RecordOf<Rect, &Rect::min, &Rect::size>("Rect"); }
template <> const TypeInfo& TypeOf<Bounds>() { return RecordOf<Bounds, &Bounds::min, &Bounds::max>("Bounds"); }
template <> const TypeInfo& TypeOf<Ray>() { return RecordOf<Ray, &Ray::origin, &Ray::direction>("Ray"); }
template <> const TypeInfo& TypeOf<Key>() { return RecordOf<Key, &Key::time, &Key::value, &Key::in, &Key::out>("Key"); }
template <> const TypeInfo& TypeOf<Curve>() { return ListOf<Curve>("Curve"); }
template <> const TypeInfo& TypeOf<std::vector<std::string>>() {
  return ListOf<std::vector<std::string>>("list of text");
}

// The result points into `members` and is valid only until that vector changes.
const TypeInfo::Member* TypeInfo::Find(std::string_view exactName) const {
  for (const Member& member : members) {
    if (member.name == exactName) return &member;
  }
  return nullptr;
}

// The exact name is tried on all members first. Otherwise an earlier member that merely resembles
// the name would hide the one spelled exactly so. Among several that resemble it, the first listed
// wins.
const TypeInfo::Member* TypeInfo::FindAnySpelling(std::string_view memberName) const {
  if (const Member* exact = Find(memberName)) return exact;
  for (const Member& member : members) {
    if (SameMember(member.name, memberName)) return &member;
  }
  return nullptr;
}

const TypeInfo* FindType(std::string_view name) {
  const auto found = AllTypes().byName.find(name);
  return found == AllTypes().byName.end() ? nullptr : &found->second();
}

// Looks up the object's own class. A class derived from a registered one isn't found unless it is
// registered too.
const TypeInfo* FindType(const Tracked& object) {
  const auto found = AllTypes().byType.find(&typeid(object));
  return found == AllTypes().byType.end() ? nullptr : &found->second();
}

std::vector<const TypeInfo*> RegisteredTypes() {
  std::vector<const TypeInfo*> all;
  for (const auto& [name, describe] : AllTypes().byName) all.push_back(&describe());
  return all;
}

const std::string& NameOf(const Tracked& object) {
  static auto& names = *new std::unordered_map<std::type_index, std::string>;
  // An empty text means that this class is asked for the first time. The reference stays good when
  // the map grows, since an unordered_map doesn't move its elements.
  std::string& known = names[typeid(object)];
  if (!known.empty()) return known;
  // __cxa_demangle allocates with malloc, hence std::free. It gives null on failure, and then the
  // raw type name is used.
  const std::unique_ptr<char, void (*)(void*)> name(
      abi::__cxa_demangle(typeid(object).name(), nullptr, nullptr, nullptr), std::free);
  return known = reflection::WithoutScope(name ? name.get() : typeid(object).name());
}

namespace reflection {

// A name taken twice ends the program, since documents couldn't tell the two types apart. A second
// name for the same type is filed by name only; byType keeps the first function.
void Register(std::string_view name, const std::type_info& type, const TypeInfo& (*describe)()) {
  if (!AllTypes().byName.emplace(name, describe).second) {
    std::fprintf(stderr, "Two types are registered as %.*s\n", static_cast<int>(name.size()), name.data());
    std::abort();
  }
  AllTypes().byType.emplace(&type, describe);
}

// "MaxSpeed" becomes "max_speed" in Snake and "maxSpeed" in the remaining spelling. Each capital
// counts as a new word, so "UIScale" becomes "u_i_scale".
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

// The returned reference is valid only until the next member is added, because the vector may
// move. `type` is kept by address and must outlive the record.
TypeInfo::Member& AddMember(TypeInfo& record, std::string_view name, const TypeInfo& type, std::ptrdiff_t offset) {
  return record.members.emplace_back(TypeInfo::Member{.name = std::string(name), .type = &type, .offset = offset});
}

// Call it once the members and the item are set and finished themselves: it reads their flags and
// looks no deeper than one level.
void FinishDescription(TypeInfo& type) {
  type.mayHoldReferences = type.kind == Kind::Reference || type.kind == Kind::Event ||
                           (type.item && type.item->mayHoldReferences) ||
                           std::any_of(type.members.begin(), type.members.end(),
                                       [](const TypeInfo::Member& member) { return member.type->mayHoldReferences; });
}

// `text` ends like "Values = <(Side)255, Side::Left, Side::Right, (Side)3>]": where it has a number, that value has no
// name.
void ReadEnumNames(std::string_view text, TypeInfo& type) {
  text.remove_prefix(text.find("Values = ") + std::string_view("Values = <").size());
  // The text holds one entry for each number, in rising order, so the entry's place gives its
  // number and nameless entries must be counted too.
  for (int number = FirstEnumNumber; number < FirstEnumNumber + EnumNumbers; ++number) {
    const std::string_view value = text.substr(0, text.find_first_of(",>"));
    // Skips the value and the two characters after it, ", " or the closing ">]".
    text.remove_prefix(std::min(text.size(), value.size() + 2));
    // "Side::Left" gives "Left" and "(Side)3" gives "3", which is then skipped as a number.
    // Without ':' or ')' the search gives npos, and npos + 1 is 0, so the whole value is kept.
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

// Names go before numbers. For an enum of one unsigned byte, "5" is accepted even if 5 has no
// name, while "256" is refused by Fits.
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
  // Leaves early because the shifts below would overflow at 64 bits. For one byte the limit is 128
  // if signed, allowing -128 to 127, and 256 if not.
  if (bits == 64) return true;
  const std::int64_t limit = std::int64_t{1} << (type.isSigned ? bits - 1 : bits);
  return number < limit && number >= -limit;
}

// The size must be 1 to 8 bytes. For a signed byte 0xFF, shifting left by 56 puts its sign bit on
// top, and shifting back fills the upper bits with it, giving -1. Unsigned 64-bit values above the
// signed maximum come out negative.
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
  // Takes the number the text begins with, so "12 apples" gives 12 and a text without one gives 0.
  if (const std::string* text = std::get_if<std::string>(&value)) return std::strtod(text->c_str(), nullptr);
  return 0;
}

std::string ToText(const Value& value) {
  if (const std::string* text = std::get_if<std::string>(&value)) return *text;
  if (const bool* flag = std::get_if<bool>(&value)) return *flag ? "true" : "false";
  if (const int* integer = std::get_if<int>(&value)) return std::to_string(*integer);
  if (const float* real = std::get_if<float>(&value)) {
    char text[32];
    // to_chars writes the shortest digits that read back as the same float, 0.1f as "0.1", and no
    // closing zero, so the end must come from ptr.
    return std::string(text, std::to_chars(text, text + sizeof text, *real).ptr);
  }
  return "";
}

}  // namespace reflection

}  // namespace engine

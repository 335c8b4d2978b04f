// Fields of living objects by name, for tools and clips.

#include "engine/assets/JsonReader.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

using Kind = TypeInfo::Kind;

bool IsNumber(const TypeInfo& type) {
  return type.kind == Kind::Real || type.kind == Kind::Integer || type.kind == Kind::Enum || type.kind == Kind::Bool;
}

// How many floats stand for a value, 0 if it can't be used so. A record of three Real members
// gives 3; one with an Integer member, or with more than four members, gives 0.
int CountNumbers(const TypeInfo& type) {
  if (IsNumber(type)) return 1;
  if (type.kind != Kind::Record || type.members.size() > 4) return 0;
  for (const TypeInfo::Member& member : type.members) {
    if (member.type->kind != Kind::Real) return 0;
  }
  return static_cast<int>(type.members.size());
}

// Real covers float and double, told apart by size. Whole numbers above 2^24 may lose their last
// digits as a float.
float GetNumber(const void* from, const TypeInfo& type) {
  if (type.kind == Kind::Real && type.size == sizeof(float)) return *static_cast<const float*>(from);
  if (type.kind == Kind::Real) return static_cast<float>(*static_cast<const double*>(from));
  return static_cast<float>(reflection::ReadWhole(from, type));
}

// Bools turn true from 0.5 on. Integers and enums round half to even, so 2.5 gives 2 and 3.5 gives
// 4; a result outside the type's range leaves the field as it was.
void SetNumber(void* to, const TypeInfo& type, float value) {
  if (type.kind == Kind::Real && type.size == sizeof(float)) {
    *static_cast<float*>(to) = value;
  } else if (type.kind == Kind::Real) {
    *static_cast<double*>(to) = value;
  } else if (type.kind == Kind::Bool) {
    *static_cast<bool*>(to) = value >= 0.5f;
  } else if (const std::int64_t whole = RoundHalfEven(value); reflection::Fits(whole, type)) {
    std::memcpy(to, &whole, type.size);
  }
}

// An empty path needs no search. A component's links are searched from its object, those of other
// owners among assets.
bool ResolveField(const DocumentLink& link, Tracked& owner) {
  if (link.path.empty()) return true;
  const auto* component = dynamic_cast<const Component*>(&owner);
  return component ? SetReferenceFrom(link, component->Object()) : SetReferenceToAsset(link);
}

}  // namespace

bool SetField(Tracked& object, std::string_view name, std::string_view text) {
  const TypeInfo* type = FindType(object);
  const TypeInfo::Member* field = type ? type->FindAnySpelling(name) : nullptr;
  const std::optional<Json> json = ParseJson(text);
  const std::string place = NameOf(object) + "." + std::string(name);
  if (!field || field->type->kind == Kind::Method || !json) {
    Log::Error(place + (json ? ": no such field" : ": this is no JSON"));
    return false;
  }
  // A first pass without a target finds faults in the JSON before anything is written, so a bad
  // value can't leave the field half changed.
  JsonReader check(JsonReader::Mode::Check, NameOf(object));
  if (!check.ReadMember(*json, nullptr, *field)) {
    Log::Error(check.Fault());
    return false;
  }
  void* record = dynamic_cast<void*>(&object);
  JsonReader reader(JsonReader::Mode::Write);
  reader.ReadMember(*json, record, *field);
  // The reader only collects links; they are resolved here, after the plain values are in.
  for (const DocumentLink& link : reader.links) {
    if (ResolveField(link, object)) continue;
    Log::Error(place + ": nothing fits " + link.path);
    return false;
  }
  // Comes last, so the method sees the new value with its references.
  if (field->method) field->method(record);
  return true;
}

std::optional<Numbers> FindNumbers(Tracked& object, std::string_view name) {
  const TypeInfo* type = FindType(object);
  const TypeInfo::Member* field = type ? type->FindAnySpelling(name) : nullptr;
  const int count = field ? CountNumbers(*field->type) : 0;
  if (count == 0) return std::nullopt;
  Numbers numbers;
  numbers.count = count;
  // The owner is kept beside the bare address, which alone couldn't tell that the object is gone;
  // Get and Set ask the owner first.
  numbers.m_owner = object;
  numbers.m_object = dynamic_cast<void*>(&object);
  numbers.m_field = field;
  return numbers;
}

// `into` needs room for `count` floats. If the owner is gone nothing is written, so callers should
// fill in a default first, as PosePart::Read does with zeros.
void Numbers::Get(float* into) const {
  if (!m_owner) return;
  const char* from = static_cast<const char*>(m_object) + m_field->offset;
  if (IsNumber(*m_field->type)) {
    *into = GetNumber(from, *m_field->type);
  } else {
    for (const TypeInfo::Member& member : m_field->type->members)
      *into++ = GetNumber(from + member.offset, *member.type);
  }
}

void Numbers::Set(const float* from) {
  if (!m_owner) return;
  char* to = static_cast<char*>(m_object) + m_field->offset;
  if (IsNumber(*m_field->type)) {
    SetNumber(to, *m_field->type, *from);
  } else {
    for (const TypeInfo::Member& member : m_field->type->members) SetNumber(to + member.offset, *member.type, *from++);
  }
  // Called once per Set, after all members are written, so it doesn't see a half-changed record.
  if (m_field->method) m_field->method(m_object);
}

}  // namespace engine

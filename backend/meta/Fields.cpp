#include "backend/meta/Fields.h"

#include <algorithm>
#include <limits>

namespace backend {

const Json& Member(const Json& from, std::string_view key) {
  static const Json none;
  if (!from.is_object()) return none;
  const auto found = from.find(key);
  return found == from.end() ? none : *found;
}

int Int(const Json& from, std::string_view key, int otherwise) {
  const Json& member = Member(from, key);
  if (!member.is_number()) return otherwise;
  using Limits = std::numeric_limits<int>;
  return static_cast<int>(std::clamp<double>(member.get<double>(), Limits::min(), Limits::max()));
}

double Number(const Json& from, std::string_view key, double otherwise) {
  const Json& member = Member(from, key);
  return member.is_number() ? member.get<double>() : otherwise;
}

bool Flag(const Json& from, std::string_view key, bool otherwise) {
  const Json& member = Member(from, key);
  return member.is_boolean() ? member.get<bool>() : otherwise;
}

std::string Text(const Json& from, std::string_view key) {
  const Json& member = Member(from, key);
  return member.is_string() ? member.get<std::string>() : std::string();
}

const Json* FindBy(const Json& list, std::string_view key, const Json& value) {
  const auto found = std::ranges::find_if(list, [&](const Json& item) { return Member(item, key) == value; });
  return found == list.end() ? nullptr : &*found;
}

Json* FindBy(Json& list, std::string_view key, const Json& value) {
  return const_cast<Json*>(FindBy(std::as_const(list), key, value));
}

bool Contains(const Json& list, const Json& value) { return std::ranges::find(list, value) != list.end(); }

}  // namespace backend

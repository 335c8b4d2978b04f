#pragma once
#include <string>
#include <string_view>

#include "engine/assets/Json.h"

// Reads members of unchecked JSON objects. One that is absent or of another kind reads as the default.
namespace backend {

using engine::Json;

const Json& Member(const Json& from, std::string_view key);          // null when absent
int Int(const Json& from, std::string_view key, int otherwise = 0);  // a number out of range becomes the nearest int
double Number(const Json& from, std::string_view key, double otherwise = 0);
bool Flag(const Json& from, std::string_view key, bool otherwise = false);
std::string Text(const Json& from, std::string_view key);

// The first element of a list whose `key` is `value`; null when there is none.
const Json* FindBy(const Json& list, std::string_view key, const Json& value);
Json* FindBy(Json& list, std::string_view key, const Json& value);
bool Contains(const Json& list, const Json& value);

}  // namespace backend

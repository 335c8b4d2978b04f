#pragma once
#include <nlohmann/json.hpp>
#include <optional>
#include <string_view>

#include "engine/assets/Record.h"

// For .cpp files only: the library is slow to compile.
namespace engine {

using Json = nlohmann::ordered_json;

// None: malformed, not UTF-8, over 100 levels deep, or an object of more than some 4000 keys. Skips a byte order mark.
std::optional<Json> ParseJson(std::string_view text);

[[nodiscard]] bool FromJson(const Json& from, void* into, const TypeInfo& type);
Json ToJson(const void* from, const TypeInfo& type, JsonStyle style = {});

// As ReadJson and WriteJson in Record.h.
template <class T> [[nodiscard]] bool FromJson(const Json& from, T& into) { return FromJson(from, &into, TypeOf<T>()); }
template <class T> Json ToJson(const T& from, JsonStyle style = {}) { return ToJson(&from, TypeOf<T>(), style); }

// Makes files with an extension loadable as templates. Declared like an AssetLoader.
struct DocumentFormat {
  DocumentFormat(std::string_view extension, Json (*toTemplate)(std::string_view path, std::string_view text));
};

}  // namespace engine

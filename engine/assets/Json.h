#pragma once
#include <nlohmann/json.hpp>
#include <optional>
#include <string_view>

#include "engine/assets/Record.h"

namespace engine {

using Json = nlohmann::ordered_json;
std::optional<Json> ParseJson(
    std::string_view text);  // none: malformed, not UTF-8, or over 100 levels deep. BOM skipped
template <class T> [[nodiscard]] bool FromJson(const Json& from, T& into);  // as ReadJson
template <class T> Json ToJson(const T& from, JsonStyle = {});
struct DocumentFormat {  // another way to write templates (.ui); declared like an AssetLoader
  DocumentFormat(std::string_view extension, Json (*toTemplate)(std::string_view path, std::string_view text));
};

}  // namespace engine

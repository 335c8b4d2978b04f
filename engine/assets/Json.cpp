#include "engine/assets/Json.h"

#include <array>
#include <charconv>
#include <cmath>

#include "engine/assets/Asset.h"
#include "engine/assets/Curve.h"
#include "engine/assets/JsonReader.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

using Kind = TypeInfo::Kind;

// Whether parsing `text` could freeze or crash the game. The parser compares each key of an object with all before it,
// so too many keys freeze it. Each level takes some of the stack, so too many levels crash it.
bool IsTooMuch(std::string_view text) {
  constexpr std::size_t MostLevels = 100, MostComparisons = 10'000'000;
  std::array<std::size_t, MostLevels + 1> keys{};  // how many keys the object on each level has so far
  std::size_t level = 0, comparisons = 0;
  bool isInText = false;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (isInText) {
      if (c == '\\') ++i;
      isInText = c != '"';
    } else if (c == '"') {
      isInText = true;
    } else if (c == ':') {
      comparisons += keys[level]++;
      if (comparisons > MostComparisons) return true;
    } else if (c == '[' || c == '{') {
      if (++level > MostLevels) return true;
      keys[level] = 0;
    } else if ((c == ']' || c == '}') && level > 0) {
      --level;
    }
  }
  return false;
}

// The double whose shortest text is that of the float: 0.1f gives 0.1, not 0.10000000149.
double Shortest(float value) {
  char text[32];
  const char* end = std::to_chars(text, text + sizeof text, value).ptr;
  double shortest = 0;
  std::from_chars(text, end, shortest);
  return shortest;
}

class JsonWriter {
 public:
  explicit JsonWriter(JsonStyle style) : m_style(style) {}

  // Null: there is nothing to write.
  Json Write(const void* from, const TypeInfo& type) const {
    void* value = const_cast<void*>(from);  // TypeInfo's functions take it without const, even to read
    switch (type.kind) {
      case Kind::Bool: return *static_cast<const bool*>(from);
      case Kind::Integer: return Integer(from, type);
      case Kind::Enum: return Enum(from, type);
      case Kind::Real: return Real(from, type);
      case Kind::Text: return *static_cast<const std::string*>(from);
      case Kind::Layers: return static_cast<const LayerMask*>(from)->bits;
      case Kind::Value: return Simple(*static_cast<const Value*>(from));
      case Kind::List: return List(value, type);
      case Kind::Map: return Map(value, type);
      case Kind::Optional: {
        const TypeInfo::Items items = type.items(value);
        return items.count ? Write(items.first, *type.item) : Json();
      }
      case Kind::Record: return &type == &TypeOf<Key>() ? CurveKey(*static_cast<const Key*>(from)) : Record(from, type);
      case Kind::Reference: {
        const auto* asset = dynamic_cast<const Asset*>(type.get(from));
        return asset ? Json(asset->path) : Json();
      }
      default: return {};
    }
  }

 private:
  static Json Integer(const void* from, const TypeInfo& type) {
    const std::int64_t number = reflection::ReadWhole(from, type);
    return type.isSigned ? Json(number) : Json(static_cast<std::uint64_t>(number));
  }

  Json Enum(const void* from, const TypeInfo& type) const {
    const Json number = Integer(from, type);
    const std::string_view name =
        m_style.enumNames ? reflection::NameOfNumber(type, number.get<std::int64_t>()) : std::string_view();
    return name.empty() ? number : Json(name);
  }

  static Json Real(const void* from, const TypeInfo& type) {
    const double value =
        type.size == sizeof(float) ? Shortest(*static_cast<const float*>(from)) : *static_cast<const double*>(from);
    return std::isfinite(value) ? value : 0.0;
  }

  static Json Simple(const Value& value) {
    if (const bool* flag = std::get_if<bool>(&value)) return *flag;
    if (const int* integer = std::get_if<int>(&value)) return *integer;
    if (const float* real = std::get_if<float>(&value)) return Real(real, TypeOf<float>());
    if (const std::string* text = std::get_if<std::string>(&value)) return *text;
    return {};
  }

  // [time, value, slope in, slope out], or only [time, value] if the curve is straight on both sides.
  static Json CurveKey(const Key& key) {
    Json list = {Shortest(key.time), Shortest(key.value)};
    if (std::isnan(key.in) && std::isnan(key.out)) return list;
    for (const float slope : {key.in, key.out}) list.push_back(std::isfinite(slope) ? Json(Shortest(slope)) : Json());
    return list;
  }

  Json List(void* from, const TypeInfo& type) const {
    Json list = Json::array();
    const TypeInfo::Items items = type.items(from);
    for (std::size_t i = 0; i < items.count; ++i) {
      list.push_back(Write(static_cast<const char*>(items.first) + i * type.item->size, *type.item));
    }
    return list;
  }

  Json Map(void* from, const TypeInfo& type) const {
    Json map = Json::object();
    for (const auto& [key, item] : type.entries(from)) map[key] = Write(item, *type.item);
    return map;
  }

  Json Record(const void* from, const TypeInfo& type) const {
    Json record = Json::object();
    for (const TypeInfo::Member& member : type.members) {
      Json value = Write(static_cast<const char*>(from) + member.offset, *member.type);
      if (!value.is_null() || (m_style.unsetMembers && member.type->kind == Kind::Optional))
        record[member.name] = std::move(value);
    }
    return record;
  }

  JsonStyle m_style;
};

}  // namespace

std::optional<Json> ParseJson(std::string_view text) {
  constexpr std::string_view ByteOrderMark = "\xEF\xBB\xBF";
  if (text.starts_with(ByteOrderMark)) text.remove_prefix(ByteOrderMark.size());
  if (IsTooMuch(text)) return std::nullopt;
  Json json = Json::parse(text, nullptr, false);
  return json.is_discarded() ? std::nullopt : std::optional(std::move(json));
}

bool FromJson(const Json& from, void* into, const TypeInfo& type) {
  JsonReader check(JsonReader::Mode::Check, type.name);
  if (!check.Read(from, nullptr, type)) {
    Log::Error(check.Fault());
    return false;
  }
  JsonReader reader(JsonReader::Mode::Write, type.name);
  reader.Read(from, into, type);
  for (const DocumentLink& link : reader.links) {
    if (!link.path.empty() && !SetReferenceToAsset(link)) Log::Error(link.place + ": nothing fits " + link.path);
  }
  return true;
}

Json ToJson(const void* from, const TypeInfo& type, JsonStyle style) { return JsonWriter(style).Write(from, type); }

bool ReadJson(std::string_view text, void* into, const TypeInfo& type) {
  const std::optional<Json> json = ParseJson(text);
  if (!json) Log::Error(type.name + ": this is no JSON");
  return json && FromJson(*json, into, type);
}

std::string WriteJson(const void* from, const TypeInfo& type, JsonStyle style) {
  return ToJson(from, type, style).dump(style.indent ? 2 : -1, ' ', false, Json::error_handler_t::replace);
}

}  // namespace engine

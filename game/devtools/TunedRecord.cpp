#include "game/devtools/TunedRecord.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/PlainText.h"
#include "game/data/SerializableContainer.h"
#include "game/foundation/tools/Format.h"

namespace game {
namespace {

using Kind = TypeInfo::Kind;

bool IsColor(const TypeInfo& type) { return &type == &TypeOf<Color>(); }

std::string ToText(const Color& color) {
  constexpr std::string_view digits = "0123456789ABCDEF";
  std::string text = "#";
  for (const float channel : {color.r, color.g, color.b, color.a}) {
    const auto byte = static_cast<std::size_t>(std::clamp(channel, 0.0f, 1.0f) * 255 + 0.5f);
    text += {digits[byte / 16], digits[byte % 16]};
  }
  return text;
}

// The JSON for a value that somebody has typed without quotes; "": the type has no such value.
std::string AsJson(std::string_view typed, const TypeInfo& type) {
  if (IsColor(type)) {
    const std::optional<Color> color = ReadColor(typed.starts_with('#') ? std::string(typed) : Format("#{0}", typed));
    return color ? WriteJson(*color) : "";
  }
  const bool isNumber = type.kind == Kind::Integer || type.kind == Kind::Real;
  if (isNumber && !ReadNumber<double>(typed)) return "";
  const bool isText = type.kind == Kind::Text || type.kind == Kind::Enum || type.kind == Kind::Reference;
  return isText ? WriteJson(std::string(typed)) : std::string(typed);
}

}  // namespace

TunedRecord::Place TunedRecord::Find(std::string_view field) const {
  const std::optional<Place> place = TryFind(field);
  if (!place) throw std::logic_error(m_type->name + " has no field " + std::string(field));
  return *place;
}

std::optional<TunedRecord::Place> TunedRecord::TryFind(std::string_view field) const {
  Place place{m_record, m_type};
  while (!field.empty()) {
    const std::string_view name = field.substr(0, field.find('.'));
    field.remove_prefix(std::min(name.size() + 1, field.size()));
    const TypeInfo::Member* member = place.type->FindAnySpelling(name);
    if (!member) return std::nullopt;
    place = {static_cast<char*>(place.value) + member->offset, member->type};
  }
  return place;
}

Kind TunedRecord::KindOf(std::string_view field) const { return Find(field).type->kind; }

std::string TunedRecord::Get(std::string_view field) const {
  const Place place = Find(field);
  if (IsColor(*place.type)) return ToText(*static_cast<const Color*>(place.value));
  const std::string json = WriteJson(place.value, *place.type, {.enumNames = true});
  if (json.ends_with(".0")) return json.substr(0, json.size() - 2);
  return json.starts_with('"') ? json.substr(1, json.size() - 2) : json;
}

std::string TunedRecord::ToJson(std::string_view field) const {
  const Place place = Find(field);
  return '"' + std::string(field) + "\": " + WriteJson(place.value, *place.type, {.enumNames = true});
}

bool TunedRecord::Set(std::string_view field, std::string_view text) {
  const std::optional<Place> place = TryFind(field);
  const std::string json = place ? AsJson(text, *place->type) : "";
  if (json.empty()) return false;
  const bool isWhole = m_object && field.find('.') == std::string_view::npos;
  const bool isSet = isWhole ? SetField(*m_object, field, json) : ReadJson(json, place->value, *place->type);
  if (auto* preset = dynamic_cast<SerializableContainer*>(m_object); preset && isSet) preset->UpdatePreset();
  return isSet;
}

}  // namespace game

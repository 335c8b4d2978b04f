/*
 * Replaces an object's "template" by the document it names, with the object's own content laid
 * over it. Expand loads the base and MergeObject expands that in turn, so the innermost template
 * comes first and each outer one changes the result. Children that nobody changes keep their
 * "template" key unexpanded.
 */
#include "engine/assets/documents/TemplateMerge.h"

#include <algorithm>

#include "engine/assets/files/AssetStore.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

// Ends chains of templates that name each other.
constexpr int MostTemplatesInARow = 32;

void Expand(Json& object, const std::string& place, int depth);

// Only objects merge key by key: {"a":1,"b":2} changed by {"b":3} gives {"a":1,"b":3}. Lists,
// plain values and null replace what was there.
void MergeValue(Json& to, const Json& from) {
  if (!to.is_object() || !from.is_object()) {
    to = from;
    return;
  }
  for (const auto& [key, value] : from.items()) MergeValue(to[key], value);
}

// A child without a name goes by the last part of its template's path: "Props/Barrel" is "Barrel".
std::string NameOfChild(const Json& child) {
  if (const auto name = child.find("name"); name != child.end() && name->is_string()) return *name;
  const auto path = child.find("template");
  if (path == child.end() || !path->is_string()) return "";
  const std::string& text = path->get_ref<const std::string&>();
  return text.substr(text.rfind('/') + 1);
}

void MergeObject(Json& object, const Json& over, const std::string& place, int depth);

// Merges `over` into `children`. `over` is also a list of children, or an object that has each child under its name.
// There null removes the child.
void MergeChildren(Json& children, const Json& over, const std::string& place, int depth) {
  if (!children.is_array()) children = Json::array();
  for (const auto& [key, value] : over.items()) {
    if (!value.is_object() && !value.is_null()) continue;
    const std::string name = over.is_array() ? NameOfChild(value) : key;
    const auto same = std::find_if(children.begin(), children.end(), [&](const Json& child) {
      // Children without a name never match, so they are added and not merged.
      return !name.empty() && child.is_object() && NameOfChild(child) == name;
    });
    if (value.is_null()) {
      if (same != children.end()) children.erase(same);
    } else if (same != children.end()) {
      MergeObject(*same, value, place, depth);
    } else {
      children.push_back(value);
      // In the object form the key is the name, so the new child has to be given it.
      if (over.is_object()) children.back()["name"] = name;
    }
  }
}

void MergeObject(Json& object, const Json& over, const std::string& place, int depth) {
  // Expanded first, so that the changes meet the children and components that the template brings.
  Expand(object, place, depth);
  for (const auto& [key, value] : over.items()) {
    if (key == "children" && !value.is_null()) {
      MergeChildren(object[key], value, place, depth);
    } else {
      MergeValue(object[key], value);
    }
  }
}

void Expand(Json& object, const std::string& place, int depth) {
  const auto path = object.find("template");
  if (path == object.end()) return;
  const std::string wanted = path->is_string() ? path->get<std::string>() : "";
  // Removed before loading, so a failure leaves an object with just its own content.
  object.erase("template");

  std::optional<Json> base = depth < MostTemplatesInARow ? AssetStore::FindDocument(wanted) : std::nullopt;
  if (!base || !base->is_object()) return Log::Error(place + ": no template " + wanted);
  if (!base->contains("name")) (*base)["name"] = wanted.substr(wanted.rfind('/') + 1);
  // The inner template writes its own "expanded" during this call; the line after it overwrites
  // that with the outer name.
  MergeObject(*base, object, place, depth + 1);
  (*base)["expanded"] = wanted;
  object = std::move(*base);
}

}  // namespace

void ExpandTemplate(Json& object, const std::string& place) { Expand(object, place, 0); }

}  // namespace engine

/*
 * Turns the JSON of a template or scene into a tree of objects with components. Building goes down
 * the document: templates are expanded, the object is made and filled, its components are
 * attached, then its children follow. References can't be set on the way, since their targets may
 * not exist yet, so each is held together with the scope it was found in. ResolveLinks sets them
 * and must come after the last Build whose objects they may lead to.
 */
#include "engine/assets/documents/DocumentBuilder.h"

#include <algorithm>

#include "engine/assets/documents/DocumentLink.h"
#include "engine/assets/documents/TemplateMerge.h"
#include "engine/core/Branch.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

// Counts children over all Build calls of one builder. Once it is passed, no further child is
// built.
constexpr int MostObjects = 100'000;
// Keys that are handled elsewhere, so FillObject must not report them as unknown.
constexpr std::string_view Structure[] = {"components", "children", "template", "expanded", "line"};

// What a document says of the object itself.
struct ObjectFields {
  std::string name, tag = "Untagged";
  Value layer = 0;
  bool active = true;
  Vec3 position{0}, scale{1};
  Quat rotation{1, 0, 0, 0};
};

// A layer may be given by name or number. One outside 0 to 31, such as 32, is logged and becomes
// 0.
int LayerOf(const Value& layer, const std::string& place) {
  const std::string* name = std::get_if<std::string>(&layer);
  const int index = name ? Layers::Index(*name) : static_cast<int>(reflection::ToNumber(layer));
  if (index >= 0 && index < 32) return index;
  Log::Error(place + ": no layer " + reflection::ToText(layer));
  return 0;
}

}  // namespace

SceneObject& DocumentBuilder::Build(const Json& document, std::string_view defaultName) {
  SceneObject& top = BuildObject(document, nullptr, -1, defaultName);
  m_tops.push_back(&top);
  return top;
}

std::string DocumentBuilder::PlaceOf(const SceneObject& object, const Json& document) const {
  const auto line = document.find("line");
  const std::string place = line == document.end() ? m_path
                            : line->is_string()    ? line->get<std::string>()
                                                   : m_path + ":" + line->dump();
  return place + ": " + object.name;
}

SceneObject& DocumentBuilder::BuildObject(const Json& document, SceneObject* parent, int scope,
                                          std::string_view defaultName) {
  if (document.contains("template")) {
    // Works on a copy, as the document is const. Expansion removes "template" even when it fails,
    // so the second call can't come back here.
    Json expanded = document;
    ExpandTemplate(expanded, m_path);
    return BuildObject(expanded, parent, scope, defaultName);
  }
  SceneObject& object = Branch::Make(std::string(defaultName), parent);
  const auto source = document.find("expanded");
  const bool isTop = !parent || source != document.end();
  if (isTop) {
    // Scopes are linked by index, because the vector may move when it grows. The top of a document
    // gets outer -1; a template directly inside the first one gets outer 0.
    m_scopes.push_back({&object, scope});
    scope = static_cast<int>(m_scopes.size()) - 1;
  }
  const std::size_t above = m_templatesAbove.size();
  if (source != document.end()) {
    const std::string& path = source->get_ref<const std::string&>();
    // The list starts with the document's own path, so a template that holds itself as a child is
    // caught at that child, which stays empty.
    if (std::find(m_templatesAbove.begin(), m_templatesAbove.end(), path) != m_templatesAbove.end()) {
      Log::Error(m_path + ": the template " + path + " contains itself");
      return object;
    }
    m_templatesAbove.push_back(path);
  }

  // Set before PlaceOf, so that error lines show this name and not the default.
  if (const auto name = document.find("name"); name != document.end() && name->is_string()) object.name = *name;
  const std::string place = PlaceOf(object, document);
  FillObject(object, document, place);
  if (const auto components = document.find("components"); components != document.end()) {
    for (const auto& [type, fields] : components->items()) {
      // Null is what remains of a template's component that the document removed.
      if (!fields.is_null()) AddComponent(object, type, fields, scope, place);
    }
  }
  if (const auto children = document.find("children"); children != document.end()) {
    for (const Json& child : *children) {
      if (++m_objectCount > MostObjects) break;
      if (child.is_object()) BuildObject(child, &object, scope, "Object");
    }
  }
  // Only templates around an object count as above it, so siblings may use the same one.
  m_templatesAbove.resize(above);
  return object;
}

void DocumentBuilder::FillObject(SceneObject& object, const Json& document, const std::string& place) {
  const TypeInfo& type = TypeOf<ObjectFields>();
  ObjectFields fields;
  JsonReader reader(JsonReader::Mode::Document, place);
  for (const auto& [key, value] : document.items()) {
    if (const TypeInfo::Member* member = type.Find(key)) {
      reader.ReadMember(value, &fields, *member);
    } else if (std::find(std::begin(Structure), std::end(Structure), key) == std::end(Structure)) {
      Log::Error(place + ": objects have no " + key);
    }
  }
  // The name isn't taken from `fields`, since BuildObject has already set it.
  object.tag = std::move(fields.tag);
  object.layer = LayerOf(fields.layer, place);
  object.SetActive(fields.active);
  object.SetLocalPosition(fields.position);
  object.SetLocalRotation(fields.rotation);
  object.SetLocalScale(fields.scale);
}

void DocumentBuilder::AddComponent(SceneObject& object, std::string_view name, const Json& fields, int scope,
                                   const std::string& place) {
  // "AudioSource#2" has the type "AudioSource". The suffix lets one JSON object hold several
  // components of a type under different keys.
  const std::string_view typeName = name.substr(0, name.find('#'));
  const TypeInfo* type = FindType(typeName);
  if (!type || !type->component || !type->make) {
    return Log::Error(place + ": no component type " + std::string(name));
  }
  auto* component = static_cast<Component*>(type->make());
  Branch::Attach(object, *component, *type->component);

  JsonReader reader(JsonReader::Mode::Document, place + "." + std::string(name));
  // The cast to void* gives the start of the whole object, which may differ from the address of
  // its Component part.
  reader.Read(fields, dynamic_cast<void*>(component), *type);
  for (DocumentLink& link : reader.links) m_links.push_back({std::move(link), scope});
}

void DocumentBuilder::ResolveLinks() {
  // The list is emptied first, so a later call handles only links added since. An empty path
  // leaves the reference unset without an error.
  for (const HeldLink& held : std::exchange(m_links, {})) {
    if (held.link.path.empty() || Resolve(held)) continue;
    Log::Error(held.link.place + ": nothing fits " + held.link.path);
  }
}

bool DocumentBuilder::Resolve(const HeldLink& held) const {
  const DocumentLink& link = held.link;
  if (link.path.starts_with(TemplatePrefix)) return SetReferenceToAsset(link);
  const LinkPath path(link.path);
  // Goes outward from the link's own scope. An object that is found but doesn't fit doesn't end
  // the search.
  for (int scope = held.scope; scope >= 0; scope = m_scopes[static_cast<std::size_t>(scope)].outer) {
    SceneObject* object = FindObject(*m_scopes[static_cast<std::size_t>(scope)].top, path.object);
    if (object && SetReference(link, *object, path.component)) return true;
  }
  for (SceneObject* top : m_tops) {
    if (!path.object.starts_with(top->name)) continue;
    // For a top named "Room", "Room/Door" leaves "/Door" and looks for "Door" below it, "Room"
    // means the top itself, and "Roommate" is passed over.
    const std::string_view below = path.object.substr(top->name.size());
    if (!below.empty() && below[0] != '/') continue;
    SceneObject* object = below.empty() ? top : FindObject(*top, below.substr(1));
    if (object && SetReference(link, *object, path.component)) return true;
  }
  return SetReferenceToAsset(link);
}

}  // namespace engine

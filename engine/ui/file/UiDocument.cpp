#include "engine/ui/file/UiDocument.h"

#include <algorithm>
#include <array>

#include "engine/assets/Curve.h"
#include "engine/assets/documents/DocumentLink.h"
#include "engine/assets/files/AssetStore.h"
#include "engine/assets/files/BuiltInFiles.h"
#include "engine/core/PlainText.h"
#include "engine/ui/Layout.h"

namespace engine {
namespace {

constexpr std::string_view SpriteFolder = "Gui/Art/";

// Whether a reference of this type may hold such a component. That is tried with a sample, since a TypeInfo doesn't
// name its base classes.
bool Accepts(const TypeInfo& reference, const TypeInfo& component) {
  static std::map<std::pair<const TypeInfo*, const TypeInfo*>, bool> known;
  const auto [entry, isNew] = known.try_emplace({&reference, &component});
  if (isNew && component.make) {
    const std::unique_ptr<Tracked> sample(component.make());
    entry->second = reference.fits(*sample);
  }
  return entry->second;
}

const TypeInfo::Member* FindMethod(const TypeInfo& type, std::string_view name) {
  const TypeInfo::Member* member = type.FindAnySpelling(name);
  return member && member->type->kind == TypeInfo::Kind::Method ? member : nullptr;
}

bool IsAsset(const TypeInfo& reference) {
  const TypeInfo* type = FindType(reference.name);
  return type && !type->component;
}

bool Exists(std::string_view resource) { return !BuiltInFiles().FilesAt(resource).empty(); }

std::pair<std::string_view, std::string_view> SizesOf(const UiPlacement& placement) {
  const std::string_view size = placement.size;
  const std::size_t x = std::min(size.find('x'), size.size());
  return {size.substr(0, x), size.substr(std::min(x + 1, size.size()))};
}

Json Pair(Vec2 v) { return Json::array({v.x, v.y}); }

}  // namespace

Json UiDocument::Make() {
  UiElement* top = m_tree.Top();
  if (!top) return Json::object();
  Fill(*top);
  Bind(*top);
  if (m_isCheck) CheckParts(*top);
  return Write(*top);
}

void UiDocument::Fill(UiElement& element) {
  for (const UiPart& part : element.parts) {
    Json& fields = m_fields[&element].emplace_back(part.type, Json::object()).second;
    for (const UiField& field : part.fields) {
      std::optional<Json> value = Convert(field.value, *field.member->type, {element, field.spot});
      if (value) fields[field.member->name] = std::move(*value);
    }
  }
  for (const std::unique_ptr<UiElement>& child : element.children) Fill(*child);
}

Json& UiDocument::FieldsOf(const UiElement& element, const TypeInfo& type) {
  auto& all = m_fields[&element];
  const auto found = std::ranges::find_if(all, [&](const auto& part) { return part.first == &type; });
  return found == all.end() ? all.emplace_back(&type, Json::object()).second : found->second;
}

void UiDocument::Bind(UiElement& element) {
  if (!element.boundTo.empty()) {
    std::vector<std::string> known;
    bool isBound = false;
    for (const UiElement* above = element.parent; above && !isBound; above = above->parent) {
      for (const TypeInfo* type : TypesOn(*above)) {
        if (isBound) break;
        const std::string_view first = std::string_view(element.boundTo).substr(0, element.boundTo.find_first_of(".["));
        isBound = type->FindAnySpelling(first) && BindIn(FieldsOf(*above, *type), *type, element.boundTo, element);
        for (const TypeInfo::Member& member : type->members) known.push_back(member.name);
      }
    }
    if (!isBound) {
      FailAbove(element, element.spot, "field '" + element.boundTo + "'", DidYouMean(element.boundTo, known));
    }
  }
  for (const std::unique_ptr<UiElement>& child : element.children) Bind(*child);
}

// Reports a field or method that no component on this element or above has. If one of these components is unknown, it
// may be the one that has it: then only a likely misspelling, which `hint` corrects, is reported.
void UiDocument::FailAbove(const UiElement& element, const UiSpot& spot, const std::string& missing,
                           const std::string& hint) {
  for (const UiElement* above = &element; above; above = above->parent) {
    if (above->hasUnknown && hint.empty()) return;
  }
  m_tree.Fail(spot, "no component above has a " + missing + " in its Fields" + hint);
}

// Puts a reference to the element into a field. "record.field" goes into the record, "list[]" to the list's end. False:
// there is no such field, so components further up are asked.
bool UiDocument::BindIn(Json& fields, const TypeInfo& type, std::string_view field, const UiElement& element) {
  const bool isList = field.ends_with("[]");
  const std::size_t dot = field.find('.');
  const TypeInfo::Member* member = type.FindAnySpelling(field.substr(0, std::min(dot, field.size() - 2 * isList)));
  if (!member) return false;
  if (dot != field.npos && member->type->kind == Kind::Record) {
    Json& record = fields[member->name];
    if (record.is_null()) record = Json::object();
    return BindIn(record, *member->type, field.substr(dot + 1), element);
  }
  const TypeInfo& wanted = isList && member->type->item ? *member->type->item : *member->type;
  const std::string name = "'" + member->name + "' of " + type.name;
  if (wanted.kind != Kind::Reference || isList != (member->type->kind == Kind::List)) {
    m_tree.Fail(element.spot, name + (isList ? " is no list of elements" : " holds no element"));
  } else if (!Fits(element, wanted)) {
    m_tree.Fail(element.spot, name + " needs " + wanted.name + " on this element");
  } else if (isList) {
    fields[member->name].push_back(PathOf(element));
  } else if (fields.contains(member->name)) {
    m_tree.Fail(element.spot, name + " is set twice");
  } else {
    fields[member->name] = PathOf(element);
  }
  return true;
}

void UiDocument::CheckParts(const UiElement& element) {
  const std::vector<const TypeInfo*> types = TypesOn(element);
  for (const UiPart& part : element.parts) {
    const Json& fields = FieldsOf(element, *part.type);
    for (const TypeInfo::Member& member : part.type->members) {
      const bool isEmpty = member.type->kind == Kind::Reference && !member.optional && !fields.contains(member.name);
      if (isEmpty) m_tree.Fail(part.spot, part.type->name + "." + member.name + " is not set");
    }
    for (const std::string& needed : part.type->needs) {
      const bool isThere = std::ranges::any_of(types, [&](const TypeInfo* type) { return type->name == needed; });
      if (!isThere) m_tree.Fail(part.spot, part.type->name + " needs " + needed + " beside it");
    }
  }
  for (const std::unique_ptr<UiElement>& child : element.children) CheckParts(*child);
}

std::optional<Json> UiDocument::Refuse(const std::string& value, const std::string& wanted, Where where) {
  m_tree.Fail(where.spot, "'" + value + "' isn't " + wanted);
  return std::nullopt;
}

std::optional<Json> UiDocument::Convert(const std::string& value, const TypeInfo& type, Where where) {
  switch (type.kind) {
    case Kind::Text: return value;
    case Kind::Bool:
      if (value == "true" || value == "false") return value == "true";
      return Refuse(value, "true or false", where);
    case Kind::Integer:
    case Kind::Real: {
      const auto numbers = ReadUiNumbers(value);
      if (!numbers || numbers->size() != 1) return Refuse(value, "a number", where);
      if (type.kind == Kind::Real) return (*numbers)[0];
      return std::int64_t((*numbers)[0]);
    }
    case Kind::Enum:
      if (std::ranges::find(type.values, value) != type.values.end()) return value;
      return Refuse(value, "one of " + type.name + DidYouMean(value, type.values), where);
    case Kind::Value: {
      const auto numbers = ReadUiNumbers(value);
      if (numbers && numbers->size() == 1) return (*numbers)[0];
      return value == "true" || value == "false" ? Json(value == "true") : Json(value);
    }
    case Kind::Layers: return Json(SplitUiList(value));
    case Kind::Optional: return Convert(value, *type.item, where);
    case Kind::Record: return ConvertRecord(value, type, where);
    case Kind::Map: return Refuse(value, "possible here: maps stand in documents", where);
    case Kind::Reference: return ConvertReference(value, type, where);
    case Kind::Event:
    case Kind::List: {
      Json list = Json::array();
      for (const std::string& item : SplitUiList(value)) {
        std::optional<Json> converted =
            type.kind == Kind::Event ? ConvertListener(item, where) : Convert(item, *type.item, where);
        if (converted) list.push_back(std::move(*converted));
      }
      return list;
    }
    case Kind::Method: break;
  }
  return std::nullopt;
}

// Reads "#RRGGBB", "1,2" or "[a b]": the values of the fields, in their order.
std::optional<Json> UiDocument::ConvertRecord(const std::string& value, const TypeInfo& type, Where where) {
  if (&type == &TypeOf<Color>()) {
    const std::optional<Color> color = ReadColor(value);
    if (!color) return Refuse(value, "a colour (#RRGGBB or #RRGGBBAA)", where);
    return Json::array({color->r, color->g, color->b, color->a});
  }
  const bool isVector = &type != &TypeOf<Key>() &&  // not a curve's Key, whose slopes may be left out
                        std::ranges::all_of(type.members, [](const auto& m) { return m.type->kind == Kind::Real; });
  if (const auto numbers = ReadUiNumbers(value)) {
    if (numbers->size() == type.members.size() || (!isVector && numbers->size() < type.members.size())) return *numbers;
  }
  if (isVector) return Refuse(value, std::to_string(type.members.size()) + " numbers", where);
  const std::vector<std::string> items = SplitUiList(value);
  if (items.size() > type.members.size()) return Refuse(value, "a " + type.name, where);
  Json fields = Json::object();
  for (std::size_t i = 0; i < items.size(); ++i) {
    std::optional<Json> item = Convert(items[i], *type.members[i].type, where);
    if (item) fields[type.members[i].name] = std::move(*item);
  }
  return fields;
}

std::optional<Json> UiDocument::ConvertReference(const std::string& value, const TypeInfo& type, Where where) {
  if (value.empty()) return std::nullopt;
  if (value.starts_with(TemplatePrefix)) {
    const std::string_view path = std::string_view(value).substr(TemplatePrefix.size());
    if (m_isCheck && !Exists(path)) return Refuse(value, "a template", where);
    return value;
  }
  if (!IsAsset(type)) {
    const auto fits = [&](const UiElement& element) { return Fits(element, type); };
    const UiElement* element = value == "." ? &where.element : FindElement(value, where, fits);
    if (element) return PathOf(*element);
    if (FindElement(value, where, &UiElement::hasUnknown)) return std::nullopt;  // its unknown component may fit
  }
  std::string path = value;
  if (type.name == "Sprite" && path.find('/') == path.npos) path.insert(0, SpriteFolder);
  if (m_isCheck && !Exists(path)) return Refuse(path, "an element or resource (" + type.name + ")", where);
  return path;
}

// Finds "Method" or "Method(3)" in the nearest component, on this element or above.
std::optional<Json> UiDocument::ConvertListener(const std::string& value, Where where) {
  const std::size_t bracket = std::min(value.find('('), value.size());
  const std::string name = value.substr(0, bracket);
  std::vector<std::string> known;
  for (const UiElement* element = &where.element; element; element = element->parent) {
    for (const TypeInfo* type : TypesOn(*element)) {
      if (const TypeInfo::Member* method = FindMethod(*type, name)) {
        const std::string listener = PathOf(*element) + ":" + type->name + "." + method->name;
        if (bracket == value.size()) return listener;
        static const TypeInfo& anything = TypeOf<Value>();
        const std::string argument = value.substr(bracket + 1, value.find_last_of(')') - bracket - 1);
        return Json::array({listener, *Convert(argument, anything, where)});
      }
      for (const TypeInfo::Member& member : type->members) {
        if (member.type->kind == Kind::Method) known.push_back(member.name);
      }
    }
  }
  FailAbove(where.element, where.spot, "method '" + name + "'", DidYouMean(name, known));
  return std::nullopt;
}

// The types of the element's own components, and of those of the template from which it is made.
std::vector<const TypeInfo*> UiDocument::TypesOn(const UiElement& element) const {
  std::vector<const TypeInfo*> types;
  for (const UiPart& part : element.parts) types.push_back(part.type);
  if (element.templatePath.empty()) return types;
  const std::optional<Json> document = AssetStore::FindDocument(element.templatePath);
  if (!document || !document->contains("components")) return types;
  for (const auto& [name, fields] : document->at("components").items()) {
    const TypeInfo* type = FindType(std::string_view(name).substr(0, name.find('#')));
    if (type && std::ranges::find(types, type) == types.end()) types.push_back(type);
  }
  return types;
}

bool UiDocument::Fits(const UiElement& element, const TypeInfo& reference) const {
  if (reference.name == NameOf<SceneObject>() || reference.name == NameOf<UiRect>()) return true;
  const std::vector<const TypeInfo*> types = TypesOn(element);
  return std::ranges::any_of(types, [&](const TypeInfo* type) { return Accepts(reference, *type); });
}

// Finds the element whose path ends with `path`; null: there is none. Elements below the one that refers to it come
// before all others. In both groups, those from the same use of a piece come first.
const UiElement* UiDocument::FindElement(std::string_view path, Where where, const Condition& fits) {
  const std::string ending = "/" + std::string(path);
  std::array<std::vector<const UiElement*>, 4> found;  // the nearest first
  const auto search = [&](const auto& self, const UiElement& element, const std::string& above, bool isBelow) -> void {
    const std::string full = above + "/" + element.name;
    isBelow = isBelow || &element == &where.element;
    const bool isOfPiece = element.spot.piece == where.spot.piece;
    if (full.ends_with(ending) && fits(element)) found[2 * !isBelow + !isOfPiece].push_back(&element);
    for (const std::unique_ptr<UiElement>& child : element.children) self(self, *child, full, isBelow);
  };
  search(search, *m_tree.Top(), "", false);
  const auto nearest = std::ranges::find_if(found, [](const auto& some) { return !some.empty(); });
  if (nearest == found.end()) return nullptr;
  if (nearest->size() > 1)
    m_tree.Fail(where.spot, "there are several '" + std::string(path) + "'; say what they stand in");
  return nearest->front();
}

// The path from the top, which itself is ".". Among several elements with one name it leads to the first.
std::string UiDocument::PathOf(const UiElement& element) const {
  if (&element == m_tree.Top()) return ".";
  const auto& siblings = element.parent->children;
  const auto first = std::ranges::find(siblings, element.name, [](const auto& sibling) { return sibling->name; });
  if (first->get() != &element) {
    m_tree.Fail(element.spot, "needs a name of its own: what refers to it finds the '" + element.name + "' before it");
  }
  const std::string above = PathOf(*element.parent);
  return above == "." ? element.name : above + "/" + element.name;
}

Json UiDocument::Write(const UiElement& element) {
  Json object{{"name", element.name}, {"line", element.spot.file + ":" + std::to_string(element.spot.line)}};
  if (!element.templatePath.empty()) object["template"] = element.templatePath;
  object["layer"] = element.layer;
  if (!element.tag.empty()) object["tag"] = element.tag;
  if (element.isOff) object["active"] = false;
  if (element.rotation) object["rotation"] = Json::array({0, 0, *element.rotation});
  if (element.scale) object["scale"] = Json::array({*element.scale, *element.scale, *element.scale});

  Json components = Json::object();
  const bool isPlaced = element.placement.corner || !element.placement.size.empty();
  if (isPlaced || element.templatePath.empty()) components["UiRect"] = WriteRect(element);
  WriteLayout(element, components);
  for (auto& [type, fields] : m_fields[&element]) {
    std::string name = type->name;
    for (int number = 2; components.contains(name); ++number) name = type->name + "#" + std::to_string(number);
    components[name] = std::move(fields);
  }
  object["components"] = std::move(components);
  for (const std::unique_ptr<UiElement>& child : element.children) object["children"].push_back(Write(*child));
  return object;
}

Json UiDocument::WriteRect(const UiElement& element) {
  const UiPlacement& placement = element.placement;
  const Vec2 corner = placement.corner.value_or(Vec2(0.5f)), pivot = placement.pivot.value_or(corner);
  const std::vector<float>& d = placement.distances;
  Vec2 low(0), high(0);  // inwards: `low` from left and bottom, `high` from right and top
  if (d.size() == 4) {
    low = {d[0], d[3]};
    high = {d[2], d[1]};
  }
  if (d.size() == 2) low = high = {d[0], d[1]};
  if (d.size() == 1) low = high = Vec2(d[0]);

  const auto [width, height] = SizesOf(placement);
  Vec2 anchorMin = corner, anchorMax = corner, position(0), delta(100);
  for (int axis : {0, 1}) {
    const std::string_view size = axis == 0 ? width : height;
    const bool isShare = size == "*" || size.ends_with('%');
    const auto numbers = ReadUiNumbers(size.substr(0, size.find('%')));
    const float number = size.empty() ? 100 : numbers ? (*numbers)[0] : 0;
    if (isShare) {
      const float part = size == "*" ? 1 : number / 100;
      anchorMin[axis] = corner[axis] * (1 - part);
      anchorMax[axis] = anchorMin[axis] + part;
      delta[axis] = -low[axis] - high[axis];
      position[axis] = low[axis] + delta[axis] * pivot[axis];
    } else {
      delta[axis] = number;
      position[axis] = (corner[axis] == 1 ? -high[axis] : low[axis]) + number * (pivot[axis] - corner[axis]);
    }
  }
  return {{"anchorMin", Pair(anchorMin)},
          {"anchorMax", Pair(anchorMax)},
          {"pivot", Pair(pivot)},
          {"anchoredPosition", Pair(position)},
          {"sizeDelta", Pair(delta)}};
}

// Adds the components that the sizes "fit" and "*" need. "fit" makes the element as large as its content; "*" in a
// group gives it a share of the room that the others leave.
void UiDocument::WriteLayout(const UiElement& element, Json& components) {
  const auto [width, height] = SizesOf(element.placement);
  if (width == "fit" || height == "fit") {
    components["FitContent"] = {{"width", width == "fit"}, {"height", height == "fit"}};
  }
  const std::vector<const TypeInfo*> around =
      element.parent ? TypesOn(*element.parent) : std::vector<const TypeInfo*>{};
  const bool isInGroup = std::ranges::any_of(around, [](const TypeInfo* type) { return type->Find("childAlignment"); });
  if (!isInGroup || (width != "*" && height != "*")) return;
  Json& own = FieldsOf(element, TypeOf<LayoutSize>());
  // emplace keeps a `flexible` that the element's line gives.
  own.emplace("flexible", Json::array({width == "*" ? 1 : -1, height == "*" ? 1 : -1}));
}

}  // namespace engine

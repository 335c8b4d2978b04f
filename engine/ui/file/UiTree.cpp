#include "engine/ui/file/UiTree.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>

namespace engine {
namespace {

constexpr int MostTimes = 200, MostPieceUses = 5000;

struct Corner {
  std::string_view name;
  Vec2 at;
};
constexpr Corner corners[] = {
    {"topleft", {0, 1}},      {"top", {0.5f, 1}},     {"topright", {1, 1}},   {"left", {0, 0.5f}},
    {"center", {0.5f, 0.5f}}, {"right", {1, 0.5f}},   {"bottomleft", {0, 0}}, {"bottom", {0.5f, 0}},
    {"bottomright", {1, 0}},  {"fill", {0.5f, 0.5f}},
};

bool IsLength(std::string_view text) {
  if (text == "*" || text == "fit") return true;
  if (text.ends_with('%')) text.remove_suffix(1);
  const auto numbers = ReadUiNumbers(text);
  return numbers && numbers->size() == 1;
}

bool IsSize(std::string_view text) {
  const std::size_t x = text.find('x');
  return x != text.npos && IsLength(text.substr(0, x)) && IsLength(text.substr(x + 1));
}

std::vector<std::string> MemberNames(const TypeInfo& type) {
  std::vector<std::string> names;
  for (const TypeInfo::Member& member : type.members) names.push_back(member.name);
  return names;
}

UiElement* FindNamed(UiElement& top, std::string_view name) {
  for (const std::unique_ptr<UiElement>& child : top.children) {
    if (child->name == name) return child.get();
    if (UiElement* found = FindNamed(*child, name)) return found;
  }
  return nullptr;
}

bool IsNamePart(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// Puts values in place of $names. Gives "", or the fault: a name that nobody knows.
std::string FillIn(UiWord& word, const UiNames& known) {
  if (word.isLiteral) return "";
  std::string& text = word.isValue ? word.value : word.key;
  for (std::size_t at = 0; (at = text.find('$', at)) != text.npos;) {
    std::size_t end = at + 1;
    while (end < text.size() && IsNamePart(text[end])) ++end;
    const std::string name = text.substr(at + 1, end - at - 1);
    const auto found = known.find(name);
    if (found == known.end()) {
      std::vector<std::string> names;
      for (const auto& [other, value] : known) names.push_back(other);
      return "unknown $" + name + DidYouMean(name, names);
    }
    text.replace(at, end - at, found->second);
    at += found->second.size();
  }
  return "";
}

}  // namespace

std::optional<std::vector<float>> ReadUiNumbers(std::string_view text) {
  std::vector<float> numbers;
  const char* at = text.data();
  const char* const end = at + text.size();
  while (true) {
    float number;
    const auto [next, error] = std::from_chars(at, end, number);
    if (error != std::errc() || !std::isfinite(number)) return std::nullopt;
    numbers.push_back(number);
    if (next == end) return numbers;
    if (*next != ',') return std::nullopt;
    at = next + 1;
  }
}

void UiPlacement::AddFrom(const UiPlacement& piece) {
  if (!corner) {
    corner = piece.corner;
    if (distances.empty()) distances = piece.distances;
  }
  if (size.empty()) size = piece.size;
  if (!pivot) pivot = piece.pivot;
}

UiKit::UiKit(const Files& files) {
  for (const auto& [name, text] : files) Read(name, text);
  for (auto& [name, piece] : pieces) {  // by now all values are known, from whichever file
    for (UiWord& parameter : piece.parameters) FillIn(parameter, piece.spot);
  }
}

void UiKit::Fail(const UiSpot& spot, std::string text) { problems.push_back({spot.file, spot.line, std::move(text)}); }

bool UiKit::FillIn(UiWord& word, const UiSpot& spot) {
  std::string fault = engine::FillIn(word, lets);
  if (!fault.empty()) Fail(spot, fault);
  return fault.empty();
}

void UiKit::Read(const std::string& file, std::string_view text) {
  Piece* piece = nullptr;
  for (UiLine& line : ReadUiLines(text)) {
    const UiSpot spot{.file = file, .line = line.number};
    if (line.depth > 0) {
      --line.depth;
      if (piece) piece->lines.push_back(std::move(line));
      continue;
    }
    const std::span<UiWord> words = line.words;
    if (words[0].key == "let" && words.size() == 2 && words[1].isValue) {
      if (FillIn(words[1], spot)) lets[words[1].key] = words[1].value;
    } else if (words[0].key == "piece" && words.size() > 1) {
      const auto [entry, isNew] = pieces.try_emplace(words[1].key, Piece{.spot = spot});
      if (!isNew) Fail(spot, "there is a piece '" + entry->first + "' in " + entry->second.spot.file + " already");
      piece = isNew ? &entry->second : nullptr;
      if (piece) piece->parameters.assign(words.begin() + 2, words.end());
    } else {
      Fail(spot, "expected 'piece Name' or 'let name=value'");
    }
  }
}

UiTree::UiTree(std::string_view file, std::string_view text, const UiKit& kit) : problems(kit.problems), m_kit(kit) {
  if (file.starts_with(UiPieces)) return;  // a file of pieces has no elements of its own
  Scope scope{.spot = {.file = std::string(file)}, .names = kit.lets};
  AddElements(ReadUiLines(text), m_top, scope);
  if (m_top.children.size() != 1) Fail({.file = std::string(file), .line = 1}, "needs one element at the top");
}

void UiTree::Fail(const UiSpot& spot, std::string text) {
  problems.push_back({spot.file, spot.line, std::move(text), spot.use});
}

void UiTree::AddElements(std::span<const UiLine> lines, UiElement& parent, Scope& scope) {
  for (std::size_t i = 0; i < lines.size();) {
    std::size_t end = i + 1;
    while (end < lines.size() && lines[end].depth > lines[i].depth) ++end;
    const UiLine& line = lines[i];
    scope.spot.line = line.number;
    if (!line.fault.empty()) Fail(scope.spot, line.fault);
    if (end > i + 1 && lines[i + 1].depth > line.depth + 1) {
      Fail({scope.spot.file, lines[i + 1].number, scope.spot.use}, "indented too far");
    }
    const std::span<const UiLine> below = lines.subspan(i + 1, end - i - 1);
    AddElement(line, below, 1, parent, scope);
    const int times = std::min(parent.children.back()->times, MostTimes);
    for (int number = 2; number <= times; ++number) AddElement(line, below, number, parent, scope);
    i = end;
  }
}

void UiTree::AddElement(const UiLine& line, std::span<const UiLine> below, int number, UiElement& parent,
                        Scope& scope) {
  UiElement& element = *parent.children.emplace_back(std::make_unique<UiElement>());
  element.parent = &parent;
  scope.spot.line = line.number;
  element.spot = scope.spot;

  std::string_view name = line.words[0].key;
  bool isNumbered = false;
  if (name.starts_with('@')) {
    name.remove_prefix(1);
    element.boundTo = name;
    isNumbered = name.ends_with("[]");
    if (isNumbered) name.remove_suffix(2);
    name = name.substr(name.rfind('.') + 1);
  }
  if (name.empty()) Fail(scope.spot, "needs a name first");
  element.name = name;
  ReadWords(element, std::span(line.words).subspan(1), scope);
  if (element.times > 1) {
    element.name += std::to_string(number);
  } else if (isNumbered) {
    const auto isAlike = [&](const auto& other) { return other->boundTo == element.boundTo; };
    element.name += std::to_string(std::ranges::count_if(parent.children, isAlike));
  }
  AddElements(below, element.slot ? *element.slot : element, scope);
}

void UiTree::ReadWords(UiElement& element, std::span<const UiWord> words, Scope& scope) {
  Item item;
  bool isOwn = true;  // a value before the first component or piece belongs to the element itself
  for (UiWord word : words) {
    if (!FillIn(word, scope)) continue;
    if (!word.isValue && std::isupper(static_cast<unsigned char>(word.key[0]))) {
      PutIn(element, item, scope);
      item = Begin(element, word.key, scope);
      isOwn = false;
    } else if (item.piece) {
      item.given.push_back(std::move(word));
    } else if (item.part) {
      AddField(*item.part, word, scope.spot);
    } else if (isOwn) {
      ReadOwnWord(element, word, scope.spot);
    }
  }
  PutIn(element, item, scope);
}

UiTree::Item UiTree::Begin(UiElement& element, std::string_view name, const Scope& scope) {
  const auto piece = m_kit.pieces.find(name);
  if (piece != m_kit.pieces.end() && std::ranges::find(scope.open, name) == scope.open.end()) {
    return {.piece = &piece->second, .pieceName = piece->first};
  }
  const TypeInfo* type = FindType(name);
  if (type && type->component) {
    element.parts.push_back({.type = type, .spot = scope.spot});
    return {.part = &element.parts.back()};
  }
  element.hasUnknown = true;
  std::vector<std::string> known;
  for (const TypeInfo* other : RegisteredTypes()) {
    if (other->component) known.push_back(other->name);
  }
  for (const auto& [other, unused] : m_kit.pieces) known.push_back(other);
  Fail(scope.spot, "no component or piece '" + std::string(name) + "'" + DidYouMean(name, known));
  return {};
}

void UiTree::PutIn(UiElement& element, const Item& item, const Scope& scope) {
  if (!item.piece || item.piece->lines.empty()) return;
  if (++m_uses > MostPieceUses) return Fail(scope.spot, "too many pieces");
  Scope inside{.spot = scope.spot, .names = m_kit.lets, .open = scope.open};
  inside.open.push_back(item.pieceName);
  inside.spot.piece = m_uses;
  inside.spot.file = item.piece->spot.file;
  if (inside.spot.use.empty()) {
    inside.spot.use = " (used in " + scope.spot.file + ":" + std::to_string(scope.spot.line) + ")";
  }
  for (const UiWord& parameter : item.piece->parameters) inside.names[parameter.key] = parameter.value;
  std::vector<UiWord> others;
  for (const UiWord& word : item.given) {
    const auto& parameters = item.piece->parameters;
    const bool isFirst = word.key.empty() && !parameters.empty();
    const std::string& name = isFirst ? parameters[0].key : word.key;
    const bool isParameter = std::ranges::find(parameters, name, &UiWord::key) != parameters.end();
    if (isParameter) {
      inside.names[name] = word.value;
    } else {
      others.push_back(word);
    }
  }

  UiElement holder;
  AddElements(item.piece->lines, holder, inside);
  UiElement& made = *holder.children[0];
  for (const UiWord& word : others) SetAtRoot(made, item, word, scope.spot);
  element.placement.AddFrom(made.placement);
  element.isOff |= made.isOff;
  element.hasUnknown |= made.hasUnknown;
  if (UiElement* slot = made.slot ? made.slot : FindNamed(made, "children")) element.slot = slot;
  for (UiPart& part : made.parts) element.parts.push_back(std::move(part));
  for (std::unique_ptr<UiElement>& child : made.children) {
    child->parent = &element;
    element.children.push_back(std::move(child));
  }
}

// A value that is no parameter of the piece goes into a field at the piece's root.
void UiTree::SetAtRoot(UiElement& made, const Item& item, const UiWord& word, const UiSpot& spot) {
  std::vector<std::string> known;
  for (UiPart& part : made.parts) {
    if (part.type->FindAnySpelling(word.key)) return AddField(part, word, spot);
    for (std::string& name : MemberNames(*part.type)) known.push_back(std::move(name));
  }
  for (const UiWord& parameter : item.piece->parameters) known.push_back(parameter.key);
  const std::string hint = DidYouMean(word.key, known);
  if (made.hasUnknown && hint.empty()) return;  // the unknown component may have this field
  Fail(spot, "no field '" + word.key + "' on " + std::string(item.pieceName) + hint);
}

void UiTree::ReadOwnWord(UiElement& element, const UiWord& word, const UiSpot& spot) {
  if (word.isValue) {
    if (!ReadOwnValue(element, word)) {
      Fail(spot, "'" + (word.key.empty() ? word.value : word.key + "=" + word.value) + "' stands before any component");
    }
    return;
  }
  const auto corner = std::ranges::find(corners, word.key, &Corner::name);
  if (corner != std::end(corners)) {
    element.placement.corner = corner->at;
    if (corner->name == "fill") element.placement.size = "*x*";
  } else if (word.key == "off") {
    element.isOff = true;
  } else if (const auto numbers = ReadUiNumbers(word.key); numbers && (numbers->size() <= 2 || numbers->size() == 4)) {
    element.placement.distances = *numbers;
  } else if (IsSize(word.key)) {
    element.placement.size = word.key;
  } else {
    std::vector<std::string> known{"off"};
    for (const Corner& other : corners) known.emplace_back(other.name);
    Fail(spot, "don't understand '" + word.key + "'" + DidYouMean(word.key, known));
  }
}

// False: the element has no such value, or it is a bad one.
bool UiTree::ReadOwnValue(UiElement& element, const UiWord& word) {
  if (word.key == "template") element.templatePath = word.value;
  if (word.key == "layer") element.layer = word.value;
  if (word.key == "tag") element.tag = word.value;
  if (word.key == "template" || word.key == "layer" || word.key == "tag") return true;
  const auto numbers = ReadUiNumbers(word.value);
  if (!numbers) return false;
  const float first = (*numbers)[0];
  if (word.key == "pivot" && numbers->size() == 2) {
    element.placement.pivot = Vec2(first, (*numbers)[1]);
  } else if (numbers->size() != 1) {
    return false;
  } else if (word.key == "times") {
    element.times = std::max(int(first), 1);
  } else if (word.key == "scale") {
    element.scale = first;
  } else if (word.key == "rotation") {
    element.rotation = first;
  } else {
    return false;
  }
  return true;
}

void UiTree::AddField(UiPart& part, const UiWord& word, const UiSpot& spot) {
  const TypeInfo& type = *part.type;
  const TypeInfo::Member* member = word.key.empty() && word.isValue
                                       ? (type.members.empty() ? nullptr : &type.members[0])
                                       : type.FindAnySpelling(word.key);
  if (!word.isValue || !member || member->type->kind == TypeInfo::Kind::Method) {
    return Fail(spot, "no field '" + word.key + "' on " + type.name + DidYouMean(word.key, MemberNames(type)));
  }
  const bool isSetHere = std::ranges::any_of(
      part.fields, [&](const UiField& field) { return field.member == member && field.spot.piece == spot.piece; });
  if (isSetHere) Fail(spot, "'" + member->name + "' of " + type.name + " is set twice");
  std::erase_if(part.fields, [&](const UiField& field) { return field.member == member; });
  part.fields.push_back({member, word.value, spot});
}

// False: the word names something unknown.
bool UiTree::FillIn(UiWord& word, const Scope& scope) {
  std::string fault = engine::FillIn(word, scope.names);
  if (!fault.empty()) Fail(scope.spot, fault);
  return fault.empty();
}

}  // namespace engine

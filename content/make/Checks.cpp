#include "content/make/Checks.h"

#include <algorithm>
#include <cctype>
#include <regex>
#include <set>

namespace make {

namespace {

using Names = std::set<std::string, std::less<>>;

std::string WithoutComments(std::string_view path, const std::string& text) {
  static const std::regex comment("(^|\n) *#[^\n]*");
  return path.ends_with(".ui") ? std::regex_replace(text, comment, "$1") : text;
}

// ---- Texts

Names Placeholders(std::string_view text) {
  Names found;
  for (std::size_t open; (open = text.find('{')) != text.npos;) {
    const std::size_t close = text.find('}', open);
    if (close == text.npos) break;
    found.emplace(text.substr(open, close - open + 1));
    text.remove_prefix(close + 1);
  }
  return found;
}

std::string Joined(const Names& names) {
  std::string text;
  for (const std::string& name : names) text += (text.empty() ? "" : " ") + name;
  return text;
}

// How many forms a word needs that stands behind a number: "weapon|weapons", "пушка|пушки|пушек".
std::size_t FormsOf(std::string_view language) { return language == "ru" ? 3 : 2; }

bool IsLatin(unsigned char sign) { return std::isalpha(sign); }

// Whether a language is written in Latin letters, like French and unlike Russian.
bool IsInLatinLetters(const Json& texts) {
  std::ptrdiff_t latin = 0, others = 0;
  for (const Json& text : texts) {
    const std::string& signs = text.get_ref<const std::string&>();
    latin += std::ranges::count_if(signs, IsLatin);
    others += std::ranges::count_if(signs, [](unsigned char sign) { return sign > 127; });
  }
  return latin > others;
}

// Addresses, signs and "English" are the same everywhere. Other languages in Latin letters may share single words with
// English, too: "Radar", "{0} min".
bool NeedsTranslation(std::string_view text, bool isInLatinLetters) {
  const auto first = std::ranges::find_if(text, IsLatin);
  if (first == text.end() || text.find_first_of("/@") != text.npos || text == "English") return false;
  const auto blank = std::find(first, text.end(), ' ');
  return !isInLatinLetters || std::any_of(blank, text.end(), IsLatin);
}

void CheckLanguage(std::string_view language, const Json& texts, const Json& english, Product& product) {
  const std::string where = "texts/" + std::string(language) + ".json";
  const bool isInLatinLetters = IsInLatinLetters(texts);
  for (const auto& [key, text] : english.items()) {
    if (!texts.contains(key)) {
      product.Fault(where, "there is no text for '" + key + "'");
      continue;
    }
    const std::string own = texts[key];
    if (Placeholders(own) != Placeholders(text.get<std::string>()))
      product.Fault(where, "'" + key + "' has other placeholders than in English");
    if (language != "en" && own == text.get<std::string>() && NeedsTranslation(own, isInLatinLetters))
      product.Fault(where, "'" + key + "' is still in English");
    const auto forms = std::size_t(std::ranges::count(own, '|')) + 1;
    if (forms > 1 && forms != FormsOf(language))
      product.Fault(where, "'" + key + "' needs " + std::to_string(FormsOf(language)) + " forms");
  }
  for (const auto& [key, text] : texts.items())
    if (!english.contains(key)) product.Fault("texts/en.json", "there is no text for '" + key + "'");
}

// Whether a word in quotes can only be the key of a text: by its prefix, in screens also by an underscore.
bool IsKey(std::string_view word, bool inScreen) {
  constexpr std::string_view Prefixes[] = {"ui_",   "title_",   "help_",    "map_",   "game_mode_", "combo_",
                                           "skin_", "ability_", "payload_", "offer_", "task_"};
  if (std::ranges::any_of(Prefixes, [&](std::string_view prefix) { return word.starts_with(prefix); })) return true;
  const auto isPlain = [](char letter) { return letter == '_' || (letter >= 'a' && letter <= 'z'); };
  return inScreen && word.find('_') != word.npos && std::ranges::all_of(word, isPlain);
}

std::vector<std::string_view> Quoted(std::string_view text) {
  std::vector<std::string_view> words;
  for (std::size_t open; (open = text.find('"')) != text.npos;) {
    const std::size_t close = text.find('"', open + 1);
    if (close == text.npos) break;
    words.push_back(text.substr(open + 1, close - open - 1));
    text.remove_prefix(close + 1);
  }
  return words;
}

void CheckKeysInDocument(const std::string& path, std::string_view text, const Json& english, Product& product) {
  const bool inScreen = path.ends_with(".ui");
  for (const std::string_view word : Quoted(text))
    if (IsKey(word, inScreen) && !english.contains(word))
      product.Fault(path, "there is no text for '" + std::string(word) + "'");
}

// Two keys may not have the same text if both are on one screen, or begin alike, as with "combo_".
void CheckLabels(const Catalogue& catalogue, const std::string& language, const Json& texts, Product& product) {
  std::map<std::string, std::vector<std::string>> together;
  for (const auto& [path, source] : catalogue.AllSources()) {
    if (!source.EndsWith(".ui")) continue;
    const std::string screen = WithoutComments(path, source.text);
    for (const std::string_view word : Quoted(screen)) together[path].emplace_back(word);
  }
  for (const auto& [key, text] : texts.items())
    if (const std::size_t kind = key.find('_') + 1; kind > 0 && !key.starts_with("ui_"))
      together[key.substr(0, kind) + "*"].push_back(key);
  for (const auto& [where, words] : together) {
    std::map<Json, std::string> keys;
    for (const std::string& word : words) {
      if (!texts.contains(word)) continue;
      const std::string& first = keys.try_emplace(texts[word], word).first->second;
      if (first != word) product.Fault(language, "'" + word + "' says the same as '" + first + "' in " + where);
    }
  }
}

// ---- Animators

// The names that a controller has, by kind: "triggers", "states", "calls" ...
using Graph = std::map<std::string, Names>;
constexpr const char* Parameters[] = {"triggers", "bools", "ints", "floats"};

// Takes a list of names, or parameters as controllers declare them: "'Speed Straight'=1 Emoji".
Names NamesOf(const Json& list) {
  if (!list.is_string()) return {list.begin(), list.end()};
  Names names;
  for (const std::string& word : WordsIn(list.get<std::string>(), '\'')) names.insert(word.substr(0, word.find('=')));
  return names;
}

class AnimatorCheck {
 public:
  explicit AnimatorCheck(Product& product) : m_product(product) {}

  void Check(const std::string& controller, const Json& kind) {
    const std::string where = "resources/" + controller + ".controller";
    const Json* document = Find(where);
    if (!document) return m_product.Fault(where, "is missing; it is the " + kind.at("kind").get<std::string>() + "'s");
    const Json exchange = document->value("exchange", Json::object());
    while (document->contains("base")) {
      document = Find("resources/" + (*document)["base"].get<std::string>() + ".controller");
      if (!document) return m_product.Fault(where, "its base is missing");
    }
    Graph graph = Read(*document, exchange);
    for (const auto& [what, wanted] : kind.items()) {
      if (what == "kind" || what == "controllers") continue;
      for (const std::string& name : NamesOf(wanted))
        if (!graph[what].contains(name))
          m_product.Fault(where, "has no " + what.substr(0, what.size() - 1) + " '" + name + "'");
    }
  }

 private:
  // `exchange`: other clips in place of the controller's own.
  Graph Read(const Json& controller, const Json& exchange) {
    Graph graph;
    for (const char* what : Parameters) graph[what] = NamesOf(controller.value(what, ""));
    const auto addCalls = [&](const std::string& clip) {
      const Json* document = Find("resources/" + exchange.value(clip, clip) + ".anim");
      if (!document || !document->contains("calls")) return;  // CheckReferences tells of missing ones
      for (const Json& call : document->at("calls")) graph["calls"].insert(call.at(1).get<std::string>());
    };
    const Json layers = controller.value("layers", Json::array());
    for (const Json& layer : layers) {
      for (const Json& state : layer.at("states")) {
        const std::string name = state.at("name");
        graph["states"].insert(name.substr(name.rfind('/') + 1));
        if (name.find('/') != name.npos) graph["machines"].insert(name.substr(0, name.rfind('/')));
        if (state.contains("clip")) addCalls(state["clip"]);
        const Json clips = state.value("clips", Json::array());
        for (const Json& clip : clips) addCalls(clip.at(0));
      }
    }
    return graph;
  }

  const Json* Find(const std::string& path) {
    if (const auto known = m_documents.find(path); known != m_documents.end()) return &known->second;
    const auto file = m_product.files.find(path);
    if (file == m_product.files.end()) return nullptr;
    return &(m_documents[path] = ReadJson({path, file->second}, m_product));
  }

  Product& m_product;
  std::map<std::string, Json> m_documents;
};

// ---- References

// Everything that the game can look up: paths without extension, and the names of the topmost folders.
struct Resources {
  Names paths, folders;

  explicit Resources(const Product& product) {
    for (const auto& [file, bytes] : product.files) {
      const std::string path = ResourcePath(file);
      const std::size_t slash = path.find('/');
      if (slash == path.npos) continue;
      paths.insert(path);
      folders.insert(path.substr(0, slash));
    }
  }
  bool IsLost(std::string_view word) const {
    if (word.starts_with("template:")) word.remove_prefix(9);
    const std::size_t slash = word.find('/');
    return slash != word.npos && folders.contains(word.substr(0, slash)) && !paths.contains(word) &&
           word.find(' ') == word.npos;
  }
};

bool IsDocument(std::string_view path) {
  constexpr std::string_view Extensions[] = {".prefab", ".scene", ".asset", ".controller", ".ui"};
  return std::ranges::any_of(Extensions, [&](std::string_view extension) { return path.ends_with(extension); });
}

// ---- Names

struct NameCheck {
  const Names& layers;
  const Names& tags;
  const std::string& path;
  Product& product;
  std::map<int, std::string> netIds;

  void Object(const Json& object, const std::string& parent) {
    if (!object.is_object()) return;
    const std::string name = parent + "/" + object.value("name", "");
    if (const std::string layer = object.value("layer", "Default"); !layers.contains(layer))
      product.Fault(path + name, "there is no layer '" + layer + "'");
    if (const std::string tag = object.value("tag", "Untagged"); !tags.contains(tag))
      product.Fault(path + name, "there is no tag '" + tag + "'");
    const Json components = object.value("components", Json::object());
    if (const auto net = components.find("NetObject"); net != components.end() && net->is_object())
      NetId(net->value("netId", 0), name);
    const Json children = object.value("children", Json::array());
    for (const Json& child : children) Object(child, name);
  }

  void NetId(int id, const std::string& name) {
    if (id == 0) return;
    const auto [other, isNew] = netIds.try_emplace(id, name);
    if (!isNew) product.Fault(path + name, "has the same netId as " + other->second);
    if (id < 1 || id > 99999) product.Fault(path + name, "a netId lies between 1 and 99999");
  }
};

bool AreTexts(const Catalogue& catalogue, Product& product) {
  const std::size_t before = product.faults.size();
  for (const auto& [path, source] : catalogue.AllSources()) {
    if (!source.IsBelow("texts/") || source.Name() == "languages") continue;
    const Json texts = ReadJson(source, product);
    for (const auto& [key, text] : texts.items())
      if (!text.is_string()) product.Fault(path, "'" + key + "' is a text, between quotes: not " + text.dump());
  }
  return product.faults.size() == before;
}

// Players choose from the list of languages, so each row has its texts.
void CheckLanguages(const Catalogue& catalogue, Product& product) {
  const Json list = catalogue.Read("texts/languages.json", product);
  if (!list.contains("languages")) return;
  for (const Json& language : list.at("languages")) {
    const std::string file = "texts/" + language.at("shortcut").get<std::string>() + ".json";
    if (!catalogue.Find(file)) product.Fault("texts/languages.json", file + " is missing");
  }
}

}  // namespace

void CheckTexts(const Catalogue& catalogue, Product& product) {
  CheckLanguages(catalogue, product);
  if (!AreTexts(catalogue, product)) return;
  const Json english = catalogue.Read("texts/en.json", product);
  for (const auto& [path, source] : catalogue.AllSources()) {
    if (!source.IsBelow("texts/") || source.Name() == "languages") continue;
    const Json texts = ReadJson(source, product);
    CheckLanguage(source.Name(), texts, english, product);
    CheckLabels(catalogue, path, texts, product);
  }

  const Json demanded = catalogue.Read("lists/texts.json", product);
  for (const std::string row : demanded) {
    const std::string key = row.substr(0, row.find(' '));
    if (!english.contains(key))
      product.Fault("texts/en.json", "there is no text for '" + key + "'");
    else if (const Names allowed = Placeholders(row);
             !std::ranges::includes(allowed, Placeholders(english[key].get<std::string>())))
      product.Fault("texts/en.json", "'" + key + "' gets only " + (allowed.empty() ? "its key" : Joined(allowed)));
  }
  for (const auto& [path, source] : catalogue.AllSources())
    if (source.IsBelow("catalogue/")) CheckKeysInDocument(path, source.text, english, product);
}

void CheckKeys(const Catalogue& catalogue, Product& product) {
  const Json english = catalogue.Read("texts/en.json", product);
  for (const auto& [path, bytes] : product.files)
    if (path.ends_with(".ui") || path.ends_with(".prefab") || path.ends_with(".scene") || path.ends_with(".asset"))
      CheckKeysInDocument(path, WithoutComments(path, bytes), english, product);
}

void CheckAnimators(const Catalogue& catalogue, Product& product) {
  AnimatorCheck check(product);
  const Json kinds = catalogue.Read("lists/animators.json", product);
  for (const Json& kind : kinds)
    for (const std::string controller : kind.at("controllers")) check.Check(controller, kind);
}

void CheckReferences(const Catalogue& catalogue, Product& product) {
  const Resources resources(product);
  const auto check = [&](const std::string& path, const std::string& text) {
    constexpr std::string_view Ends = "\"= \n[],";  // signs that end a word, in JSON and in screens
    for (std::size_t start = 0; (start = text.find_first_not_of(Ends, start)) != text.npos;) {
      const std::size_t end = std::min(text.find_first_of(Ends, start), text.size());
      if (const auto word = std::string_view(text).substr(start, end - start); resources.IsLost(word))
        product.Fault(path, "there is no '" + std::string(word) + "'");
      start = end;
    }
  };
  for (const auto& [path, source] : catalogue.AllSources())
    if (source.IsBelow("catalogue/")) check(path, source.text);
  if (!product.faults.empty()) return;  // documents built from the catalogue would show the same faults
  for (const auto& [path, bytes] : product.files)
    if (IsDocument(path)) check(path, WithoutComments(path, bytes));
}

void CheckNames(const Catalogue& catalogue, Product& product) {
  const Json project = catalogue.Read("project.json", product);
  const Names layers(project.at("layers").begin(), project.at("layers").end());
  const Names tags(project.at("tags").begin(), project.at("tags").end());
  for (const auto& [path, bytes] : product.files) {
    if (!path.ends_with(".prefab") && !path.ends_with(".scene")) continue;
    NameCheck check{.layers = layers, .tags = tags, .path = path, .product = product};
    const Json document = ReadJson({path, bytes}, product);
    if (document.is_array())
      for (const Json& root : document) check.Object(root, "");
    else
      check.Object(document, "");
  }
}

}  // namespace make

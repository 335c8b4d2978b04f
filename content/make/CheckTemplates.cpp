// What templates must carry, whatever else is in them: lists/templates.json.
#include <algorithm>

#include "content/make/Checks.h"

namespace make {

namespace {

// Compares a path with a pattern like "Weapons/*_TPS": its one star stands for anything.
bool Fits(std::string_view path, std::string_view pattern) {
  const std::size_t star = pattern.find('*');
  if (star == pattern.npos) return path == pattern;
  return path.size() + 1 >= pattern.size() && path.starts_with(pattern.substr(0, star)) &&
         path.ends_with(pattern.substr(star + 1));
}

constexpr const char* Lost = "?";  // stands for the components of a template that is missing

struct Template {
  std::string file;
  Json document;
};

// All templates and scenes by their resource path.
class Templates {
 public:
  explicit Templates(Product& product) {
    for (const auto& [file, bytes] : product.files) {
      if (file.ends_with(".prefab") || file.ends_with(".scene"))
        m_all[ResourcePath(file)] = {file, ReadJson({file, bytes}, product)};
    }
  }

  const std::map<std::string, Template>& All() const { return m_all; }

  // The components of an object, those of the templates it is made from included.
  void AddOwn(const Json& object, std::vector<std::string>& names) const {
    if (const auto components = object.find("components"); components != object.end())
      for (const auto& item : components->items()) names.push_back(item.key());
    if (const Json* base = BaseOf(object))
      AddOwn(*base, names);
    else if (object.contains("template"))
      names.push_back(Lost);
  }

  // The components of an object and of all below it.
  void AddAll(const Json& object, std::vector<std::string>& names) const {
    if (object.is_array())
      for (const Json& root : object) AddAll(root, names);
    if (!object.is_object()) return;
    AddOwn(object, names);
    for (const Json* made = &object; made; made = BaseOf(*made))
      if (const auto children = made->find("children"); children != made->end()) AddAll(*children, names);
  }

 private:
  const Json* BaseOf(const Json& object) const {
    const auto base = m_all.find(object.value("template", ""));
    return base == m_all.end() ? nullptr : &base->second.document;
  }
  std::map<std::string, Template> m_all;
};

}  // namespace

void CheckTemplates(const Catalogue& catalogue, Product& product) {
  const Templates templates(product);
  for (const Json& rule : catalogue.Read("lists/templates.json", product)) {
    const std::string pattern = rule.at("templates");
    bool isUsed = false;
    for (const auto& [path, made] : templates.All()) {
      if (!Fits(path, pattern)) continue;
      const auto& [file, document] = made;
      isUsed = true;
      std::vector<std::string> own, all;
      templates.AddAll(document, all);
      if (std::ranges::count(all, Lost) > 0) continue;  // the missing template is told already
      if (document.is_object()) templates.AddOwn(document, own);
      for (const std::string& name : WordsIn(rule.value("have", "")))
        if (std::ranges::count(all, name) == 0) product.Fault(file, "has no " + name);
      for (const std::string& name : WordsIn(rule.value("haveOne", "")))
        if (std::ranges::count(all, name) != 1) product.Fault(file, "needs one " + name + ", no more");
      for (const std::string& name : WordsIn(rule.value("lackOnTop", "")))
        if (std::ranges::count(own, name) > 0) product.Fault(file, "must have no " + name + " on its top object");
    }
    if (!isUsed) product.Fault("lists/templates.json", "nothing is called '" + pattern + "'");
  }
}

}  // namespace make

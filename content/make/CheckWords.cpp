// Which names sources may use: lists/words.json.
#include <algorithm>

#include "content/make/Checks.h"

namespace make {

namespace {

struct WordCheck {
  const std::vector<std::string>& words;
  const std::string& where;
  Product& faults;

  bool Has(const std::string& word) const { return std::ranges::count(words, word) > 0; }

  // `value` has to be one of `choices`: "Color|Pattern".
  void OneOf(const std::string& choices, const std::string& name, const Json& value) const {
    const Json list = value.is_array() ? value : Json::array({value});
    for (const Json& chosen : list) {
      const std::string word = chosen.is_string() ? chosen.get<std::string>() : chosen.dump();
      if (('|' + choices + '|').find('|' + word + '|') == choices.npos)
        faults.Fault(where, "there is no " + name + " '" + word + "': lists/words.json has " + choices);
    }
  }

  void Member(const std::string& name, const Json& value) {
    if (Has(name + '*')) return;
    for (const std::string& word : words)
      if (word.starts_with(name + '=')) return OneOf(word.substr(name.size() + 1), name, value);
    if (Has(name + '/')) {
      for (const Json& named : value) Inside(named);
      return;
    }
    if (!name.empty() && !Has(name))
      faults.Fault(where, "no value is called '" + name + "': lists/words.json has those that are read");
    Inside(value);
  }

  void Inside(const Json& value) {
    if (value.is_object())
      for (const auto& [name, member] : value.items()) Member(name, member);
    if (value.is_array())
      for (const Json& item : value) Inside(item);
  }
};

}  // namespace

void CheckWords(const Catalogue& catalogue, Product& product) {
  const Json lists = catalogue.Read("lists/words.json", product);
  for (const auto& [kind, list] : lists.items()) {
    const std::vector<std::string> words = WordsIn(list.get<std::string>());
    for (const auto& [path, source] : catalogue.AllSources())
      if (source.EndsWith(kind))
        WordCheck{.words = words, .where = path, .faults = product}.Member("", ReadJson(source, product));
  }
}

}  // namespace make

// "Gui/Pieces/Longest.ui": the longest names, texts and prices of any language. Screens take them as their samples, so
// that whoever draws a screen sees what has no room.
#include <algorithm>

#include "content/make/Catalogue.h"

namespace make {

namespace {

std::size_t LettersIn(const std::string& text) { return engine::FromUtf8(text).size(); }

// A name as long as allowed, and without a blank at which it could be broken.
std::string PlayerName(int letters) {
  constexpr std::string_view Broad = "БелоснежкаМария";  // two bytes a letter
  std::string name;
  for (int i = 0; i < letters; ++i) name += Broad.substr(std::size_t(2 * i) % Broad.size(), 2);
  return name;
}

std::string Timed(const Json& texts, const char* key, std::string_view number) {
  std::string text = texts.at(key);
  return text.replace(text.find("{0}"), 3, number);
}

std::string WithBlanks(int number) {
  std::string digits = std::to_string(number);
  for (int at = int(digits.size()) - 3; at > 0; at -= 3) digits.insert(std::size_t(at), " ");
  return digits;
}

}  // namespace

void MakeLongest(const Catalogue& catalogue, Product& product) {
  std::map<std::string, std::string> longest{
      {"longestPlayer", PlayerName(catalogue.economy.at("userNameMaxLength").get<int>())}};
  const auto take = [&](const char* name, const std::string& text) {
    if (std::string& best = longest[name]; LettersIn(text) > LettersIn(best)) best = text;
  };
  int price = 0;
  for (const Weapon& weapon : catalogue.weapons) {
    take("longestWeapon", weapon.title);
    price = std::max(price, weapon.price.s);
  }
  take("longestPrice", WithBlanks(price));
  for (const auto& [path, source] : catalogue.AllSources()) {
    if (!source.IsBelow("texts/") || source.Name() == "languages") continue;
    const Json texts = ReadJson(source, product);
    const auto takeOf = [&](const char* name, const Json& rows, const char* field) {
      for (const Json& row : rows) take(name, texts.value(row.at(field).get<std::string>(), ""));
    };
    take("longestTime", Timed(texts, "formated_hours", "23") + " " + Timed(texts, "formated_minutes", "59"));
    takeOf("longestAbility", catalogue.abilities.at("active"), "title");
    takeOf("longestAbilityText", catalogue.abilities.at("active"), "text");
    takeOf("longestOffer", catalogue.economy.at("offers"), "title");
    takeOf("longestOfferText", catalogue.economy.at("offers"), "text");
    takeOf("longestTask", catalogue.economy.at("tasks"), "title");
    takeOf("longestTaskText", catalogue.economy.at("tasks"), "desc");
  }
  std::string file;
  for (const auto& [name, text] : longest) file += "let " + name + "=" + Json(text).dump() + "\n";
  product.Resource("Gui/Pieces/Longest.ui", file);
}

}  // namespace make

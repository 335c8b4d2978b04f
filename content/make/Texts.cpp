// texts/: what the game says, in every language.
#include "content/make/Kinds.h"

namespace make {

namespace {

void MakeLanguages(const Json& text, Product& product) {
  product.Resource("Locales/languagesAll.json", WriteJson(text.at("languages")));
  product.Resource("Locales/defaultLanguages.json", WriteJson({{"defaultLanguage", text.at("fallback")}}));
}

}  // namespace

void MakeTexts(const Source& source, const Catalogue&, Product& product) {
  const Json text = ReadJson(source, product);
  if (text.is_null()) return;
  if (source.Name() == "languages") return MakeLanguages(text, product);
  const std::string file = std::string(source.Name()) + ".json";
  product.Resource("Locales/" + file, WriteJson(text));
  product.File("remote/locales/" + file, WriteJson(text));
}

}  // namespace make

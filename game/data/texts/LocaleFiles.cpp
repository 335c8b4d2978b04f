// The documents in "Locales".
#include <algorithm>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/core/PlainText.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

constexpr std::string_view ShippedLanguages[] = {"English", "Russian"};

struct LanguageEntry {
  std::string name, shortcut, culture, native;
  bool rtl = false;

  static void Fields(auto&& field) {
    using T = LanguageEntry;
    field(Names<&T::name, &T::shortcut, &T::culture, &T::native, &T::rtl>);
  }
};

struct DefaultLanguage {
  std::string defaultLanguage;
  static void Fields(auto&& field) { field(Names<&DefaultLanguage::defaultLanguage>); }
};

std::vector<LocaleInfo> ReadLanguages() {
  std::vector<LanguageEntry> entries;
  const Ref<TextAsset> document = Resources::Load<TextAsset>("Locales/languagesAll");
  if (!document || !ReadJson(document->text, entries)) return {};
  std::vector<LocaleInfo> languages;
  for (const LanguageEntry& entry : entries) {
    if (entry.name.empty() || entry.shortcut.empty()) {
      CinderLog::LogError("Locales/languagesAll: language \"{0}\" is damaged and left out", entry.name);
    } else {
      languages.push_back({entry.name, entry.shortcut, entry.native, entry.culture, entry.rtl});
    }
  }
  return languages;
}

std::string FallbackLanguage() {
  DefaultLanguage fallback;
  const Ref<TextAsset> document = Resources::Load<TextAsset>("Locales/defaultLanguages");
  return document && ReadJson(document->text, fallback) ? fallback.defaultLanguage : "";
}

std::vector<LocaleInfo> Select(const std::vector<LocaleInfo>& languages, std::span<const std::string_view> names) {
  std::vector<LocaleInfo> selected;
  std::ranges::copy_if(languages, std::back_inserter(selected), [names](const LocaleInfo& language) {
    return std::ranges::any_of(names, [&](std::string_view name) {
      return IsSameIgnoringCase(name, language.Name) || IsSameIgnoringCase(name, language.Shortcut);
    });
  });
  return selected;
}

// Never none: without a usable document the game is in English.
std::vector<LocaleInfo> LanguagesToOffer() {
  const std::vector<LocaleInfo> all = ReadLanguages();
  std::vector<LocaleInfo> offered = Select(all, ShippedLanguages);
  if (offered.empty() && !all.empty()) {
    const std::string fallback = FallbackLanguage();
    offered = Select(all, std::array{std::string_view(fallback)});
  }
  if (offered.empty())
    offered.push_back({.Name = "English", .Shortcut = "en", .Native = "English", .Culture = "en_US"});
  return offered;
}

bool LoadTexts(const std::string& shortcut) {
  const Ref<TextAsset> texts = Resources::Load<TextAsset>("Locales/" + shortcut);
  return texts && Locale::AddStrings(texts->text);
}

}  // namespace

std::string Locale::Load(std::string_view wanted, std::string_view otherwise) {
  SetSupported(LanguagesToOffer());
  if (!SetCurrent(wanted, otherwise)) SetCurrent(Supported().front().Shortcut, {});
  if (!LoadTexts(Current().Shortcut) && Current().Shortcut != "en") LoadTexts("en");
  return Current().Shortcut;
}

}  // namespace game

// Reads the documents in "Locales".
#include <algorithm>
#include <charconv>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/core/PlainText.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

constexpr std::string_view ShippedLanguages[] = {"English", "Russian"};

struct LanguageEntry {
  std::string name, shortcut, culture, native, inputRanges, fbLocale;
  bool rtl = false;
};

struct DefaultLanguage {
  std::string defaultLanguage;
};

// Reads a range of letters like "0041-005A".
std::optional<LocaleInfo::UnicodeRange> ReadRange(std::string_view text) {
  std::uint32_t first = 0, last = 0;
  const char* end = text.data() + text.size();
  const auto [sign, error] = std::from_chars(text.data(), end, first, 16);
  if (error != std::errc() || sign == end || *sign != '-') return std::nullopt;
  const auto [stop, lastError] = std::from_chars(sign + 1, end, last, 16);
  return lastError == std::errc() && stop == end ? std::optional(LocaleInfo::UnicodeRange{first, last}) : std::nullopt;
}

std::optional<std::vector<LocaleInfo::UnicodeRange>> ReadRanges(std::string text) {
  std::erase_if(text, [](unsigned char c) { return std::isspace(c); });
  std::vector<LocaleInfo::UnicodeRange> ranges;
  for (std::size_t start = 0; start < text.size();) {
    const std::size_t end = std::min(text.find(',', start), text.size());
    const auto range = ReadRange(std::string_view(text).substr(start, end - start));
    if (!range) return std::nullopt;
    ranges.push_back(*range);
    start = end + 1;
  }
  return ranges;
}

std::vector<LocaleInfo> ReadLanguages() {
  std::vector<LanguageEntry> entries;
  const Ref<TextAsset> document = Resources::Load<TextAsset>("Locales/languagesAll");
  if (!document || !ReadJson(document->text, entries)) return {};
  std::vector<LocaleInfo> languages;
  for (LanguageEntry& entry : entries) {
    auto ranges = ReadRanges(entry.inputRanges);
    if (entry.name.empty() || entry.shortcut.empty() || !ranges) {
      CinderLog::LogError("Locales/languagesAll: language \"{0}\" is damaged and left out", entry.name);
    } else {
      languages.push_back(
          {entry.name, entry.shortcut, entry.native, entry.culture, entry.fbLocale, entry.rtl, std::move(*ranges)});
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

// Never empty: without a usable document the game is in English.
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

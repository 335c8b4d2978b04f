#pragma once
#include <array>
#include <concepts>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/tools/Format.h"

namespace game {

struct LocaleInfo {
  struct UnicodeRange {  // both ends included
    char32_t start = 0, end = 0;
  };
  std::string Name, Shortcut, Native, Culture, FbLocale;  // "English", "en", "English", "en_US", "en_US"
  bool RTL = false;
  std::vector<UnicodeRange> InputRanges;  // what may be typed; empty: everything

  bool IsCharInputAllowed(char32_t) const;
};

struct IRtlTextFixer {
  virtual ~IRtlTextFixer() = default;
  virtual std::string Fix(std::string_view logical) const = 0;  // the letters in the order in which they are drawn
};

// What fills "{0}". Whole numbers can also choose a plural form.
struct LocaleArgument {
  std::string text;
  std::optional<std::int64_t> number;

  template <class T> LocaleArgument(const T& value) : text(ToText(value)) {
    if constexpr (std::integral<T> && !std::same_as<T, bool>) number = static_cast<std::int64_t>(value);
  }
};

// Texts by key, in the player's language. A text may have several plural forms, like "day|days" for the key unit_days.
// Another text can link to them: in "{0} [unit_days#0] ago" the link becomes the form that suits argument 0.
struct Locale {
  // Gives the key itself if there is no such key or if arguments are missing. Without any arguments the text comes as
  // it is written.
  static std::string TryGet(std::string_view id) { return TryGetWith(id, {}); }
  template <class... A> static std::string TryGet(std::string_view id, const A&... arguments) {
    return TryGetWith(id, std::array<LocaleArgument, sizeof...(A)>{LocaleArgument(arguments)...});
  }
  static std::string TryGetWith(std::string_view id, std::span<const LocaleArgument> arguments);
  // The text of `id + suffix` in the form that suits the number. If there is no such text: that of `id`, as written.
  static std::string GetPluralForm(std::string_view id, std::string_view suffix, int number);
  static std::size_t GetPluralFormIndex(std::int64_t number);
  static bool ContainsKey(std::string_view id);

  static const LocaleInfo& Current();  // empty until a language is set
  static const std::vector<LocaleInfo>& Supported();
  static const LocaleInfo* TryGetLocale(const std::function<bool(const LocaleInfo&)>& condition);  // null: none fits
  static std::string LocaleShortName(std::string_view language);   // "English" and "en_US": "EN"
  static std::string CountryShortName(std::string_view language);  // "English" and "en_US": "US"

  // At the start of the game: loads the languages, chooses one, loads its built-in texts and returns its shortcut.
  static std::string Load(std::string_view wanted, std::string_view otherwise);
  static void SetSupported(std::vector<LocaleInfo>);
  // Chooses the wanted language, else the device's, else `otherwise`. False: none of them is supported.
  static bool SetCurrent(std::string_view wanted, std::string_view otherwise);  // shortcuts like "en"
  // Adds texts by key, in place of older ones. False: the document is damaged, and nothing has changed.
  static bool AddStrings(std::string_view json);
  static void AddStrings(const std::map<std::string, std::string>&);
  static void Uninit();  // forgets the texts; the languages stay
  static void SetRtlFixer(std::unique_ptr<IRtlTextFixer>);
};

}  // namespace game

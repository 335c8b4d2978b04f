#pragma once
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>
#include "game/foundation/Format.h"

namespace game {

struct LocaleInfo {
  struct UnicodeRange {
    int start = 0, end = 0;
  };                                                      // both ends included
  std::string Name, Shortcut, Native, Culture, FbLocale;  // "English", "en", "English", "en_US"
  bool RTL = false;
  std::vector<UnicodeRange> InputRanges;  // what may be typed; empty: everything
  bool IsCharInputAllowed(char32_t) const;
};

struct IRtlTextFixer {
  virtual ~IRtlTextFixer() = default;
  virtual std::string Fix(std::string_view logical) const = 0;  // to be drawn from left to right
};

// Texts by key, in the player's language.
struct Locale {
  // The text of a key with "{0}" filled in and its plural links resolved. No such key: the key itself.
  template <class... A> static std::string TryGet(std::string_view id, const A&... arguments);
  static std::string TryGetWith(std::string_view id, std::span<const std::string> arguments);
  static std::string GetPluralForm(std::string_view id, std::string_view suffix, int number);
  static bool ContainsKey(std::string_view id);

  static const LocaleInfo& Current();
  static const std::vector<LocaleInfo>& Supported();
  static std::string CountryShortName(std::string_view language);  // "English": "US"

  // For the start of the game. SetCurrent also sets TextByKey() of Format.h, which reads units and separators there.
  static void SetSupported(std::vector<LocaleInfo>);
  static void SetCurrent(std::string_view wanted, std::string_view otherwise);  // shortcuts
  static void AddStrings(const std::map<std::string, std::string>&);            // replace those of the same key
  static bool IsInited();
  static void Uninit();
  static void SetRtlFixer(std::unique_ptr<IRtlTextFixer>);
};

}  // namespace game

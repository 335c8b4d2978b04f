#include "game/data/texts/Locale.h"

#include <algorithm>
#include <cctype>
#include <set>

#include "engine/assets/Record.h"
#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/core/PlainText.h"
#include "engine/ui/Text.h"
#include "game/foundation/log/CinderLog.h"

namespace game {
namespace {

struct LocaleState {
  std::vector<LocaleInfo> supported;
  LocaleInfo current;
  std::map<std::string, std::string, std::less<>> texts;
  std::unique_ptr<IRtlTextFixer> rtlFixer;
};
Global<LocaleState> state;

// Which plural form a language uses for a number other than 1.
using PluralRule = std::size_t (*)(std::int64_t number);
std::size_t OneForm(std::int64_t) { return 0; }
std::size_t Many(std::int64_t) { return 1; }
std::size_t ManyFromTwo(std::int64_t number) { return number > 1; }
std::size_t OneFewMany(std::int64_t number) {
  const std::int64_t ones = number % 10, tens = number % 100;
  if (ones == 1) return tens == 11 ? 2 : 0;
  return ones >= 2 && ones <= 4 && (tens < 10 || tens > 19) ? 1 : 2;
}

struct PluralRow {
  std::string_view shortcut;
  PluralRule rule;
};
constexpr PluralRow PluralRules[] = {{"ru", OneFewMany}, {"en", Many},     {"de", Many},        {"es", Many},
                                     {"it", Many},       {"pt", Many},     {"fr", ManyFromTwo}, {"tr", ManyFromTwo},
                                     {"zh", OneForm},    {"zht", OneForm}, {"ko", OneForm},     {"jp", OneForm}};

struct CultureRow {
  std::string_view language, culture;
};
constexpr CultureRow Cultures[] = {{"English", "en_US"},    {"Spanish", "es_ES"}, {"Russian", "ru_RU"},
                                   {"German", "de_DE"},     {"French", "fr_FR"},  {"Italian", "it_IT"},
                                   {"Portuguese", "pt_BR"}, {"Turkish", "tr_TR"}, {"ChineseTraditional", "zh_TW"},
                                   {"Japanese", "ja_JP"},   {"Korean", "ko_KR"},  {"ChineseSimplified", "zh_CN"}};

std::string_view Written(std::string_view id) {
  const auto found = state->texts.find(id);
  if (found != state->texts.end()) return found->second;
  CinderLog::LogWarning("String with id \"{0}\" not found", id);
  return id;
}

// One plural form of a text; the first form if the text has fewer.
std::string_view Form(std::string_view key, std::size_t index) {
  std::string_view forms = Written(key);
  const auto count = static_cast<std::size_t>(std::ranges::count(forms, '|')) + 1;
  if (index >= count) {
    CinderLog::LogWarning("Plural form index {0} should be less than number of forms ({1}) for key: {2}", index, count,
                          key);
    index = 0;
  }
  for (; index > 0; --index) forms.remove_prefix(forms.find('|') + 1);
  return forms.substr(0, forms.find('|'));
}

// A link like "unit_days#0": the text `key` in the plural form that suits argument 0.
struct PluralLink {
  std::string_view key;
  std::size_t argument = 0;
};
std::optional<PluralLink> ReadLink(std::string_view text) {
  const std::size_t sign = text.find('#');
  if (sign == text.npos || sign == 0) return std::nullopt;
  const std::string_view key = text.substr(0, sign);
  const auto argument = ReadNumber<std::size_t>(text.substr(sign + 1));
  const bool isKey = std::ranges::all_of(key, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
  return isKey && argument ? std::optional(PluralLink{key, *argument}) : std::nullopt;
}

std::string_view FormFor(const PluralLink& link, std::span<const LocaleArgument> arguments) {
  std::int64_t number = 1;
  if (link.argument >= arguments.size()) {
    CinderLog::LogWarning("Locale link referes to unknown arg index: {0}", link.argument);
  } else if (!arguments[link.argument].number) {
    CinderLog::LogWarning("Linked argument should have type int, index: {0}", link.argument);
  } else {
    number = *arguments[link.argument].number;
  }
  return Form(link.key, Locale::GetPluralFormIndex(number));
}

std::string ResolveLinks(std::string_view text, std::span<const LocaleArgument> arguments) {
  std::string resolved;
  while (!text.empty()) {
    const std::size_t open = text.find('['), close = text.find(']', open);
    if (close == text.npos) break;
    const std::optional<PluralLink> link = ReadLink(text.substr(open + 1, close - open - 1));
    resolved += text.substr(0, link ? open : open + 1);
    if (link) resolved += FormFor(*link, arguments);
    text.remove_prefix(link ? close + 1 : open + 1);
  }
  return resolved += text;
}

std::size_t CountPlaceholders(std::string_view text) {
  std::set<std::string_view> different;
  for (std::size_t open = text.find('{'); open != text.npos; open = text.find('{', open + 1)) {
    const std::size_t close = text.find('}', open);
    if (close != text.npos) different.insert(text.substr(open, close - open));
  }
  return different.size();
}

std::string Fixed(std::string text) {
  return Locale::Current().RTL && state->rtlFixer ? state->rtlFixer->Fix(text) : text;
}

// Whether a text holds Arabic letters in the forms in which they are drawn.
bool IsFixed(std::string_view text) {
  return std::ranges::any_of(FromUtf8(text), [](char32_t letter) {
    return (letter >= 0xFB50 && letter <= 0xFDFF) || (letter >= 0xFE70 && letter <= 0xFEFC);
  });
}

std::string Fill(std::string_view id, std::span<const LocaleArgument> arguments) {
  const std::string text = ResolveLinks(Written(id), arguments);
  const std::size_t expected = CountPlaceholders(text);
  if (arguments.size() < expected) {
    CinderLog::LogWarning("Params count ({0}) less then expected ({1}) for key: {2}", arguments.size(), expected, id);
    return std::string(id);
  }
  std::vector<std::string> texts;
  for (const LocaleArgument& argument : arguments) {
    // The whole text will be fixed. Fixing a part twice puts it back into the order in which one reads.
    texts.push_back(IsFixed(argument.text) ? Fixed(argument.text) : argument.text);
  }
  return FormatWith(text, texts);
}

const LocaleInfo* FindSupported(std::string LocaleInfo::*member, std::string_view value) {
  return Locale::TryGetLocale([&](const LocaleInfo& language) { return language.*member == value; });
}

// Two letters of a culture like "en_US": "EN" from 0 on, "US" from 3 on.
std::string ShortName(std::string_view language, std::size_t start) {
  const CultureRow* row = FindBy(Cultures, language, &CultureRow::language);
  const std::string_view culture = row ? row->culture : language;
  return culture.size() < 3 ? std::string(culture) : ToUpper(culture.substr(start, 2));
}

}  // namespace

bool LocaleInfo::IsCharInputAllowed(char32_t letter) const {
  const auto holds = [letter](const UnicodeRange& range) { return letter >= range.start && letter <= range.end; };
  return InputRanges.empty() || std::ranges::any_of(InputRanges, holds);
}

std::string Locale::TryGetWith(std::string_view id, std::span<const LocaleArgument> arguments) {
  if (id.empty()) {
    CinderLog::LogWarning("Empty locale id requested");
    return {};
  }
  if (!ContainsKey(id)) return std::string(Written(id));
  return Fixed(arguments.empty() ? std::string(Written(id)) : Fill(id, arguments));
}

std::string Locale::GetPluralForm(std::string_view id, std::string_view suffix, int number) {
  const std::string forms = std::string(id) + std::string(suffix);
  return ContainsKey(forms) ? std::string(Form(forms, GetPluralFormIndex(number))) : TryGet(id);
}

std::size_t Locale::GetPluralFormIndex(std::int64_t number) {
  const PluralRow* row = FindBy(PluralRules, Current().Shortcut, &PluralRow::shortcut);
  return row && number != 1 ? row->rule(number) : 0;
}

bool Locale::ContainsKey(std::string_view id) { return state->texts.contains(id); }

const LocaleInfo& Locale::Current() { return state->current; }
const std::vector<LocaleInfo>& Locale::Supported() { return state->supported; }

const LocaleInfo* Locale::TryGetLocale(const std::function<bool(const LocaleInfo&)>& condition) {
  const auto found = std::ranges::find_if(state->supported, condition);
  return found == state->supported.end() ? nullptr : &*found;
}

std::string Locale::LocaleShortName(std::string_view language) { return ShortName(language, 0); }
std::string Locale::CountryShortName(std::string_view language) { return ShortName(language, 3); }

void Locale::SetSupported(std::vector<LocaleInfo> languages) { state->supported = std::move(languages); }

bool Locale::SetCurrent(std::string_view wanted, std::string_view otherwise) {
  const LocaleInfo* chosen = FindSupported(&LocaleInfo::Shortcut, wanted);
  if (!chosen) chosen = FindSupported(&LocaleInfo::Name, Device::Current().language);
  if (!chosen) chosen = FindSupported(&LocaleInfo::Shortcut, otherwise);
  state->current = chosen ? *chosen : LocaleInfo();
  TextsOfPlayer() = [](std::string_view key) { return TryGet(key); };
  return chosen != nullptr;
}

bool Locale::AddStrings(std::string_view json) {
  std::map<std::string, std::string> texts;
  if (!ReadJson(json, texts)) return false;
  AddStrings(texts);
  return true;
}
void Locale::AddStrings(const std::map<std::string, std::string>& texts) {
  for (const auto& [id, text] : texts) state->texts.insert_or_assign(id, text);
}

void Locale::Uninit() { state->texts.clear(); }
void Locale::SetRtlFixer(std::unique_ptr<IRtlTextFixer> fixer) { state->rtlFixer = std::move(fixer); }

}  // namespace game
